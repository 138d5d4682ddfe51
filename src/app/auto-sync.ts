import { secondsApart } from '../core/dates';

const LONGEST_PAUSE = 8 * 3600;

/** Whether the last full sync is so old that the next one starts by itself; both times are UTC texts. */
export const autoSyncIsDue = (latestSyncDate: string | null, now: string): boolean =>
  !!latestSyncDate && secondsApart(now, latestSyncDate) >= LONGEST_PAUSE;
