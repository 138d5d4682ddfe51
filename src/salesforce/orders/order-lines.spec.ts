/*
 * Checks the arithmetic of order lines without a screen: pack steps, typed quantities, discounts,
 * prices, duplicates and rounding. The table rows carry their inputs first and the expected
 * results last. The line helper supplies a quantity of 1, so a test names only the fields it is
 * about.
 */
import { DirectOrderProduct, PricingRuleType } from '../../data/entities/orders';
import { toEntity } from '../../data/entity-copy';
import {
  addMoney,
  discountDown,
  discountUp,
  duplicateLines,
  hasWrongQuantity,
  newLine,
  type OrderLine,
  typedDiscount,
  withUserDiscount,
} from './order-lines';
import { onePackLess, onePackMore, typedQuantity } from './pack-size';

const line = (values: Partial<OrderLine>) => toEntity(DirectOrderProduct, { quantity: 1, ...values }) as OrderLine;

// From 7 in packs of 6, more is (1 + 1) * 6 = 12 and less is (2 - 1) * 6 = 6: a broken pack is
// first evened out.
test.each([
  [7, 6, 12, 6],
  [6, 6, 12, 0],
  [12, 6, 18, 6],
  [3, 5, 5, 0],
  [0, 5, 5, 0],
  [4, null, 4, 4],
])('%i pieces in packs of %s: more is %i, less is %i', (quantity, pack, more, less) => {
  expect([onePackMore(quantity, pack), onePackLess(quantity, pack)]).toEqual([more, less]);
});

test.each([
  ['12', 12],
  ['0', 0],
  ['', null],
  ['-6', null],
  ['2.5', null],
  ['12,5', null],
  ['999999', 999999],
  ['8934567890123', null],
])('"%s" typed as a quantity is %s', (text, quantity) => expect(typedQuantity(text)).toBe(quantity));

// Steps land on whole percents: 2.5 goes up to 3 and down to 2. Beside a rule of 99.5 the user's
// share ends at 0.5, since both together stop at 100.
test.each([
  [2, 0, 3, 1],
  [2.5, 0, 3, 2],
  [0.4, 0, 1, 0],
  [0, 100, 0, 0],
  [0, 99.5, 0.5, 0],
])('a discount of %d on top of %d goes up to %d and down to %d', (user, rule, up, down) => {
  const discounts = { user_discount_percentage: user, pricing_rule_discount_percentage: rule };
  const with_ = line(discounts);
  expect([discountUp(with_), discountDown(with_)]).toEqual([up, down]);
});

// A total of 12,5 less the rule's 10 leaves 2.5. A total of 5 lies below the rule, so the share is
// held at 0 and the total returns to 10.
test.each([
  ['25', 15, 25],
  ['12,5', 2.5, 12.5],
  ['5', 0, 10],
  ['150', null, null],
  ['-3', null, null],
  ['', null, null],
])('a total of "%s" typed over a rule of 10 %% makes %s for the user', (text, user, total) => {
  const discounted = line({ pricing_rule_discount_percentage: 10 });
  const typed = typedDiscount(discounted, text);
  expect(typed).toBe(user);
  if (typed !== null) expect(withUserDiscount(discounted, typed).total_discount_percentage).toBe(total);
});

const { NET_PRICE, PERCENTAGE_DISCOUNT } = PricingRuleType;
// A net price replaces the list price, 4 * 8 = 32; a percentage keeps the piece at 10 and lowers
// the total to 40 * 0.75 = 30.
test.each([
  [undefined, 10, 40],
  [{ pricing_rule_type_id: NET_PRICE, value: 8 }, 8, 32],
  [{ pricing_rule_type_id: PERCENTAGE_DISCOUNT, value: 25 }, 10, 30],
])('under the rule %j a piece costs %d and four of them %d', (rule, price, total) => {
  const product = { id: 1, listprice: 10, product_group_id: 1, volume: 1, quantity: 4 };
  const added = newLine(product, rule, [5]);
  expect(added).toMatchObject({ price, total_price: total, product_color_id: 5 });
  // A single colour is taken over by itself; of two, none is picked and the user has to choose.
  expect(newLine(product, rule, [5, 6]).product_color_id).toBeNull();
});

test('lines repeat each other in product and colour', () => {
  const lines = [
    line({ uuid: 'a', product_id: 1, product_color_id: 2 }),
    line({ uuid: 'b', product_id: 1, product_color_id: 3 }),
    line({ uuid: 'c', product_id: 1, product_color_id: 2 }),
  ];
  // Both lines of the pair are reported, not just the later one.
  expect([...duplicateLines(lines)]).toEqual(['a', 'c']);
});

test('a product without a pack size has no right quantity', () => {
  expect(hasWrongQuantity(line({ product_pack_size: 6, quantity: 12 }))).toBe(false);
  expect(hasWrongQuantity(line({ product_pack_size: null, quantity: 12 }))).toBe(true);
});

test('a total that comes back to nought is nought', () => {
  // Object.is tells 0 from -0. Rounding at each step makes 0.1 + 0.2 exactly 0.3 before 0.3 is
  // taken off.
  expect(Object.is([0.1, 0.2, -0.3].reduce(addMoney, 0), 0)).toBe(true);
  expect(addMoney(null, 5)).toBe(5);
});
