import { targetQuantity } from './target-quantity';

test.each([
  ['12.000', '12'],
  ['5.4', '5'],
  ['7.5', '8'],
  ['-2.5', '-3'],
  ['7.5 ST', '8'],
  ['', null],
  [null, null],
  ['n/a', null],
])('%j is shown as %j', (Nsola, expected) => expect(targetQuantity({ Nsola })).toBe(expected));
