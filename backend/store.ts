import { DatabaseSync, type SQLInputValue, type StatementSync } from 'node:sqlite';
import type { DemoFile, Row } from './demo/types.ts';

const STORED = ['uuid', 'id', 'owner_id', 'created_at', 'updated_at', 'deleted_at'];
const CACHED_LISTS = 40;

export const quote = (name: string): string => `"${name.replaceAll('"', '""')}"`;

/**
 * One table a resource: the whole record as JSON beside the columns that every list needs. Any other column becomes a
 * virtual one, and gets its index, when a query first names it.
 */
export class Store {
  readonly db: DatabaseSync;
  private readonly statements = new Map<string, StatementSync>();
  private readonly columns = new Map<string, Set<string>>();
  private readonly indexes = new Set<string>();
  private readonly lists = new Map<string, number[]>();
  /** Grows with every write: what was computed for an older version is out of date. */
  version = 0;
  /** Where the server listens, for links in records. */
  address = '';

  constructor(file = ':memory:') {
    this.db = new DatabaseSync(file);
    this.db.exec('PRAGMA journal_mode=WAL; PRAGMA synchronous=NORMAL');
    this.createOwnTables();
  }

  private createOwnTables(): void {
    this.db.exec(`CREATE TABLE IF NOT EXISTS _files (uuid TEXT PRIMARY KEY, mime TEXT, content BLOB);
      CREATE TABLE IF NOT EXISTS _settings (name TEXT PRIMARY KEY, value TEXT)`);
  }

  run(sql: string, ...params: SQLInputValue[]): void {
    this.statement(sql).run(...params);
  }

  all<T = Record<string, unknown>>(sql: string, ...params: SQLInputValue[]): T[] {
    return this.statement(sql).all(...params) as T[];
  }

  one<T = Record<string, unknown>>(sql: string, ...params: SQLInputValue[]): T | undefined {
    return this.statement(sql).get(...params) as T | undefined;
  }

  private statement(sql: string): StatementSync {
    let statement = this.statements.get(sql);
    if (!statement) {
      statement = this.db.prepare(sql);
      this.statements.set(sql, statement);
    }
    return statement;
  }

  transaction<T>(work: () => T): T {
    if (this.db.isTransaction) return work();
    this.db.exec('BEGIN');
    try {
      const result = work();
      this.db.exec('COMMIT');
      return result;
    } catch (error) {
      this.db.exec('ROLLBACK');
      this.columns.clear();
      this.indexes.clear();
      throw error;
    }
  }

  /** The quoted table of a resource, made when it does not exist yet. */
  table(resource: string): string {
    const table = quote(resource);
    if (!this.columns.has(resource)) {
      this.db.exec(`CREATE TABLE IF NOT EXISTS ${table} (row INTEGER PRIMARY KEY, uuid TEXT NOT NULL UNIQUE, id INTEGER,
        owner_id INTEGER, created_at TEXT, updated_at TEXT, deleted_at TEXT, data TEXT NOT NULL);
        CREATE INDEX IF NOT EXISTS ${quote(`${resource}.id`)} ON ${table} (id);
        CREATE INDEX IF NOT EXISTS ${quote(`${resource}.times`)} ON ${table} (created_at, updated_at, deleted_at)`);
      const known = this.db.prepare('SELECT name FROM pragma_table_xinfo(?)').all(resource);
      this.columns.set(resource, new Set(known.map(column => String(column['name']))));
    }
    return table;
  }

  /** The quoted column of a resource. Its affinity is numeric, so 5 and "5" are equal. */
  column(resource: string, name: string, indexed = false): string {
    const table = this.table(resource);
    const known = this.columns.get(resource)!;
    const column = quote(name);
    if (!known.has(name)) {
      this.db.exec(`ALTER TABLE ${table} ADD COLUMN ${column} NUMERIC AS (data ->> '$.${name}') VIRTUAL`);
      known.add(name);
    }
    const index = `${resource}.${name}`;
    if (indexed && name !== 'uuid' && !this.indexes.has(index)) {
      this.db.exec(`CREATE INDEX IF NOT EXISTS ${quote(index)} ON ${table} (${column})`);
      this.indexes.add(index);
    }
    return column;
  }

