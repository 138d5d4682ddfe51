import { type OrderLine, orderTotals, typedPieces } from './order-totals';

test.each([
  ['2.7', 2],
  ['2,7', 2],
  ['-3', -3],
  ['1.500', null],
  ['1,500', null],
  ['', null],
])('%j is taken as %s', (text, expected) => {
  expect(typedPieces(text)).toBe(expected);
});

test('products without a price count in pieces only', () => {
  const lines = [{ quantity: 3, product_listprice: 2.5 }, { quantity: 4 }] as OrderLine[];
  expect(orderTotals(lines)).toEqual({ listprice: 7.5, quantity: 7 });
});
