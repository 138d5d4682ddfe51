import dayjs, { type Dayjs } from 'dayjs';
import customParseFormat from 'dayjs/plugin/customParseFormat.js';
import timezone from 'dayjs/plugin/timezone.js';
import utc from 'dayjs/plugin/utc.js';

dayjs.extend(utc);
dayjs.extend(timezone);
dayjs.extend(customParseFormat);

export const DATE_FORMAT = 'YYYY-MM-DD';
export const DATETIME_FORMAT = 'YYYY-MM-DD HH:mm:ss';

/** Every stored and sent timestamp is UTC text, so that comparing texts compares times. */
export const formatUtc = (time: Dayjs | Date | number): string => textOf(time.valueOf());

/** A download stamps every row, so that this does without a date object of the library. */
const textOf = (time: number): string =>
  Number.isNaN(time) ? 'Invalid Date' : new Date(time).toISOString().slice(0, DATETIME_FORMAT.length).replace('T', ' ');

/** `Date.now` is read at each call, so tests can set the clock with fake timers. */
export const utcNow = (): string => formatUtc(Date.now());

export const utcToday = (): string => dayjs.utc(Date.now()).format(DATE_FORMAT);

export const parseUtc = (text: string): Dayjs => dayjs.utc(text);

export const localNow = (): string => dayjs(Date.now()).format(DATETIME_FORMAT);

export const localToday = (): string => localNow().slice(0, DATE_FORMAT.length);

/** Lists turn hundreds of times, so that this does without a date object of the library. */
export function utcToLocal(text: string): string {
  if (!text) return text;
  const time = Date.parse(`${text.replace(' ', 'T')}Z`);
  if (text.length !== DATETIME_FORMAT.length || Number.isNaN(time)) {
    return dayjs.utc(text).local().format(DATETIME_FORMAT);
  }
  return textOf(time - new Date(time).getTimezoneOffset() * 60_000);
}

/** A stored time as it is read: to the minute, on the device's clock. */
export const shownTime = (utc?: string | null): string =>
  utc ? utcToLocal(utc).slice(0, 'YYYY-MM-DD HH:mm'.length) : 'N/A';

export const localToUtc = (text: string): string => (text ? dayjs(text).utc().format(DATETIME_FORMAT) : text);

export const addSeconds = (text: string, seconds: number): string => formatUtc(parseUtc(text).add(seconds, 'second'));

/** Seconds between two UTC texts, whichever is the later: a date that lies ahead was written before the clock was set back. */
export const secondsApart = (a: string, b: string): number => Math.abs(parseUtc(a).diff(parseUtc(b), 'second'));

export const later = (a: string, b: string | null | undefined): string => (b && b > a ? b : a);
