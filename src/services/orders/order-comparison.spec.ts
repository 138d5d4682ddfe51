/*
 * Fixes which differences between a row on the device and the server's row count as a change that
 * needs sending.
 */
import { isSameLine, isSameOrder } from './order-comparison';

// Notation does not matter: numbers may come as text, a date equals its midnight, and null equals
// empty text. `updated_at` and `request_approval` are ignored, while a missing reference counts.
test.each([
  [{ price: 12.5 }, { price: '12.500' }, true],
  [{ price: 12.5 }, { price: '12.501' }, false],
  [{ requested_delivery_date: '2024-03-01' }, { requested_delivery_date: '2024-03-01 00:00:00' }, true],
  [{ requested_delivery_date: '2024-03-01' }, { requested_delivery_date: '2024-03-02 00:00:00' }, false],
  [{ requested_delivery_date: null }, { requested_delivery_date: '' }, true],
  [{ updated_at: 'a', request_approval: 1 }, { updated_at: 'b', request_approval: 0 }, true],
  [{ send_to_order_handling: 0 }, { send_to_order_handling: false }, true],
  [{ customer_reference: 'A1' }, { customer_reference: null, unknown: 1 }, false],
])('order %j and %j on the server: same %s', (local, server, expected) => {
  expect(isSameOrder(local, server)).toBe(expected);
});

// A different owner does not make a line different, but its quantity does.
test.each([
  [{ user_discount_percentage: 5, owner_id: 1 }, { user_discount_percentage: '5.000', owner_id: 2 }, true],
  [{ quantity: 2 }, { quantity: 1 }, false],
])('line %j and %j on the server: same %s', (local, server, expected) => {
  expect(isSameLine(local, server)).toBe(expected);
});
