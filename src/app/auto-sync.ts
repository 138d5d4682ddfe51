import { parseUtc } from '../core/dates';

const LONGEST_PAUSE_HOURS = 8;

/** Whether the last full sync is so old that the next one starts by itself; both times are UTC texts. */
export const autoSyncIsDue = (latestSyncDate: string | null, now: string): boolean =>
  !!latestSyncDate && parseUtc(now).diff(parseUtc(latestSyncDate), 'hour') >= LONGEST_PAUSE_HOURS;
