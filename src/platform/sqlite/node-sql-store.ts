import { existsSync, renameSync, rmSync, writeFileSync } from 'node:fs';
import { join } from 'node:path';
import { DatabaseSync, type SQLInputValue, type StatementSync } from 'node:sqlite';
import { downloadBytes } from '../download';
import { type SqlConnection, type SqlRow, SqlStore, type SqlValue, type TransferProgress } from './sql-store';

const toInput = (values: SqlValue[] = []): SQLInputValue[] =>
  values.map(value => (typeof value === 'boolean' ? Number(value) : (value ?? null)));

/** The same database in tests: files in a folder, or in memory without one. */
export class NodeSqlStore extends SqlStore {
  constructor(private readonly folder?: string) {
    super();
  }

  async createConnection(file: string): Promise<SqlConnection> {
    const db = new DatabaseSync(this.folder ? this.path(file) : ':memory:');
    const cache = new Map<string, StatementSync>();
    const prepare = (sql: string) => {
      let statement = cache.get(sql);
      if (!statement) cache.set(sql, (statement = db.prepare(sql)));
      return statement;
    };
    const run = async (sql: string, values?: SqlValue[]) => {
      const { changes, lastInsertRowid } = prepare(sql).run(...toInput(values));
      return { changes: { changes: Number(changes), lastId: Number(lastInsertRowid) } };
    };
    return {
      // The files of a test need not outlive a power failure.
      open: async () => db.exec('PRAGMA synchronous = OFF'),
      close: async () => db.close(),
      execute: async sql => {
        db.exec(sql);
        return { changes: { changes: 0 } };
      },
      run,
      query: async (sql, values) => ({
        values: prepare(sql)
          .all(...toInput(values))
          .map(row => ({ ...row }) as SqlRow),
      }),
      executeSet: async set => {
        for (const { statement, values } of set) await run(statement, values);
        return { changes: { changes: set.length } };
      },
    };
  }

  async exists(file: string): Promise<boolean> {
    return !!this.folder && existsSync(this.path(file));
  }

  async remove(file: string): Promise<boolean> {
    if (!(await this.exists(file))) return false;
    rmSync(this.path(file));
    rmSync(this.path(`${file}.damaged`), { force: true });
    return true;
  }

  async setAside(file: string): Promise<void> {
    renameSync(this.path(file), this.path(`${file}.damaged`));
  }

  async download(url: string, file: string, onProgress: TransferProgress): Promise<void> {
    writeFileSync(this.path(file), await downloadBytes(url, onProgress));
  }

  private path(file: string): string {
    return join(this.folder!, file);
  }
}
