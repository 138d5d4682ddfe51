import { signal } from '@angular/core';
import dayjs from 'dayjs';

/** English comes without the long form, from which the short one ("ll") is made. */
const ENGLISH = { LL: 'MMMM D, YYYY' };
dayjs.Ls['en'].formats = ENGLISH;

/** The language in which dates are written; pages that show dates follow it. */
export const dateLocale = signal(dayjs.locale());

export function setDateLocale(id: string, locale: ILocale): void {
  dayjs.locale(id, { ...locale, formats: { ...ENGLISH, ...locale.formats } });
  dateLocale.set(id);
}

/** Chinese has another name there, and Thai would count the years from Buddha, which no text of the app does. */
const DEVICE_LOCALES: Record<string, string> = { cn: 'zh', th: 'th-u-ca-gregory' };

/** The same for the device's own formats. */
export const deviceLocale = (): string => DEVICE_LOCALES[dateLocale()] ?? dateLocale();
