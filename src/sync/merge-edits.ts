import type { EntityManager } from 'typeorm';
import { utcNow } from '../core/dates';
import type { BaseModel } from '../data/base.model';
import {
  contentColumns,
  dropEdits,
  type Edit,
  type Edits,
  isMerged,
  isSame,
  noteNothingEdited,
  readEdits,
  storedValue,
  writeEdits,
} from '../data/local-edits';
import { isNotes, mergeNotes } from '../data/merge-notes';
import { writeColumnsIn } from '../data/record-writer';
import { IN_SPECIFICATION, RECORD_LINKS, type RecordLink } from '../data/record-links';
import type { UploadedTable } from '../data/uploaded-tables';
import { fillRequired } from '../data/required-values';
import { hiddenStamps } from '../data/row-stamps';
import { findOnServer } from './find-on-server';
import type { SyncedTable } from './synced-table';
import type { Row } from './remote-resource';

type Values = Record<string, unknown>;

/**
 * The values that replace the local ones, and the edits that are left. Where both have changed a column, the later change
 * wins; of notes both stay.
 */
export function mergeRows(
  local: Values,
  server: Values,
  edits: Edits,
  columns: string[],
  filledWith: Record<string, string> = {},
): { received: Values; edits: Edits } {
  const isMine = (column: string) => {
    const name = filledWith[column] in edits ? filledWith[column] : column;
    const edit = edits[name];
    if (!edit) return false;
    const isUntouched = isSame(server[name], edit.before) || ('sent' in edit && isSame(server[name], edit.sent));
    const isLater = !isNotes(name) && edit.at >= String(server['updated_at'] ?? '');
    return isUntouched || (!isSame(local[name], edit.before) && isLater);
  };
  const valueOf = (name: string) => {
    const edit = edits[name];
    if (!edit || !isNotes(name)) return server[name];
    const earlier = 'sent' in edit ? [edit.before, edit.sent] : [edit.before];
    return mergeNotes({ earlier, mine: local[name], theirs: server[name] });
  };
  const known = columns.filter(name => server[name] !== undefined);
  const received = known.filter(name => !isMine(name)).map(name => [name, storedValue(valueOf(name))] as const);
  const lost = received.filter(([name, value]) => isSame(value, server[name])).map(([name]) => name);
  const left = Object.entries(edits).filter(([name]) => !lost.includes(name));
  const rebased = left.map(([name, { before, at }]): [string, Edit] => [
    name,
    { before: known.includes(name) ? storedValue(server[name]) : before, at },
  ]);
  return {
    received: Object.fromEntries(received),
    edits: Object.fromEntries(rebased),
  };
}

/** The server's row holds nothing but what this device has sent, even if the answer was lost. */
function isOwnUpload(local: Values, server: Values, edits: Edits, columns: string[]): boolean {
  const sentOf = (name: string) => (edits[name] && 'sent' in edits[name] ? edits[name].sent : local[name]);
  return columns.every(name => server[name] === undefined || isSame(server[name], sentOf(name)));
}

/** Of the received rows those that the user has deleted here and that nobody else has changed. */
export async function findOwnDeletions<T extends BaseModel>(
  service: SyncedTable<T>,
  received: Row[],
): Promise<Set<string>> {
  const manager = service.getEntityManager();
  const uuids = received.map(({ uuid }) => uuid);
  const columns = contentColumns(manager.connection.getMetadata(service.modelType));
  const rows: Values[] = await manager.query(
    `SELECT * FROM "${service.getTableName()}" WHERE deleted_at IS NOT NULL AND uuid IN (SELECT value FROM json_each(?))`,
    [JSON.stringify(uuids)],
  );
  const deleted = new Map(rows.map(row => [row['uuid'] as string, row]));
  const noted = await readEdits(manager, [...deleted.keys()]);
  const own = received.filter(server => {
    const local = deleted.get(server.uuid);
    return local && isOwnUpload(local, server, noted.get(server.uuid) ?? {}, columns);
  });
  return new Set(own.map(({ uuid }) => uuid));
}

