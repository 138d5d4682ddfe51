import { Injector } from '@angular/core';
import { TranslateService } from '@ngx-translate/core';
import { formatAmount } from './amount.pipe';
import { DateFormatPipe } from './date-format.pipe';
import { DefaultPipe } from './default.pipe';
import { FilterByPropertiesPipe } from './filter-by-properties.pipe';

test('dates are shown in the asked form', () => {
  const texts = { 'common.na': 'k. A.' };
  const translateService = { instant: (key: keyof typeof texts) => texts[key] };
  const providers = [DateFormatPipe, { provide: TranslateService, useValue: translateService }];
  const pipe = Injector.create({ providers }).get(DateFormatPipe);
  expect(pipe.transform('', 'DD-MM-YYYY')).toBe('k. A.');
  expect(pipe.transform('2024-01-15 12:00:00', 'DD-MM-YYYY HH:mm')).toBe('15-01-2024 12:00');
  expect(pipe.transform('2024-03-05', 'll')).toBe('Mar 5, 2024');
  const local = new Date(Date.UTC(2024, 0, 15, 12));
  const expected = [local.getDate(), local.getHours()].map(part => String(part).padStart(2, '0')).join(' ');
  expect(pipe.transform('2024-01-15 12:00:00', 'DD HH', true)).toBe(expected);
});

test('what is left of a sum that comes to nothing has no sign', () => {
  expect([0.3 - 0.1 - 0.2, -0.004, -0.005, '-12.5', null].map(amount => formatAmount(amount))).toEqual([
    '0.00',
    '0.00',
    '-0.01',
    '-12.50',
    '0.00',
  ]);
});

test('an empty value becomes the fallback, a "0" is a value', () => {
  const pipe = new DefaultPipe();
  expect([pipe.transform(0), pipe.transform('0'), pipe.transform(null, 'none')]).toEqual(['common.na', '0', 'none']);
});

test('lists are filtered by any of the named properties', () => {
  const list = [{ name: 'Hamstead' }, { name: 'Delft', city: 'AMSTERDAM' }, { name: 'Breda', note: 'ams' }];
  const pipe = new FilterByPropertiesPipe();
  expect(pipe.transform(list, 'Ams', ['name', 'city'])).toEqual(list.slice(0, 2));
  expect([pipe.transform(list, '', ['name']), pipe.transform(list, 'ams')]).toEqual([list, list]);
});
