import { secondsApart, utcNow } from '../core/dates';
import { environment } from '../core/environment';
import type { BaseModel } from '../data/base.model';
import { inOrder } from './page-flow';
import type { SyncedModel } from './synced-table';
import type { Row } from './remote-resource';

/** While one batch is written the next is prepared. */
const BATCHES_AT_A_TIME = 3;

/** Downloads only. Local changes wait for their own upload and are never overwritten. */
export async function synchroniseOneWay<T extends BaseModel>(service: SyncedModel<T>): Promise<void> {
  const started = utcNow();
  await service.publishProgress('fetchRemote');
  const last = await service.getLatestSyncDateP();
  const age = last === null ? Infinity : secondsApart(started, last);
  if (age < service.minTimeBetweenSync) {
    service.slog('debug', { number: age }, 'Skipping one-way sync because it was synced recently');
    return;
  }
  const since = last ?? environment.synchronisation.initialDate;
  service.slog('debug', { last_sync_date: since }, 'Synchronising model one-way');
  let number = 0;
  const store = async (page: Row[]) => {
    const isFirst = !number;
    number += page.length;
    if (isFirst) await service.publishProgress('updateLocal');
    await service.storeFromServer(page);
  };
  for await (const _ of inOrder(service.getRemotePages(since), BATCHES_AT_A_TIME, store));
  service.slog('debug', { number }, number ? 'Remote changes retrieved' : 'No remote changes found');
  await service.storeSyncDate('date', started);
  await service.publishProgress('done');
  service.slog('debug', { new_latest_sync_date: started }, 'Synchronisation for model complete');
}
