import type { EntityManager, EntityMetadata } from 'typeorm';
import { utcNow } from '../core/dates';
import { parseJson } from '../core/json';
import { isDue, nextStamp, type RowStamps } from './row-stamps';

type Values = Record<string, unknown>;

/** What the user has changed in one column. */
export interface Edit {
  /** The server's value. */
  before: unknown;
  /** The value in the last upload, whose answer may have been lost. */
  sent?: unknown;
  /** When it was changed last. */
  at: string;
}

export type Edits = Record<string, Edit>;

/** Two people may work on these records at the same time: both keep what they have changed. */
export const MERGED_TABLES = [
  'account_product_cluster',
  'attachments',
  'calendar_events',
  'contacts',
  'opportunities',
  'specification_nen2767_scores',
  'specification_nen_score_cards',
  'specification_section',
  'specification_surface_pre_treatment',
  'specification_surfaces',
  'specifications',
  'survey_responses',
  'tasks',
  'visits',
];

export const isMerged = (table: string): boolean => MERGED_TABLES.includes(table);

/** These follow from storing and sending, whoever does it. */
const STAMPS = ['uuid', 'id', 'synced_at', 'created_at', 'updated_at', 'deleted_at', 'created_by_id', 'modified_by_id'];

export const contentColumns = ({ columns }: Pick<EntityMetadata, 'columns'>): string[] =>
  columns.map(({ propertyName }) => propertyName).filter(name => !STAMPS.includes(name));

/** As the database keeps it. */
export const storedValue = (value: unknown): unknown =>
  typeof value === 'object' && value !== null ? JSON.stringify(value) : typeof value === 'boolean' ? +value : value;

export const isSame = (a: unknown, b: unknown): boolean =>
  String(storedValue(a) ?? '') === String(storedValue(b) ?? '');

/** What the user has changed of what was shown. The rest is not stored: others may have written theirs meanwhile. */
export const changedByUser = <T extends object>(entered: T, shown: Partial<T>): Partial<T> =>
  Object.fromEntries(
    Object.entries(entered).filter(([name, value]) => !isSame(value, shown[name as keyof T])),
  ) as Partial<T>;

export async function readEdits(manager: EntityManager, uuids: string[]): Promise<Map<string, Edits>> {
  const rows: { uuid: string; columns: string }[] = await manager.query(
    'SELECT uuid, columns FROM local_edits WHERE uuid IN (SELECT value FROM json_each(?))',
    [JSON.stringify(uuids)],
  );
  return new Map(rows.map(({ uuid, columns }) => [uuid, parseJson<Edits>(columns, {})]));
}

export async function writeEdits(manager: EntityManager, edits: Map<string, Edits>): Promise<void> {
  if (!edits.size) return;
  const rows = [...edits].map(([uuid, columns]) => [uuid, JSON.stringify(columns)]);
  await manager.query(
    'INSERT OR REPLACE INTO local_edits (uuid, columns) SELECT value->>0, value->>1 FROM json_each(?)',
    [JSON.stringify(rows)],
  );
}

/** For new rows that another device may have made as well: what the user changes in them is all that counts. */
export async function noteNothingEdited(manager: EntityManager, rows: { uuid: string }[]): Promise<void> {
  const uuids = rows.map(({ uuid }) => uuid);
  const noted = await readEdits(manager, uuids);
  await writeEdits(manager, new Map(uuids.filter(uuid => !noted.has(uuid)).map(uuid => [uuid, {}])));
}

export async function dropEdits(manager: EntityManager, uuids: string[]): Promise<void> {
  await manager.query('DELETE FROM local_edits WHERE uuid IN (SELECT value FROM json_each(?))', [
    JSON.stringify(uuids),
  ]);
}

/**
 * Notes what the user is about to change, in the transaction that stores it. A record that has unsent changes which nobody
 * noted goes up whole.
 */
export async function noteEdits(
  manager: EntityManager,
  table: EntityMetadata,
  changes: { old: object; now: object }[],
): Promise<void> {
  if (!isMerged(table.tableName) || !changes.length) return;
  const rows = changes as { old: Values & RowStamps & { uuid: string }; now: Values }[];
  const columns = contentColumns(table);
  const noted = await readEdits(
    manager,
    rows.map(({ old }) => old.uuid),
  );
  const edits = new Map<string, Edits>();
  for (const { old, now } of rows) {
    const earlier = isDue(old) ? noted.get(old.uuid) : {};
    if (!earlier) continue;
    const at = nextStamp(utcNow(), old);
    const changed = columns.filter(name => now[name] !== undefined && !isSame(now[name], old[name]));
    const added = changed.map(name => [
      name,
      { ...earlier[name], before: name in earlier ? earlier[name].before : (old[name] ?? null), at },
    ]);
    edits.set(old.uuid, { ...earlier, ...Object.fromEntries(added) });
  }
  await writeEdits(manager, edits);
}
