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

function createTable(
  source: DataSource,
  { tableName, columns }: EntityMetadata,
  name = tableName,
  kept: StoredColumn[] = [],
): string {
  const definitions = columns.map(column => {
    if (column.generationStrategy === 'increment')
      return `${escape(column.databaseName)} integer PRIMARY KEY AUTOINCREMENT NOT NULL`;
    const constraint = column.isPrimary ? ' PRIMARY KEY NOT NULL' : isRequired(column) ? ' NOT NULL' : '';
    return `${escape(column.databaseName)} ${typeAndDefault(source, column)}${constraint}`;
  });
  definitions.push(...kept.map(column => `${escape(column.name)} ${column.type}`));
  return `CREATE TABLE ${escape(name)} (${definitions.join(', ')})`;
}

function createIndexes({ tableName, indices }: EntityMetadata): string[] {
  const declared = indices.map(index => ({
    name: index.name,
    unique: index.isUnique,
    columns: index.columns.map(column => column.databaseName),
  }));
  const extra = (EXTRA_INDEXES[tableName] ?? []).map(columns => ({
    name: `list_${tableName}_${columns.join('_')}`,
    unique: false,
    columns,
  }));
  return [...declared, ...extra].map(
    ({ name, unique, columns }) =>
      `CREATE ${unique ? 'UNIQUE ' : ''}INDEX IF NOT EXISTS ${escape(name)} ON ${escape(tableName)} (${columns.map(escape).join(', ')})`,
  );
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

function rebuildTable(source: DataSource, table: EntityMetadata, stored: StoredColumn[]): string[] {
  const known = new Set(table.columns.map(column => column.databaseName));
  const copy = `rebuilt_${table.tableName}`;
  const names = stored.map(column => escape(column.name)).join(', ');
  return [
    createTable(
      source,
      table,
      copy,
      stored.filter(column => !known.has(column.name)),
    ),
    `INSERT OR REPLACE INTO ${escape(copy)} (${names}) SELECT ${names} FROM ${escape(table.tableName)}`,
    `DROP TABLE ${escape(table.tableName)}`,
    `ALTER TABLE ${escape(copy)} RENAME TO ${escape(table.tableName)}`,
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
 * Makes the tables, columns and indexes of the classes where the file lacks them. Nothing stored is ever dropped. The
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
  statements.push(...tables.flatMap(createIndexes));
  await source.transaction(async manager => {
    await manager.query(`${statements.join(';\n')};\nPRAGMA user_version = ${version}`);
  });
}
