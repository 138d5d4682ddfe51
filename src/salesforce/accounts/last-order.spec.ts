/*
 * Checks day, count of days and warning against a fixed clock. The rows lie on both sides of the
 * two limits: 7 and 8 days, 28 and 29, and no order at all.
 */
import { lastOrder, orderWarning } from './last-order';

test.each([
  ['2024-03-22 10:00:00', '2024-03-22', 7, null],
  ['2024-03-21 10:00:00', '2024-03-21', 8, 'late'],
  ['2024-03-01 10:00:00', '2024-03-01', 28, 'late'],
  ['2024-02-29 10:00:00', '2024-02-29', 29, 'overdue'],
  [undefined, 'accountList.never', null, 'overdue'],
])('last submitted at %s: %s, %s days ago, %s', (time, last_order_date, days_since_last_order, warning) => {
  vi.useFakeTimers({ now: new Date('2024-03-29T10:00:00Z') });
  // Registered before the checks, so the real clock comes back even when one of them fails.
  onTestFinished(() => void vi.useRealTimers());
  const order = lastOrder(time);
  expect(order).toEqual({ last_order_date, days_since_last_order });
  expect(orderWarning(order)).toBe(warning);
});
