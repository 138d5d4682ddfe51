import dayjs from 'dayjs';
import { parseUtc } from '../../core/dates';

/** Unix time in seconds, or UTC text once the user has reset his sync dates. */
export type CatalogDate = number | string;

export const unixNow = (): number => dayjs(Date.now()).unix();

export const toUnixTime = (date: CatalogDate): number => (typeof date === 'number' ? date : parseUtc(date).unix());

/** The export may be a day old, so the first changes are asked from the start of yesterday. */
export const startOfYesterday = (): number => dayjs(Date.now()).subtract(1, 'day').startOf('day').unix();

export const toFeedTime = (seconds: number): string => new Date(seconds * 1000).toISOString();
