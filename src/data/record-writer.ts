import type { DataSource, EntityManager, EntityMetadata } from 'typeorm';
import { chunksOf } from '../core/chunks';
import { later, utcNow } from '../core/dates';
import { isMerged, noteEdits } from './local-edits';
import type { ModelClass } from './models';
import { currentUuid } from './replaced-uuids';
import { nextStamp, type RowStamps } from './row-stamps';

type Row = Record<string, unknown>;
type StoredRow = RowStamps & { key: string };

/** Larger statements would let concurrent reads wait too long. */
export const WRITE_CHUNK = 500;

const escape = (name: string) => `"${name}"`;

/** What a record writes: only the columns it has. */
function presentColumns({ columns }: EntityMetadata, row: Row): string[] {
  return columns.map(column => column.propertyName).filter(name => row[name] !== undefined);
}

function prepareInsert(table: EntityMetadata, row: Row): void {
  const { propertyName: key, generationStrategy } = table.primaryColumns[0];
  if (generationStrategy !== 'increment') row[key] ||= crypto.randomUUID();
  for (const { propertyName, default: value } of table.columns) {
    if (value !== undefined && row[propertyName] === undefined) row[propertyName] = value;
  }
  table.beforeInsertListeners.forEach(listener => listener.execute(row));
}

/** A stale copy must not take away what the sync has written meanwhile, and an edit must stay due for upload. */
function prepareUpdate(table: EntityMetadata, row: Row, stored: StoredRow): void {
  table.beforeUpdateListeners.forEach(listener => listener.execute(row));
  if (!('synced_at' in stored)) return;
  for (const name of ['id', 'synced_at'] as const) if (!row[name]) delete row[name];
  if (row['noRefreshUpdateAt']) return;
  const synced_at = later(stored.synced_at ?? '', row['synced_at'] as string | undefined);
  if (synced_at) row['synced_at'] = synced_at;
  row['updated_at'] = nextStamp(row['updated_at'] as string, { synced_at, updated_at: stored.updated_at });
}

const keyOf = (table: EntityMetadata) => table.primaryColumns[0].propertyName;

/** Read once into its binary form: wide rows would otherwise be parsed anew for every column. */
const ROWS = '(WITH parsed AS MATERIALIZED (SELECT jsonb(value) AS row FROM json_each(?)) SELECT row FROM parsed) j';

/** What came from the server and was not stored a moment ago may be there by now: it is replaced unless it is due. */
type Mode = 'insert' | 'insert received' | 'update';

function bulkStatement(table: EntityMetadata, columns: string[], mode: Mode): string {
  const { tableName } = table;
  const value = (name: string) => `j.row->>${columns.indexOf(name)}`;
  const key = keyOf(table);
  const changed = columns.filter(name => name !== key);
  if (mode === 'update') {
    const set = changed.map(name => `${escape(name)} = ${value(name)}`).join(', ');
    return `UPDATE ${escape(tableName)} SET ${set} FROM ${ROWS} WHERE ${escape(tableName)}.${escape(key)} = ${value(key)}`;
  }
  const set = changed.map(name => `${escape(name)} = excluded.${escape(name)}`).join(', ');
  const unchanged =
    mode === 'insert received' ? ` WHERE ${escape(tableName)}.updated_at <= ${escape(tableName)}.synced_at` : '';
  return (
    `INSERT INTO ${escape(tableName)} (${columns.map(escape).join(', ')}) SELECT ${columns.map(value).join(', ')} ` +
    `FROM ${ROWS} WHERE true ON CONFLICT(${escape(key)}) DO ${set ? `UPDATE SET ${set}${unchanged}` : 'NOTHING'}`
  );
}

/** A new row has nothing in the columns it does not name, so those that no row fills can stay out. */
function filledColumns(table: EntityMetadata, columns: string[], rows: Row[]): string[] {
  const withDefault = new Set(
    table.columns.filter(column => column.default !== undefined).map(column => column.propertyName),
  );
  return columns.filter(name => withDefault.has(name) || rows.some(row => row[name] !== null));
}

/** One statement for all records that have the same columns. */
async function writeRows(
  manager: Pick<EntityManager, 'query'>,
  table: EntityMetadata,
  rows: Row[],
  mode: Mode,
): Promise<void> {
  const groups = Map.groupBy(rows, row => presentColumns(table, row).join());
  for (const [key, members] of groups) {
    const present = key.split(',');
    const columns = mode === 'update' ? present : filledColumns(table, present, members);
    if (mode === 'update' && columns.length === 1) continue;
    const values = members.map(row => columns.map(name => row[name]));
    await manager.query(bulkStatement(table, columns, mode), [JSON.stringify(values)]);
  }
}

