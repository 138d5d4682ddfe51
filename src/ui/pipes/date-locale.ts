import { signal } from '@angular/core';
import dayjs from 'dayjs';

/** The language in which dates are written; pages that show dates follow it. */
export const dateLocale = signal(dayjs.locale());

export function setDateLocale(id: string, locale: ILocale): void {
  dayjs.locale(id, locale);
  dateLocale.set(id);
}

/** The same for the device's own formats, which know Chinese under another name. */
export const deviceLocale = (): string => (dateLocale() === 'cn' ? 'zh' : dateLocale());
