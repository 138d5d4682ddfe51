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

/** The same for the device's own formats, which know Chinese under another name. */
export const deviceLocale = (): string => (dateLocale() === 'cn' ? 'zh' : dateLocale());
