import type { EntityManager } from 'typeorm';
import { addSeconds, later, utcNow } from '../core/dates';
import { environment } from '../core/environment';
import type { BaseModel } from '../data/base.model';
import { QueueJob } from '../data/entities/system';
import { isMerged, noteEdits } from '../data/local-edits';
import { writeColumns, writeColumnsIn } from '../data/record-writer';
import { IN_SPECIFICATION, RECORD_LINKS } from '../data/record-links';
import { currentUuid, noteReplacedUuid } from '../data/replaced-uuids';
import { nextStamp } from '../data/row-stamps';
import { mergeWithServer, settleEdits } from './merge-edits';
import type { SyncedTable } from './synced-table';
import type { Row } from './remote-resource';

type Values = Record<string, unknown>;

const STAMPS = ['id', 'synced_at', 'updated_at'];

/** What the device takes from the answer to a first upload. A field that the answer lacks keeps its local value. */
function copiedFields(model: BaseModel, answer: Row | undefined, fields: string[]): Values {
  if (!answer?.['id'] || answer['id'] === model.id) return {};
  return Object.fromEntries(fields.filter(name => answer[name] !== undefined).map(name => [name, answer[name]]));
}

function changedMeanwhile(sent: Values, stored: Values, columns: string[], copied: string[]): string[] {
  const compared = columns.filter(name => sent[name] !== undefined && !STAMPS.includes(name) && !copied.includes(name));
  return compared.filter(name => String(sent[name] ?? '') !== String(stored[name] ?? ''));
}

/**
 * The stamps of a row after its upload. An edit made while the request ran was not sent: the row stays due and wins the
 * next comparison.
 */
export function stampsAfterUpload(now: string, sent: Values, stored: Values, changed: boolean): Values {
  if (changed) {
    const due = addSeconds(now, 1);
    const deletedMeanwhile = stored['deleted_at'] && !sent['deleted_at'];
    return { synced_at: now, updated_at: due, ...(deletedMeanwhile ? { deleted_at: due } : {}) };
  }
  const covered = later(now, stored['updated_at'] as string | null);
  const deletedAt = stored['deleted_at'] as string | null;
  // Equal times would mark the row as hidden, not as deleted by the user.
  return { synced_at: deletedAt ? later(covered, addSeconds(deletedAt, 1)) : covered };
}

async function readRow(manager: EntityManager, table: string, uuid: string): Promise<Values | undefined> {
  return (await manager.query(`SELECT * FROM "${table}" WHERE uuid = ?`, [uuid]))[0];
}

/**
 * The server may know a new record by a uuid of its own. A download may have brought that one already. Later changes wait
 * in the queue under the old uuid.
 */
export async function rename(manager: EntityManager, table: string, uuid: string, given: string): Promise<void> {
  // A job and a sync may have sent it at once: both names are the same row by now.
  if (currentUuid(uuid) === currentUuid(given)) return;
  await manager.query(`DELETE FROM "${table}" WHERE uuid = ?`, [given]);
  await manager.query(`UPDATE "${table}" SET uuid = ? WHERE uuid = ?`, [given, uuid]);
  await manager.query('UPDATE OR REPLACE local_edits SET uuid = ? WHERE uuid = ?', [given, uuid]);
  const jobs = manager.connection.getMetadata(QueueJob).tableName;
  await manager.query(`UPDATE "${jobs}" SET payload = replace(payload, ?, ?)`, [`"${uuid}"`, `"${given}"`]);
}

/** What belongs to the record names it as the server does from now on; what did not yet is due for upload. */
export async function followParent(
  manager: EntityManager,
  parent: string,
  oldUuid: string,
  { uuid, id }: { uuid: string; id: unknown },
): Promise<void> {
  for (const link of RECORD_LINKS.filter(link => link.parent === parent)) {
    const names = link.id ? [link.uuid, link.id] : [link.uuid];
    const values = link.id ? [uuid, id] : [uuid];
    const now = Object.fromEntries(names.map((name, index) => [name, values[index]]));
    const children: object[] = isMerged(link.table)
      ? await manager.query(`SELECT * FROM "${link.table}" WHERE "${link.uuid}" = ?`, [oldUuid])
      : [];
    const moved = children.filter(old => names.some(name => (old as Values)[name] !== now[name]));
    await noteEdits(
      manager,
      manager.connection.getMetadata(link.table),
      moved.map(old => ({ old, now })),
    );
    await manager.query(
      `UPDATE "${link.table}" SET ${names.map(name => `"${name}" = ?`).join(', ')},
         updated_at = max(?, coalesce(datetime(synced_at, '+1 second'), ''))
       WHERE "${link.uuid}" = ? AND (${names.map(name => `"${name}" IS NOT ?`).join(' OR ')})`,
      [...values, utcNow(), oldUuid, ...values],
    );
  }
}