  /** A record by uuid, deleted ones included. */
  get(resource: string, uuid: string): Row | undefined {
    const found = this.one<{ data: string }>(`SELECT data FROM ${this.table(resource)} WHERE uuid = ?`, uuid);
    return found && (JSON.parse(found.data) as Row);
  }

  rows(resource: string, condition = 'true', ...params: SQLInputValue[]): Row[] {
    const sql = `SELECT data FROM ${this.table(resource)} WHERE ${condition} ORDER BY row`;
    return this.all<{ data: string }>(sql, ...params).map(({ data }) => JSON.parse(data) as Row);
  }

  put(resource: string, ...rows: Row[]): void {
    const sql = `INSERT INTO ${this.table(resource)} (${STORED.join()}, data) VALUES (?, ?, ?, ?, ?, ?, ?)
      ON CONFLICT (uuid) DO UPDATE SET id = excluded.id, owner_id = excluded.owner_id, created_at = excluded.created_at,
      updated_at = excluded.updated_at, deleted_at = excluded.deleted_at, data = excluded.data`;
    this.transaction(() => {
      for (const row of rows) {
        this.run(sql, ...STORED.map(name => (row[name] as SQLInputValue) ?? null), JSON.stringify(row));
      }
    });
    this.version++;
  }

  /** Removes the record without a trace, unlike a deletion by a client. */
  remove(resource: string, uuid: string): void {
    this.run(`DELETE FROM ${this.table(resource)} WHERE uuid = ?`, uuid);
    this.version++;
  }

  nextId(resource: string): number {
    return this.one<{ id: number }>(`SELECT coalesce(max(id), 0) + 1 AS id FROM ${this.table(resource)}`)!.id;
  }

  /** Row numbers that a query selects, remembered until the next write so that later pages cost nothing. */
  select(sql: string, params: SQLInputValue[]): number[] {
    const key = JSON.stringify([this.version, sql, params]);
    let list = this.lists.get(key);
    if (!list) {
      list = this.all<{ row: number }>(sql, ...params).map(({ row }) => row);
      if (this.lists.size >= CACHED_LISTS) this.lists.delete(this.lists.keys().next().value!);
      this.lists.set(key, list);
    }
    return list;
  }

  /** JSON texts of the records with these row numbers, in their order. */
  texts(resource: string, list: number[]): string[] {
    const sql = `SELECT data FROM ${this.table(resource)} WHERE row = ?`;
    return list.map(row => this.one<{ data: string }>(sql, row)!.data);
  }

  setting<T>(name: string): T | undefined {
    const found = this.one<{ value: string }>('SELECT value FROM _settings WHERE name = ?', name);
    return found && (JSON.parse(found.value) as T);
  }

  setSetting(name: string, value: unknown): void {
    this.run('INSERT OR REPLACE INTO _settings VALUES (?, ?)', name, JSON.stringify(value));
  }

  file(uuid: string): DemoFile | undefined {
    return this.one<{ mime: string; content: Uint8Array }>('SELECT mime, content FROM _files WHERE uuid = ?', uuid);
  }

  setFile(uuid: string, { mime, content }: DemoFile): void {
    this.run('INSERT OR REPLACE INTO _files VALUES (?, ?, ?)', uuid, mime, content);
  }

  clear(): void {
    const tables = this.db.prepare("SELECT name FROM sqlite_schema WHERE type = 'table'").all();
    this.transaction(() => tables.forEach(({ name }) => this.db.exec(`DROP TABLE ${quote(String(name))}`)));
    this.columns.clear();
    this.indexes.clear();
    this.statements.clear();
    this.lists.clear();
    this.createOwnTables();
    this.version++;
  }

  close(): void {
    this.db.close();
  }
}
