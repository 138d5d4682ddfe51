import dayjs from 'dayjs';
import relativeTime from 'dayjs/plugin/relativeTime.js';
import { dateLocale } from './date-locale';

dayjs.extend(relativeTime);

/** How long ago a time was, in words of the language in use; both times are texts of the same time zone. */
export const relativeTimeOf = (time: string, now: string): string =>
  dayjs.utc(time).locale(dateLocale()).from(dayjs.utc(now));
