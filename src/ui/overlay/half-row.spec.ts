import { heightToHalfRow } from './half-row';

test.each([
  ['ends amid the last row that half fits', [48, 64, 48, 48], 170, 136],
  ['takes a row less where only its upper edge would show', [48, 48, 48, 48], 100, 72],
  ['leaves a list that fits as it is', [48, 48], 200, 200],
])('a list %s', (_, rows, room, height) => {
  expect(heightToHalfRow(rows, room)).toBe(height);
});
