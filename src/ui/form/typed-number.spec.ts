/*
 * Checks both directions between text in a number field and the number stored: reading what was
 * typed, and writing a number for editing.
 */
import dayjs from 'dayjs';
import { dateLocale } from '../pipes/date-locale';
import { numberText, typedNumber } from './typed-number';

// `toBe` compares as `Object.is` does, so NaN matches NaN. "0,125" is read because no thousand
// begins with nought, whereas "1.250" could be one and is refused.
test.each([
  ['12,5', 12.5],
  ['12.5', 12.5],
  [' ,5 ', 0.5],
  ['12,', 12],
  ['-3', -3],
  ['0,125', 0.125],
  ['1250', 1250],
  ['', null],
  ['-', NaN],
  ['1.250', NaN],
  ['1.250,50', NaN],
  ['1e3', NaN],
  ['12 m²', NaN],
])('"%s" is the number %s', (text, number) => expect(typedNumber(text)).toBe(number));

// The locale is shared state, so it is put back when the test ends, even if an expectation fails.
test('a stored number is shown as the language writes it, and read back the same', () => {
  onTestFinished(() => dateLocale.set(dayjs.locale()));
  dateLocale.set('de');
  expect([12345.75, 3, null].map(numberText)).toEqual(['12345,75', '3', '']);
  expect(typedNumber(numberText(12345.75))).toBe(12345.75);
});
