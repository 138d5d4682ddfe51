import { sharedUuid } from '../core/shared-uuid';
import type { BaseModel } from '../data/base.model';
import { writeColumnsIn } from '../data/record-writer';
import { currentUuid, noteReplacedUuid } from '../data/replaced-uuids';
import { HttpFailure } from '../platform/http-client';
import { findOnServer } from './find-on-server';
import type { SyncedTable } from './synced-table';
import { followParent, rename, uploadRow } from './upload';

/** With the number of the violation and the value that the server has already, as far as it names them. */
const VIOLATION = /SQLSTATE\[23000\]: Integrity constraint violation(?:: (\d+))?(?: Duplicate entry '([^']*)')?/;
const DUPLICATE = '1062';

/** A record that was deleted and made again several times has used up as many uuids. */
const MOST_RENEWALS = 10;

/** Some tables of the server keep the uuid of a deleted row and refuse to use it again. */
async function isUuidUsedUp<T extends BaseModel>(service: SyncedTable<T>, uuid: string, error: unknown) {
  const violation = error instanceof HttpFailure && VIOLATION.exec(error.error ?? '');
  if (!violation) return false;
  const [, number = DUPLICATE, value = uuid] = violation;
  if (number !== DUPLICATE || value !== uuid) return false;
  // It may be there: made by an earlier request whose answer was lost.
  const row = await findOnServer(service, { uuid });
  return !row || !!row['deleted_at'];
}

/** Devices that make the same record again agree on its new uuid. */
async function renew<T extends BaseModel>(service: SyncedTable<T>, uuid: string): Promise<string> {
  const table = service.getTableName();
  const given = await sharedUuid(uuid, 'made again');
  await service.getEntityManager().transaction(async manager => {
    // A job and a sync may send the same record: the other one has renamed it then.
    const isKnown = currentUuid(uuid) === uuid && (await manager.existsBy(service.modelType, { uuid } as never));
    if (!isKnown) return;
    await rename(manager, table, uuid, given);
    // What is in a specification names it by its id, and follows once the server has given the new one.
    const known = table === 'specifications' ? {} : { id: null };
    await writeColumnsIn(manager, service.modelType, [{ uuid: given, ...known, synced_at: null }]);
    await followParent(manager, table, uuid, { uuid: given, id: null });
  });
  noteReplacedUuid(uuid, given);
  return given;
}

/** Sends the row. One that was deleted on the server, and that the user goes on with, is made anew there. */
export async function uploadOrRenew<T extends BaseModel>(
  service: SyncedTable<T>,
  uuid: string,
  model: T,
  fields: string[],
  renewals = 0,
): Promise<T> {
  try {
    return await uploadRow(service, uuid, model, fields);
  } catch (error) {
    if (renewals === MOST_RENEWALS || !(await isUuidUsedUp(service, uuid, error))) throw error;
    service.slog('info', { uuid }, 'The record was deleted on the server. Creating it again.', 'single-sync');
    const given = await renew(service, uuid);
    const stored = await service.findOneLocalP({ uuid: given });
    if (!stored) throw error;
    // The user may have gone on with it since it was read. What the caller leaves out stays out.
    for (const column of Object.keys(model) as (keyof T)[]) if (column in stored) model[column] = stored[column];
    return uploadOrRenew(service, given, model, fields, renewals + 1);
  }
}