async function readServerRow<T extends BaseModel>(service: SyncedTable<T>, uuid: string): Promise<Row | null> {
  const row = await findOnServer(service, { uuid, params: service.rowParams });
  if (!row) return null;
  const rows = await service.adaptRemoteRows([row]);
  fillRequired(service.getEntityManager().connection.getMetadata(service.modelType), rows);
  return rows[0] ?? null;
}

interface Change {
  where: string;
  set: string;
  values?: string[];
}

/** Sets columns of the rows that hold these uuids; where two people may have changed them, the next upload merges them. */
async function changeRows(
  manager: EntityManager,
  { table, uuid: column }: Pick<RecordLink, 'table' | 'uuid'>,
  named: (string | number)[],
  { where, set, values = [] }: Change,
): Promise<string[]> {
  const rows: { uuid: string }[] = await manager.query(
    `SELECT uuid FROM "${table}" WHERE "${column}" IN (SELECT value FROM json_each(?)) AND ${where}`,
    [JSON.stringify(named)],
  );
  if (!rows.length) return [];
  const uuids = rows.map(({ uuid }) => uuid);
  if (isMerged(table)) await noteNothingEdited(manager, rows);
  const changed = `UPDATE "${table}" SET ${set} WHERE uuid IN (SELECT value FROM json_each(?))`;
  await manager.query(changed, [...values, JSON.stringify(uuids)]);
  return uuids;
}

const sentAgain = (): Omit<Change, 'where'> => ({
  set: `updated_at = max(?, coalesce(datetime(max(synced_at, updated_at), '+1 second'), ''))`,
  values: [utcNow()],
});

/** The next upload of these finds out whether the server still has them. Those that a sync has hidden show again. */
export async function sendWholeAgain(manager: EntityManager, table: UploadedTable, rows: { uuid: string }[]) {
  const uuids = rows.map(({ uuid }) => uuid);
  const { set, values } = sentAgain();
  const change = { where: '(deleted_at IS NULL OR deleted_at = synced_at)', set: `deleted_at = NULL, ${set}`, values };
  await changeRows(manager, { table, uuid: 'uuid' }, uuids, change);
}

/**
 * The server has lost a record that the user goes on with. What belongs to it was deleted with it, and comes back with it;
 * files stay on the server, but for those of surfaces. What he has changed may itself belong to a record that is gone: its
 * upload will tell.
 */
async function sendRelatedAgain(manager: EntityManager, table: string, row: Values, isEdited: boolean): Promise<void> {
  const again: Change = { where: 'deleted_at IS NULL AND id IS NOT NULL', ...sentAgain() };
  const isGone = (link: RecordLink) => link.table !== 'attachments' || table === 'specification_surfaces';
  for (const link of RECORD_LINKS.filter(link => link.parent === table && isGone(link))) {
    await changeRows(manager, link, [row['uuid'] as string], again);
  }
  for (const link of RECORD_LINKS.filter(link => isEdited && link.table === table && isMerged(link.parent))) {
    await changeRows(manager, { table: link.parent, uuid: 'uuid' }, [row[link.uuid] as string], again);
  }
  if (table !== 'specifications') return;
  for (const below of IN_SPECIFICATION) {
    const sent = await changeRows(manager, { table: below, uuid: 'specification_id' }, [row['id'] as number], again);
    // Records that are merged send theirs themselves.
    for (const uuid of isMerged(below) ? [] : sent) await sendRelatedAgain(manager, below, { uuid }, false);
  }
}

/**
 * The user had deleted these, and another device's change has brought them back: so comes what went with them. Times don't
 * tell what that was, since those of a record follow the server's clock.
 */
export async function restoreDependants(manager: EntityManager, parent: string, restored: string[]): Promise<void> {
  if (!restored.length) return;
  // Photos don't go with their visit: who has deleted one meant it.
  const isLeft = ({ table }: RecordLink) => table === 'attachments' && parent === 'visits';
  for (const link of RECORD_LINKS.filter(link => link.parent === parent && !isLeft(link))) {
    const change = { where: 'deleted_at > synced_at', set: 'deleted_at = NULL' };
    await restoreDependants(manager, link.table, await changeRows(manager, link, restored, change));
  }
}

