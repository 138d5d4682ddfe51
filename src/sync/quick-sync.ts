import { utcNow } from '../core/dates';
import type { BaseModel } from '../data/base.model';
import { isHidden } from '../data/row-stamps';
import type { SyncedModel } from './synced-table';
import { any, isIn } from './remote-queries';
import { removeAfterDeletion } from './upload';

/** Uploads the local changes, all rows of the model at the same time. */
export async function quickSync<T extends BaseModel>(service: SyncedModel<T>): Promise<void> {
  const log = (details: object, message: string) => service.slog('debug', details, message, 'quick-sync');
  const started = utcNow();
  const since = await service.getLatestQuickSyncDate();
  log({ last_sync_isodate: since }, 'Quick sync for model started');
  await service.publishProgress('fetchLocal');
  const changed = await service.getLocalDataP(since);
  const uuids = changed.map(model => model.uuid);
  if (!uuids.length) log({}, 'No local models need to be synced');

  await service.publishProgress('fetchRemote');
  log({ uuids: uuids.join(), number: uuids.length }, 'Local models to be synced to remote');
  const known = uuids.length ? await service.findRemoteP({ query: any(isIn('uuid', 'string', uuids)) }) : [];
  const onServer = new Set(known.map(row => row.uuid));
  log({ uuids: [...onServer].join(), number: onServer.size }, 'Found corresponding remote models');

  await service.publishProgress('updateRemote');
  await Promise.all(changed.map(model => upload(service, model, onServer.has(model.uuid))));

  await service.publishProgress('done');
  log({}, 'Quick Sync for model complete');
  await service.publishModelEnd();
  await service.storeSyncDate('quick_sync_date', started);
}

async function upload<T extends BaseModel>(service: SyncedModel<T>, model: T, onServer: boolean): Promise<void> {
  if (isHidden(model)) {
    await service.deleteLocalP(model);
  } else if (model.deleted_at) {
    if (onServer) await service.deleteRemoteP(model.uuid);
    await removeAfterDeletion(service, model);
  } else {
    await service.syncToRemoteP(model.uuid, model);
  }
}
