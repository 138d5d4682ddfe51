import type { EntityManager } from 'typeorm';
import type { BaseModel } from '../data/base.model';
import type { LocalCondition } from '../data/condition';
import type { Writable } from '../data/local-model.service';
import type { ModelClass } from '../data/models';
import type { RemoteFindParams } from '../data/remote-params';
import type { RowStamps } from '../data/row-stamps';
import type { LocalRuleQuery } from '../data/sql/rule-query';
import type { RefusedRecords } from './refused-records';
import type { Row } from './remote-resource';
import type { StoreOptions } from './store-from-server';

/** What the engine needs of a table to send single records and to take over what the server has. */
export interface SyncedTable<T extends BaseModel> {
  readonly modelType: ModelClass<T>;
  /** Columns that only the server decides. */
  readonly neverUploaded: string[];
  /** These only say how far a record is: their changes alone do not bring back one that was deleted on the server. */
  readonly stepColumns: string[];
  /** Columns that hold copies of what another one names: whoever's choice of that one stays, so do his copies. */
  readonly filledWith: Record<string, string>;
  /** What the server adds to a row when it is asked to, where the device keeps it in columns. */
  readonly rowParams: RemoteFindParams;
  readonly refusedRecords: RefusedRecords;

  getEntityManager(): EntityManager;
  getTableName(): string;
  getTableColumns(): string[];
  readStored(records: object[]): Promise<Map<string, RowStamps>>;
  findOneLocalP(condition: LocalCondition): Promise<T | null>;
  findLocalWhereP(query: LocalRuleQuery): Promise<T[]>;
  upsertLocalP(record: NoInfer<Writable<T>>): Promise<unknown>;
  deleteLocalP(record: NoInfer<T>): Promise<unknown>;

  findRemoteP(params: RemoteFindParams): Promise<Row[]>;
  findOneRemoteP(query: { uuid: string; params?: RemoteFindParams }): Promise<Row>;
  updateRemoteP(uuid: string, record: object): Promise<Row>;
  deleteRemoteP(uuid: string): Promise<unknown>;
  adaptRemoteRows(rows: Row[]): Row[] | Promise<Row[]>;

  slog(level: 'error' | 'warn' | 'info' | 'debug', details: object, message: string, section?: string): void;
}

/** What it needs besides to bring a whole table up to date. */
export interface SyncedModel<T extends BaseModel> extends SyncedTable<T> {
  /** Seconds that must pass between two downloads. */
  readonly minTimeBetweenSync: number;

  getLatestSyncDateP(): Promise<string | null>;
  getLatestQuickSyncDate(): Promise<string>;
  storeSyncDate(name: 'date' | 'quick_sync_date', date: string): Promise<void>;
  getLocalDataP(since: string): Promise<T[]>;
  getRemoteDataP(since: string): Promise<Row[]>;
  getRemotePages(since: string): AsyncGenerator<Row[]>;
  storeFromServer(rows: Row[], options?: StoreOptions): Promise<T[]>;
  syncToRemoteP(uuid: string, record: NoInfer<T>): Promise<T>;
  publishProgress(step: string): Promise<void>;
  publishModelEnd(): Promise<void>;
}