/**
 * Brings the record up to date before it is sent whole, so that it takes away nothing that a colleague has changed. What
 * he changes between this and the upload can still be lost. False when it was deleted on the server and must not come back.
 */
export async function mergeWithServer<T extends BaseModel>(
  service: SyncedTable<T>,
  uuid: string,
  model: T,
): Promise<boolean> {
  if (!isMerged(service.getTableName())) return true;
  const { connection } = service.getEntityManager();
  const isNoted = (await readEdits(connection.manager, [uuid])).size > 0;
  const server = isNoted ? await readServerRow(service, uuid) : null;
  const columns = contentColumns(connection.getMetadata(service.modelType));
  const isKept = await connection.transaction(async manager => {
    const [local]: Values[] = await manager.query(`SELECT * FROM "${service.getTableName()}" WHERE uuid = ?`, [uuid]);
    if (!local) return true;
    const noted = (await readEdits(manager, [uuid])).get(uuid);
    if (!noted) {
      // The server may keep a new row although its answer gets lost, and a colleague may change it then.
      if (!local['id']) await writeEdits(manager, new Map([[uuid, wholeRow(model, columns)]]));
      return true;
    }
    const isDeleted = !server && !!local['id'];
    if (isDeleted && isOnlyStep(noted, service.stepColumns, local['updated_at'] as string | null)) {
      const stamps = hiddenStamps(utcNow(), local['updated_at'] as string | null);
      await writeColumnsIn(manager, service.modelType, [{ uuid, ...stamps }]);
      await dropEdits(manager, [uuid]);
      return false;
    }
    if (isDeleted) await sendRelatedAgain(manager, service.getTableName(), local, Object.keys(noted).length > 0);
    const decided = columns.filter(name => !service.neverUploaded.includes(name) && !isFollowed(service, name, noted));
    const { received, edits } = server
      ? mergeRows(local, server, noted, decided, service.filledWith)
      : { received: {}, edits: noted };
    await writeColumnsIn(manager, service.modelType, [{ uuid, ...received }]);
    const row: Values = { ...local, ...received };
    const sent = model as Values;
    for (const name of columns) if (sent[name] !== undefined) sent[name] = row[name];
    const marked = Object.entries(edits).map(([name, edit]) => [name, { ...edit, sent: row[name] ?? null }]);
    await writeEdits(manager, new Map([[uuid, Object.fromEntries(marked)]]));
    return true;
  });
  if (!isKept) await service.refusedRecords.noteDeleted(model);
  return isKept;
}

/** The record that this one belongs to has another uuid here: the server hears of it now, and still names the old one. */
const isFollowed = <T extends BaseModel>(service: SyncedTable<T>, column: string, edits: Edits): boolean =>
  column in edits && RECORD_LINKS.some(({ table, uuid }) => table === service.getTableName() && uuid === column);

/** What comes back with the record that it belongs to was changed later than by any edit. */
const isOnlyStep = (edits: Edits, stepColumns: string[], changedAt: string | null): boolean =>
  Object.values(edits).some(({ at }) => at >= (changedAt ?? '')) &&
  Object.keys(edits).every(name => stepColumns.includes(name));

const wholeRow = (model: BaseModel, columns: string[]): Edits => {
  const row = model as unknown as Values;
  return Object.fromEntries(columns.map(name => [name, { before: row[name] ?? null, at: model.updated_at ?? '' }]));
};

/** The server has what was sent. What was changed meanwhile is all that is left to send. */
export async function settleEdits(
  manager: EntityManager,
  table: string,
  uuid: string,
  sent: Values,
  changed: string[],
): Promise<void> {
  if (!isMerged(table)) return;
  const noted = (await readEdits(manager, [uuid])).get(uuid);
  if (!noted) return;
  const unsent = Object.entries(noted).filter(([name]) => sent[name] === undefined);
  const later = changed.map(name => [name, { before: storedValue(sent[name]), at: noted[name]?.at ?? '' }]);
  const edits: Edits = Object.fromEntries([...unsent, ...later]);
  if (Object.keys(edits).length) await writeEdits(manager, new Map([[uuid, edits]]));
  else await dropEdits(manager, [uuid]);
}
