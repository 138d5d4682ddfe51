import type { DataSource, EntityMetadata } from 'typeorm';
import type { ColumnMetadata } from 'typeorm/metadata/ColumnMetadata.js';
import { EXTRA_INDEXES } from './indexes';

interface StoredColumn {
  table_name: string;
  name: string;
  type: string;
  notnull: number;
  dflt_value: string | null;
  pk: number;
}

const escape = (name: string) => `"${name}"`;

function typeAndDefault(source: DataSource, column: ColumnMetadata): string {
  const value = source.driver.normalizeDefault(column);
  return `${source.driver.normalizeType(column)}${value === undefined ? '' : ` DEFAULT ${value}`}`;
}

const isRequired = (column: ColumnMetadata) => !column.isNullable || column.isPrimary;

function columnText(source: DataSource, column: ColumnMetadata, required: boolean): string {
  const name = escape(column.databaseName);
  if (column.generationStrategy === 'increment') return `${name} integer PRIMARY KEY AUTOINCREMENT NOT NULL`;
  return `${name} ${typeAndDefault(source, column)}${column.isPrimary ? ' PRIMARY KEY' : ''}${required ? ' NOT NULL' : ''}`;
}

function createTable(source: DataSource, { tableName, columns }: EntityMetadata): string {
  const definitions = columns.map(column => columnText(source, column, isRequired(column)));
  return `CREATE TABLE ${escape(tableName)} (${definitions.join(', ')})`;
}

/** What the names of indexes that no class declares begin with. */
const EXTRA = 'list_';

/** A column, or an expression as it stands. */
const indexed = (column: string) => (/^\w+$/.test(column) ? escape(column) : column);

function indexesOf({ tableName, indices }: EntityMetadata) {
  const declared = indices.map(index => ({
    name: index.name,
    unique: index.isUnique,
    columns: index.columns.map(column => column.databaseName),
  }));
  const extra = (EXTRA_INDEXES[tableName] ?? []).map(columns => ({
    name: `${EXTRA}${tableName}_${columns.join('_').replace(/\W+/g, '_')}`,
    unique: false,
    columns,
  }));
  return [...declared, ...extra];
}

function createIndexes(table: EntityMetadata): string[] {
  const { tableName } = table;
  return indexesOf(table).map(
    ({ name, unique, columns }) =>
      `CREATE ${unique ? 'UNIQUE ' : ''}INDEX IF NOT EXISTS ${escape(name)} ON ${escape(tableName)} (${columns.map(indexed).join(', ')})`,
  );
}

/** Each index makes every write slower, and one with other columns has another name. */
async function dropReplacedIndexes(source: DataSource): Promise<string[]> {
  const wanted = new Set(source.entityMetadatas.flatMap(indexesOf).map(({ name }) => name));
  const stored: { name: string }[] = await source.query(
    `SELECT name FROM sqlite_master WHERE type = 'index' AND substr(name, 1, ${EXTRA.length}) = '${EXTRA}'`,
  );
  return stored.filter(({ name }) => !wanted.has(name)).map(({ name }) => `DROP INDEX IF EXISTS ${escape(name)}`);
}

/**
 * A table whose file is stricter than the class would refuse good rows, and one without the right key cannot be
 * written: it is made anew with all its rows and columns, also those that no class knows any more.
 */
function mustRebuild({ columns }: EntityMetadata, stored: StoredColumn[]): boolean {
  const required = new Set(columns.filter(isRequired).map(column => column.databaseName));
  const key = columns.find(column => column.isPrimary)?.databaseName;
  return stored.some(
    column =>
      (column.notnull && !column.pk && column.dflt_value === null && !required.has(column.name)) ||
      !!column.pk !== (column.name === key),
  );
}

function rebuildTable(source: DataSource, { tableName, columns }: EntityMetadata, stored: StoredColumn[]): string[] {
  const known = new Set(columns.map(column => column.databaseName));
  const filled = new Set(stored.filter(column => column.notnull).map(column => column.name));
  const definitions = [
    ...columns.map(column => columnText(source, column, isRequired(column) && filled.has(column.databaseName))),
    ...stored.filter(column => !known.has(column.name)).map(column => `${escape(column.name)} ${column.type}`),
  ];
  const copy = escape(`rebuilt_${tableName}`);
  const names = stored.map(column => escape(column.name)).join(', ');
  return [
    `CREATE TABLE ${copy} (${definitions.join(', ')})`,
    `INSERT OR REPLACE INTO ${copy} (${names}) SELECT ${names} FROM ${escape(tableName)}`,
    `DROP TABLE ${escape(tableName)}`,
    `ALTER TABLE ${copy} RENAME TO ${escape(tableName)}`,
  ];
}

/** A new column is filled for no stored row yet, so it can only be required when it has a default. */
function addColumns(source: DataSource, { tableName, columns }: EntityMetadata, stored: StoredColumn[]): string[] {
  const present = new Set(stored.map(column => column.name));
  return columns
    .filter(column => !present.has(column.databaseName))
    .map(
      column =>
        `ALTER TABLE ${escape(tableName)} ADD COLUMN ${escape(column.databaseName)} ${typeAndDefault(source, column)}`,
    );
}

function fingerprint(text: string): number {
  let hash = 7;
  for (let index = 0; index < text.length; index++) hash = (Math.imul(hash, 31) + text.charCodeAt(index)) | 0;
  return hash;
}

/**
 * Makes the tables, columns and indexes of the classes where the file lacks them. No row or column is ever dropped. The
 * file carries the fingerprint of the schema it was last matched with, so that an ordinary start reads one number.
 */
export async function matchSchema(source: DataSource): Promise<void> {
  const tables = source.entityMetadatas;
  const wanted = tables.flatMap(table => [createTable(source, table), ...createIndexes(table)]);
  const version = fingerprint(wanted.join());
  const [{ user_version }] = await source.query('PRAGMA user_version');
  if (user_version === version) return;

  const stored: StoredColumn[] = await source.query(
    `SELECT m.name AS table_name, c.name, c.type, c."notnull", c.dflt_value, c.pk
     FROM sqlite_master m JOIN pragma_table_info(m.name) c WHERE m.type = 'table'`,
  );
  const byTable = Map.groupBy(stored, column => column.table_name);
  const statements = tables.flatMap(table => {
    const columns = byTable.get(table.tableName);
    if (!columns) return [createTable(source, table)];
    return mustRebuild(table, columns) ? rebuildTable(source, table, columns) : addColumns(source, table, columns);
  });
  statements.push(...(await dropReplacedIndexes(source)), ...tables.flatMap(createIndexes));
  await source.transaction(async manager => {
    await manager.query(`${statements.join(';\n')};\nPRAGMA user_version = ${version}`);
  });
}
