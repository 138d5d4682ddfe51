import { addSeconds, later } from '../core/dates';

/** The times that decide where a record stands between device and server; UTC text, whole seconds. */
export interface RowStamps {
  synced_at?: string | null;
  updated_at?: string | null;
  deleted_at?: string | null;
}

/** The server has not seen the latest change. */
export const isDue = ({ synced_at, updated_at, deleted_at }: RowStamps): boolean =>
  !synced_at || (updated_at ?? '') > synced_at || (deleted_at ?? '') > synced_at;

/** `isDue` in a query. Compared with 1, it is looked up where large tables have an index of it. */
export const DUE = '(synced_at IS NULL OR updated_at > synced_at OR deleted_at > synced_at)';

/**
 * The time of a change made now. It must lie after the last sync, else the change would never be sent, and after the last
 * change, else it would pass for that one, which the server may have refused.
 */
export function nextStamp(now: string, { synced_at, updated_at }: RowStamps): string {
  const latest = later(synced_at ?? '', updated_at);
  return latest >= now ? addSeconds(latest, 1) : now;
}

/** The time of a sync that covers the given change, also when the server's clock is ahead. */
export const syncedStamp = (now: string, updatedAt: string | null | undefined): string => later(now, updatedAt);

/** The stamps of a row that `isHidden` from now on. */
export function hiddenStamps(now: string, updatedAt: string | null | undefined): RowStamps {
  const hiddenAt = syncedStamp(now, updatedAt);
  return { deleted_at: hiddenAt, synced_at: hiddenAt };
}

/** Hidden because the server no longer lists it: not deleted by the user, so never to be deleted on the server. */
export const isHidden = ({ deleted_at, synced_at }: RowStamps): boolean => !!deleted_at && deleted_at === synced_at;