/** What is written in the same transaction as the records: both are stored, or neither. */
export type Companion<T> = (manager: EntityManager, records: T[]) => Promise<void>;

/**
 * Stores the records in order: a known uuid updates its row, any other is inserted. The hooks of the classes run, and
 * each record is changed to what was stored.
 */
export async function writeRecords<T extends object>(
  source: DataSource,
  type: ModelClass<T>,
  records: T[],
  companion?: Companion<T>,
): Promise<void> {
  const { received = [], others = [] } = Object.groupBy(records, record =>
    (record as Row)['replaces'] === false ? 'received' : 'others',
  );
  for (const chunk of chunksOf(received, WRITE_CHUNK)) await insertReceived(source, type, chunk as Row[]);
  for (const chunk of chunksOf(others, WRITE_CHUNK)) {
    await source.transaction(async manager => {
      await writeRecordsIn(manager, type, chunk);
      await companion?.(manager, chunk);
    });
  }
}

/** Without a transaction and its look-up the database gets one message in place of five. */
async function insertReceived(source: DataSource, type: ModelClass, rows: Row[]): Promise<void> {
  const table = source.getMetadata(type);
  rows.forEach(row => prepareInsert(table, row));
  await writeRows(source, table, rows, 'insert received');
}

/** The same inside a transaction under way, for at most `WRITE_CHUNK` records. */
export async function writeRecordsIn<T extends object>(
  manager: EntityManager,
  type: ModelClass<T>,
  records: T[],
): Promise<void> {
  const table = manager.connection.getMetadata(type);
  const stamps = table.findColumnWithPropertyName('synced_at') ? ', synced_at, updated_at, deleted_at' : '';
  const key = keyOf(table);
  const lookup = `SELECT ${escape(key)} AS key${stamps} FROM ${escape(table.tableName)} WHERE ${escape(key)} IN (SELECT value FROM json_each(?))`;
  const rows = records as Row[];
  // A page may know a record by its former uuid.
  for (const row of rows) if (typeof row[key] === 'string') row[key] = currentUuid(row[key]);
  const keys = rows.map(row => row[key]).filter(value => value);
  const found: StoredRow[] = keys.length ? await manager.query(lookup, [JSON.stringify(keys)]) : [];
  const stored = new Map(found.map(row => [row.key, row]));
  const storedOf = (row: Row) => stored.get(row[key] as string)!;
  const { known = [], made = [] } = Object.groupBy(rows, row => (stored.has(row[key] as string) ? 'known' : 'made'));
  made.forEach(row => prepareInsert(table, row));
  const current = known.filter(row => row['replaces'] === undefined || row['replaces'] === storedOf(row).updated_at);
  const edited = current.filter(row => row['replaces'] === undefined && !row['noRefreshUpdateAt']);
  if (isMerged(table.tableName) && edited.length) {
    const old: Row[] = await manager.query(
      `SELECT * FROM ${escape(table.tableName)} WHERE ${escape(key)} IN (SELECT value FROM json_each(?))`,
      [JSON.stringify(edited.map(row => row[key]))],
    );
    const byKey = new Map(old.map(row => [row[key], row]));
    const changes = edited.map(now => ({ old: byKey.get(now[key])!, now }));
    await noteEdits(manager, table, changes);
  }
  current.forEach(row => prepareUpdate(table, row, storedOf(row)));
  if (made.length) await writeRows(manager, table, made, 'insert');
  if (current.length) await writeRows(manager, table, current, 'update');
}

/** Sets the named columns of stored rows as they are given: no hook runs, no stamp moves. */
export async function writeColumns(source: DataSource, type: ModelClass, rows: Row[]): Promise<void> {
  for (const chunk of chunksOf(rows, WRITE_CHUNK)) {
    await source.transaction(manager => writeColumnsIn(manager, type, chunk));
  }
}

/** The same inside a transaction under way. */
export function writeColumnsIn(manager: EntityManager, type: ModelClass, rows: Row[]): Promise<void> {
  return writeRows(manager, manager.connection.getMetadata(type), rows, 'update');
}

export const changeTime = (stored: RowStamps): string => nextStamp(utcNow(), stored);
