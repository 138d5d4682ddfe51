/*
 * Tests the derived values of orders and their lines: the local day, the date shown in lists, and
 * the prices. Plain objects are assigned onto new entities, so no database is needed.
 */
import { DirectOrder, DirectOrderProduct } from '.';

describe('in a zone ahead of UTC', () => {
  // The zone is fixed at UTC+7 so that late UTC times cross midnight: 17:30 becomes 00:30 the next
  // day, and 23:30 at -02:00 is 08:30 the next day.
  beforeEach(() => vi.stubEnv('TZ', 'Asia/Ho_Chi_Minh'));
  afterEach(() => vi.unstubAllEnvs());

  test.each([
    ['2024-03-01 05:00:00', '2024-03-01'],
    ['2024-03-01 17:30:00', '2024-03-02'],
    ['2024-03-01T23:30:00-02:00', '2024-03-02'],
    ['2024-03-01 00:00:00', '2024-03-01'],
    ['2024-03-01', '2024-03-01'],
  ])('an order of %s has the day %s', (order_date, day) => {
    expect(Object.assign(new DirectOrder(), { order_date }).orderDate).toBe(day);
  });
});

test.each([
  [null, 'created'],
  [590001, 'created'],
  [590002, 'submitted'],
])('an order with approval status %s is listed by the time it was %s', (approval_status_id, expected) => {
  const times = { created_at: 'created', submitted_at: 'submitted' };
  expect(Object.assign(new DirectOrder(), times, { approval_status_id }).date).toBe(expected);
});

// 20 less 15% is 17, times 6 is 102; an empty line costs 0 instead of NaN.
test.each([
  [{ price: 20, total_discount_percentage: 15, quantity: 6 }, 17, 102],
  [{ price: 20, total_discount_percentage: null, quantity: 2 }, 20, 40],
  [{ price: 20, total_discount_percentage: 100, quantity: 2 }, 0, 0],
  [{}, 0, 0],
])('line %j costs %d a unit, %d in all', (line, unit, total) => {
  const product = Object.assign(new DirectOrderProduct(), line);
  expect([product.unit_price, product.total_price]).toEqual([unit, total]);
});
