import { currencyText } from './currency-text';

test.each([
  [1234.5, 'EUR', '€ 1.234,50'],
  [1234.5, null, '€ 1.234,50'],
  [0, 'EUR', undefined],
  [12, 'no currency', '12.00 no currency'],
])('%s in %s reads %s', (amount, currency, text) => {
  expect(currencyText(amount, currency)?.replace(/\s/g, ' ')).toBe(text);
});
