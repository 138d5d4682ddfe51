import { inject, Injectable } from '@angular/core';
import type { SQLiteConnection, SQLiteDBConnection } from '@capacitor-community/sqlite';
import { DeviceFiles } from '../device-files';
import { FileTransfer } from '../file-transfer';
import { type SqlConnection, type SqlRow, SqlStore, type SqlValue, type TransferProgress } from './sql-store';

/** iOS binds no booleans. */
const toInput = (values: SqlValue[] = []) =>
  values.map(value => (typeof value === 'boolean' ? Number(value) : (value ?? null)));

/** What the database may have left beside its file belongs to it. */
const PARTS = ['', '-wal', '-shm', '-journal'];

/** The plugin keeps each file in the device's database folder, under its name followed by "SQLite.db". */
@Injectable()
export class DeviceSqlStore extends SqlStore {
  private readonly transfer = inject(FileTransfer);
  private readonly files = inject(DeviceFiles);
  private plugin?: Promise<SQLiteConnection>;

  async createConnection(file: string): Promise<SqlConnection> {
    const sqlite = await this.load();
    // The plugin keeps one whose opening failed, and refuses a second of its name.
    if ((await sqlite.isConnection(file, false)).result) await sqlite.closeConnection(file, false);
    const connection = await sqlite.createConnection(file, false, 'no-encryption', 1, false);
    // Transactions are the caller's: the plugin would put one around each statement.
    return {
      open: () => connection.open(),
      close: () => sqlite.closeConnection(file, false),
      execute: async sql => toChanges(await connection.execute(sql, false)),
      run: async (sql, values) => toChanges(await connection.run(sql, toInput(values), false)),
      query: async (sql, values) => ({
        values: ((await connection.query(sql, toInput(values))).values ?? []) as SqlRow[],
      }),
      executeSet: async set => {
        const inputs = set.map(({ statement, values }) => ({ statement, values: toInput(values) }));
        const { result: inTransaction } = await connection.isTransactionActive();
        return toChanges(await connection.executeSet(inputs, !inTransaction));
      },
    };
  }

  async exists(file: string): Promise<boolean> {
    return !!(await (await this.load()).isDatabase(file)).result;
  }

  async remove(file: string): Promise<boolean> {
    if (!(await this.exists(file))) return false;
    const sqlite = await this.load();
    const connection = await this.connectionTo(file);
    const { url = '' } = await connection.getUrl();
    await connection.delete();
    await sqlite.closeConnection(file, false);
    for (const part of PARTS) await this.files.remove(`${url}.damaged${part}`);
    return true;
  }

  async setAside(file: string): Promise<void> {
    const { url = '' } = await (await this.connectionTo(file)).getUrl();
    await (await this.load()).closeConnection(file, false);
    for (const part of PARTS) {
      await this.files.remove(`${url}.damaged${part}`);
      if (await this.files.exists(`${url}${part}`)) await this.files.move(`${url}${part}`, `${url}.damaged${part}`);
    }
  }

  async download(url: string, file: string, onProgress: TransferProgress): Promise<void> {
    const { Directory, Filesystem } = await import('@capacitor/filesystem');
    const { uri } = await Filesystem.getUri({ path: file, directory: Directory.Cache });
    await this.transfer.download({ url, filePath: uri, onProgress });
    await (await this.load()).moveDatabasesAndAddSuffix('cache', [file]);
  }

  private async connectionTo(file: string): Promise<SQLiteDBConnection> {
    const sqlite = await this.load();
    const { result: isKnown } = await sqlite.isConnection(file, false);
    if (isKnown) return sqlite.retrieveConnection(file, false);
    return sqlite.createConnection(file, false, 'no-encryption', 1, false);
  }

  private load(): Promise<SQLiteConnection> {
    return (this.plugin ??= this.start());
  }

  /** Connections outlive a reload of the page; those of the page before are closed first. */
  private async start(): Promise<SQLiteConnection> {
    const { CapacitorSQLite, SQLiteConnection } = await import('@capacitor-community/sqlite');
    const sqlite = new SQLiteConnection(CapacitorSQLite);
    await sqlite.checkConnectionsConsistency();
    return sqlite;
  }
}

const toChanges = ({ changes }: { changes?: { changes?: number; lastId?: number } }) => ({
  changes: { changes: changes?.changes ?? 0, lastId: changes?.lastId },
});