/** A specification that was made anew has another id. */
async function followId(manager: EntityManager, table: string, old: unknown, id: unknown): Promise<void> {
  if (table !== 'specifications') return;
  for (const below of [...IN_SPECIFICATION, 'attachments']) {
    await manager.query(`UPDATE "${below}" SET specification_id = ? WHERE specification_id = ?`, [id, old]);
  }
  // A report that was ordered without a network.
  const [jobs, named] = [manager.connection.getMetadata(QueueJob).tableName, '$.eventParams.specificationId'];
  await manager.query(
    `UPDATE "${jobs}" SET payload = json_replace(payload, ?, ?) WHERE json_valid(payload) AND json_extract(payload, ?) = ?`,
    [named, id, named, old],
  );
}

/**
 * From the first attempt on the server may have the row, also when its answer never came: deleting it must tell the
 * server then. The oldest of all dates says so and keeps the row due. False when the user has deleted the row since it
 * was read: nobody must send it then.
 */
export async function markAttempt<T extends BaseModel>(service: SyncedTable<T>, model: T): Promise<boolean> {
  if (model.synced_at) return true;
  const synced_at = environment.synchronisation.initialDate;
  await writeColumns(service.getEntityManager().connection, service.modelType, [{ uuid: model.uuid, synced_at }]);
  return (await service.readStored([model])).size > 0;
}

/** Sends the row and marks what was sent as synced, in one transaction with the look at what is stored by then. */
export async function uploadRow<T extends BaseModel>(
  service: SyncedTable<T>,
  uuid: string,
  model: T,
  fields: string[],
): Promise<T> {
  if (!(await mergeWithServer(service, uuid, model))) return model;
  const sent = { ...model } as Values;
  if (!(await markAttempt(service, model))) return model;
  const answer = await service.updateRemoteP(uuid, model).catch(async (error: unknown) => {
    await keepLaterEdits(service, uuid, sent);
    throw error;
  });
  return settleUpload(service, uuid, model, sent, answer, fields);
}

/**
 * The server may have taken the request although its answer is lost, and dates it when it arrives. What the user has edited
 * while it was on its way is later than that.
 */
async function keepLaterEdits<T extends BaseModel>(service: SyncedTable<T>, uuid: string, sent: Values): Promise<void> {
  await service.getEntityManager().transaction(async manager => {
    const stored = await readRow(manager, service.getTableName(), uuid);
    if (!stored || !changedMeanwhile(sent, stored, service.getTableColumns(), []).length) return;
    await writeColumnsIn(manager, service.modelType, [{ uuid, updated_at: nextStamp(utcNow(), stored) }]);
  });
}

export async function settleUpload<T extends BaseModel>(
  service: SyncedTable<T>,
  uuid: string,
  model: T,
  sent: Values,
  answer: Row | undefined,
  fields: string[],
): Promise<T> {
  const copied = copiedFields(model, answer, fields);
  if (copied['id']) service.slog('debug', { uuid, id: copied['id'] }, 'Setting id field', 'single-sync');
  // The next change must lie after this one on the server's clock too, else the server's copy would win against it.
  const now = later(utcNow(), answer?.['updated_at'] as string | undefined);
  const given = answer?.uuid ?? uuid;
  let written: Values = {};
  const found = await service.getEntityManager().transaction(async manager => {
    const stored = await readRow(manager, service.getTableName(), uuid);
    if (!stored) return false;
    const changed = changedMeanwhile(sent, stored, service.getTableColumns(), Object.keys(copied));
    written = { ...copied, ...stampsAfterUpload(now, sent, stored, changed.length > 0), uuid: given };
    await settleEdits(manager, service.getTableName(), uuid, sent, changed);
    if (given !== uuid) await rename(manager, service.getTableName(), uuid, given);
    await writeColumnsIn(manager, service.modelType, [written]);
    if (copied['id'] || given !== uuid) {
      await followParent(manager, service.getTableName(), uuid, { uuid: given, id: copied['id'] ?? stored['id'] });
    }
    if (copied['id'] && stored['id']) await followId(manager, service.getTableName(), stored['id'], copied['id']);
    return true;
  });
  if (given !== uuid) noteReplacedUuid(uuid, given);
  if (!found) {
    // Deleted on the device while its first upload ran: the server has it now and must hear of the deletion.
    const due = addSeconds(now, 1);
    written = { ...copied, uuid: given, synced_at: now, updated_at: due, deleted_at: due };
    await service.upsertLocalP({ ...model, ...written, noRefreshUpdateAt: true });
  }
  return Object.assign(model, written);
}

/** After the DELETE the row goes, unless the user has restored it meanwhile: then it must be created anew. */
export async function removeAfterDeletion<T extends BaseModel>(service: SyncedTable<T>, model: T): Promise<void> {
  const { connection } = service.getEntityManager();
  const stored = await service.findOneLocalP({ uuid: model.uuid });
  if (stored?.deleted_at) await service.deleteLocalP(stored);
  else if (stored) await writeColumns(connection, service.modelType, [{ uuid: model.uuid, synced_at: null }]);
}

/** Deletes on the server what goes with a deleted record, so that nothing of it is left to be sent. */
export async function deleteBelow<T extends BaseModel>(
  service: SyncedTable<T> & { deleteRemoteP(uuid: string): Promise<unknown> },
  records: T[],
): Promise<void> {
  for (const record of records) {
    await service.deleteRemoteP(record.uuid);
    await removeAfterDeletion(service, record);
  }
}
