import { Injectable, signal } from '@angular/core';
import { downloadBytes } from '../download';
import { MissingCodeError } from '../missing-code';
import { type SqlConnection, SqlStore, type TransferProgress } from './sql-store';

interface Waiting {
  resolve(value: unknown): void;
  reject(error: Error): void;
}

const LOCK = 'local-database';

/** SQLite in a worker, on the browser's private file system. Only one window at a time can hold the files. */
@Injectable()
export class BrowserSqlStore extends SqlStore {
  override readonly heldElsewhere = signal(false);

  private readonly waiting = new Map<number, Waiting>();
  private worker?: Promise<Worker>;
  private holding?: Promise<void>;
  private lastId = 0;

  async createConnection(file: string): Promise<SqlConnection> {
    const operation =
      <T>(name: string) =>
      (...args: unknown[]) =>
        this.call<T>(name, file, ...args);
    return {
      open: operation('open'),
      close: operation('close'),
      execute: operation('execute'),
      run: operation('run'),
      query: operation('query'),
      executeSet: operation('executeSet'),
    };
  }

  exists(file: string): Promise<boolean> {
    return this.call('exists', file);
  }

  remove(file: string): Promise<boolean> {
    return this.call('remove', file);
  }

  setAside(file: string): Promise<void> {
    return this.call('setAside', file);
  }

  async download(url: string, file: string, onProgress: TransferProgress): Promise<void> {
    await this.call('import', file, await downloadBytes(url, onProgress));
  }

  override async takeOver(): Promise<void> {
    await this.call('exists', '');
  }

  private async call<T>(operation: string, ...args: unknown[]): Promise<T> {
    const worker = await (this.worker ??= this.start());
    const id = ++this.lastId;
    return new Promise<T>((resolve, reject) => {
      this.waiting.set(id, { resolve: resolve as Waiting['resolve'], reject });
      worker.postMessage([id, operation, args]);
    });
  }

  private async start(): Promise<Worker> {
    await (this.holding ??= this.hold());
    const worker = new Worker(new URL('./sqlite.worker', import.meta.url), { type: 'module' });
    worker.onmessage = ({ data: [id, error, value] }) => {
      if (id === 'paused') return this.heldElsewhere.set(true);
      const waiting = this.waiting.get(id);
      this.waiting.delete(id);
      if (error) waiting?.reject(new Error(error));
      else waiting?.resolve(value);
    };
    worker.onerror = event => {
      // Without a message its code did not arrive: the next request tries again.
      if (!event.message) this.worker = undefined;
      const error = event.message
        ? new Error(`The database worker failed: ${event.message}`)
        : new MissingCodeError('The code of the database cannot be loaded');
      this.waiting.forEach(({ reject }) => reject(error));
      this.waiting.clear();
    };
    return worker;
  }

  /** The newest window wins: losing the lock tells the older one to let go. */
  private hold(): Promise<void> {
    return new Promise(resolve => {
      navigator.locks
        .request(LOCK, { steal: true }, () => {
          resolve();
          return new Promise<void>(() => undefined);
        })
        .catch(async () => (await this.worker)?.postMessage([0, 'pause', []]));
    });
  }
}
