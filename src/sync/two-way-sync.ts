import { utcNow } from '../core/dates';
import { environment } from '../core/environment';
import { isItsOwnFault } from '../core/failure';
import type { BaseModel } from '../data/base.model';
import { isMerged, readEdits } from '../data/local-edits';
import { isDue, isHidden, type RowStamps } from '../data/row-stamps';
import type { SyncedModel } from './synced-table';
import type { Row } from './remote-resource';
import { findOwnDeletions, restoreDependants } from './merge-edits';
import { removeAfterDeletion } from './upload';
import { any, isIn } from './remote-queries';
import { uploadOwn } from './own-uploads';
import { type NotTaken, throwFirst, uploadEach } from './upload-all';

export type Decision = 'insert' | 'server wins' | 'device wins' | 'undecided';

/** Only a change that the server has not seen can win against it, and only when it is the later one. */
export function decide(local: RowStamps | undefined, server: RowStamps): Decision {
  if (!local) return 'insert';
  if (!isDue(local)) return 'server wins';
  if (!local.updated_at || !server.updated_at || local.updated_at === server.updated_at) return 'undecided';
  return local.updated_at > server.updated_at ? 'device wins' : 'server wins';
}

/** Downloads the server's changes, lets the later change win, then uploads what is left. */
export async function synchroniseTwoWay<T extends BaseModel>(service: SyncedModel<T>): Promise<void> {
  // Changes made from here on belong to the next sync.
  const started = utcNow();
  await service.publishProgress('fetchRemote');
  const since = (await service.getLatestSyncDateP()) ?? environment.synchronisation.initialDate;
  service.slog(
    'debug',
    { last_sync_isodate: since },
    'Synchronising model. Will retrieve remote changes since last sync.',
  );
  const received = await service.getRemoteDataP(since);
  service.slog(
    'debug',
    { number: received.length },
    received.length ? 'Remote changes retrieved' : 'No remote changes found',
  );

  await service.publishProgress('fetchLocal');
  // What is due says so itself; its times may lie before the last sync.
  const changed = await service.getLocalDataP(environment.synchronisation.initialDate);
  service.slog(
    'debug',
    { number: changed.length },
    changed.length ? 'Local changes retrieved' : 'No local changes found',
  );

  await service.publishProgress('updateLocal');
  const { settled, newer } = await settleConflicts(service, received);

  await service.publishProgress('updateRemote');
  const others = changed.filter(({ uuid }) => !settled.has(uuid));
  throwFirst(await uploadOwn(service, [...newer, ...others], ({ uuid }) => uploadChange(service, uuid)));

  await service.publishProgress('done');
  await service.publishModelEnd();
  await service.storeSyncDate('quick_sync_date', started);
  await service.storeSyncDate('date', started);
  service.slog('debug', { new_latest_sync_date: started }, 'Synchronisation for model complete');
}

/** Sends these changes without a download of their table: only the records themselves are read, and the later change wins. */
export async function uploadDue<T extends BaseModel>(service: SyncedModel<T>, due: T[]): Promise<NotTaken[]> {
  const { known = [], made = [] } = Object.groupBy(due, ({ id }) => (id ? 'known' : 'made'));
  const upload = ({ uuid }: { uuid: string }) => uploadChange(service, uuid);
  const uuids = known.map(({ uuid }) => uuid);
  let found: Row[] = [];
  try {
    if (uuids.length) found = await service.findRemoteP({ query: any(isIn('uuid', 'string', uuids)) });
  } catch (error) {
    // A user may enter what he may not read. Unread, his changes could take away somebody else's.
    if (!isItsOwnFault(error)) throw error;
    return [...uuids.map(uuid => ({ uuid, error })), ...(await uploadEach(made, upload))];
  }
  const { settled, newer } = await settleConflicts(service, await service.adaptRemoteRows(found));
  const others = due.filter(({ uuid }) => !settled.has(uuid));
  return uploadEach([...newer, ...others], upload);
}

async function settleConflicts<T extends BaseModel>(
  service: SyncedModel<T>,
  received: Row[],
): Promise<{ settled: Set<string>; newer: Row[] }> {
  const stored = await service.readStored(received);
  const noted = await readEdits(service.getEntityManager(), [...stored.keys()]);
  const deletions = received.filter(({ uuid }) => stored.get(uuid)?.deleted_at && isDue(stored.get(uuid)!));
  // To the stamps alone the device's own upload, whose answer was lost, looks like a colleague's later change.
  const ownDeletions = deletions.length ? await findOwnDeletions(service, deletions) : new Set<string>();
  // What the user has changed is merged with the server's row by its upload.
  const decideOn = (row: Row): Decision => {
    const local = stored.get(row.uuid);
    if (ownDeletions.has(row.uuid)) return 'device wins';
    const willMerge = noted.has(row.uuid) && isDue(local!) && !local!.deleted_at;
    return willMerge ? 'device wins' : decide(local, row as RowStamps);
  };
  const groups = Map.groupBy(received, decideOn);
  const wins = groups.get('server wins') ?? [];
  const inserts = groups.get('insert') ?? [];
  if (wins.length || inserts.length) {
    await service.storeFromServer([...inserts, ...wins], { guarded: false, seen: stored });
  }
  // The other device sends a merged record with all that belongs to it, others alone.
  const cameBack = isMerged(service.getTableName()) ? inserts : [];
  const restored = [...cameBack, ...wins.filter(({ uuid }) => stored.get(uuid)!.deleted_at)];
  await restoreDependants(
    service.getEntityManager(),
    service.getTableName(),
    restored.map(({ uuid }) => uuid),
  );
  logGroup(service, groups.get('device wins'), 'Remote models updated because local models have changes');
  logGroup(service, wins, 'Local models updated because remote models have changes');
  logGroup(service, inserts, 'Local models inserted because they did not exist yet');
  const newer = groups.get('device wins') ?? [];
  return { settled: new Set([...newer, ...wins].map(({ uuid }) => uuid)), newer };
}

function logGroup<T extends BaseModel>(service: SyncedModel<T>, rows: Row[] | undefined, message: string): void {
  if (rows?.length) service.slog('debug', { model_ids: rows.map(row => row.uuid), number: rows.length }, message);
}

/** Sends the row as it is stored now: the user may have gone on editing since the list was read. */
export async function uploadChange<T extends BaseModel>(service: SyncedModel<T>, uuid: string): Promise<void> {
  const model = await service.findOneLocalP({ uuid });
  if (!model) return;
  if (isHidden(model)) {
    await service.deleteLocalP(model);
  } else if (model.deleted_at && isDue(model)) {
    service.slog(
      'debug',
      { uuid },
      'Remote deleting locally soft deleted model. Will also perform a hard local deletion next.',
    );
    await service.deleteRemoteP(uuid);
    await removeAfterDeletion(service, model);
  } else if (isDue(model)) {
    service.slog('debug', { uuid }, 'Upsert remote model');
    await service.syncToRemoteP(uuid, model);
  }
}
