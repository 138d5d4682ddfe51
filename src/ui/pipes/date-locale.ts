import { signal } from '@angular/core';
import dayjs from 'dayjs';

/** The language in which dates are written; pages that show dates follow it. */
export const dateLocale = signal(dayjs.locale());

export function setDateLocale(id: string, locale: ILocale): void {
  dayjs.locale(id, locale);
  dateLocale.set(id);
}
