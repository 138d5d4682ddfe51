import { type OrderLine, orderTotals, wholeNumber } from './order-totals';

test.each([
  ['2.7', 2],
  ['-3', -3],
  ['', 0],
  ['x', 0],
])('%j is taken as %i', (text, expected) => {
  expect(wholeNumber(text)).toBe(expected);
});

test('products without a price count in pieces only', () => {
  const lines = [{ quantity: 3, product_listprice: 2.5 }, { quantity: 4 }] as OrderLine[];
  expect(orderTotals(lines)).toEqual({ listprice: 7.5, quantity: 7 });
});
