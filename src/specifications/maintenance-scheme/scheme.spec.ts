import { cellsOf, readCodes, writeCodes } from './scheme';

const stored = '{"2024":"A","2027":"C","2032":"H"}';
const period = (startYear: number, numberOfYears: number) => ({ startYear, numberOfYears });
const read = period(2024, 5);

test.each([
  { about: 'years outside an unchanged period stay', chosen: read, scheme: stored },
  { about: 'codes move with the start', chosen: period(2026, 5), scheme: '{"2026":"A","2029":"C"}' },
  { about: 'a shorter period ends with a mark', chosen: period(2024, 2), scheme: '{"2024":"A","2026":" "}' },
  { about: 'a longer one finds later codes', chosen: period(2024, 8), scheme: stored },
])('$about', ({ chosen, scheme }) => {
  expect(writeCodes(readCodes(stored)!, read, chosen)).toBe(scheme);
});

test('a scheme without codes is not the same as none', () => {
  expect(readCodes('')).toBeNull();
  expect(cellsOf(readCodes('{}')!, read, period(2030, 1))).toEqual([{ year: 2030 }, { year: 2031 }]);
});
