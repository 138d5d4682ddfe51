import { deviceLocale } from '../ui/pipes/date-locale';
import { localeConfig, useLocale } from './locales';

test.each(Object.keys(localeConfig))('in the language %s wheels count the years as all texts do', async language => {
  await useLocale(language);
  onTestFinished(() => useLocale('en').then(() => {}));
  expect(new Intl.DateTimeFormat(deviceLocale(), { year: 'numeric' }).format(new Date(2027, 5, 1))).toMatch(/^2027/);
});
