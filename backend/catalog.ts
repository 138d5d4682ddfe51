/*
 * Writes the catalogue from the store into a SQLite file in a temporary folder, reads the file
 * back as bytes and removes the folder. Columns and their types are derived from the rows of each
 * table, and the values are bound in that same column order.
 */
import { mkdtempSync, readFileSync, rmSync } from 'node:fs';
import { tmpdir } from 'node:os';
import { join } from 'node:path';
import { DatabaseSync, type SQLInputValue } from 'node:sqlite';
import type { Row } from './demo/types.ts';
import { catalogResource } from './seed.ts';
import { quote, type Store } from './store.ts';

/** The product catalogue as the bytes of a database file with one table for each catalogue table. */
export function catalogFile(store: Store): Buffer {
  const folder = mkdtempSync(join(tmpdir(), 'catalog-'));
  const file = join(folder, 'catalog.sqlite');
  try {
    const db = new DatabaseSync(file);
    // One transaction for all tables spares SQLite a commit for each inserted row.
    db.exec('BEGIN');
    for (const table of store.setting<string[]>('catalogTables') ?? []) {
      writeTable(db, table, store.rows(catalogResource(table), 'deleted_at IS NULL'));
    }
    db.exec('COMMIT');
    // Closing comes before reading, so that the file is complete and no longer open when the
    // folder goes.
    db.close();
    return readFileSync(file);
  } finally {
    rmSync(folder, { recursive: true });
  }
}

function writeTable(db: DatabaseSync, table: string, rows: Row[]): void {
  // Rows may differ in their keys, so all of them are collected. A table without rows still gets
  // uuid and id.
  const columns = [...new Set(['uuid', 'id', ...rows.flatMap(row => Object.keys(row))])];
  const types = columns.map(column => `${quote(column)} ${columnType(column, rows)}`);
  db.exec(`CREATE TABLE ${quote(table)} (${types.join()})`);
  const insert = db.prepare(`INSERT INTO ${quote(table)} VALUES (${columns.map(() => '?').join()})`);
  for (const row of rows) insert.run(...columns.map(column => cell(row[column])));
}

/**
 * Values 1 and 2 give integer, 1 and 2.5 real, and a single text or object makes the column text.
 * A column with nothing but nulls becomes integer, as every holds for an empty list.
 */
function columnType(column: string, rows: Row[]): string {
  if (column === 'uuid') return 'varchar PRIMARY KEY NOT NULL';
  const values = rows.map(row => row[column]).filter(value => value != null);
  if (values.some(value => typeof value === 'string' || typeof value === 'object')) return 'text';
  return values.every(value => typeof value === 'boolean' || Number.isInteger(value)) ? 'integer' : 'real';
}

/**
 * SQLite has no booleans or objects: true is stored as 1, an object or list as JSON, and undefined
 * as null.
 */
function cell(value: unknown): SQLInputValue {
  if (typeof value === 'boolean') return Number(value);
  return typeof value === 'object' && value !== null ? JSON.stringify(value) : ((value ?? null) as SQLInputValue);
}
