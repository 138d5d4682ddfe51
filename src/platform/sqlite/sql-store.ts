import { type Signal, signal } from '@angular/core';

export type SqlValue = string | number | boolean | null | Uint8Array;
export type SqlRow = Record<string, SqlValue>;

export interface SqlStatement {
  statement: string;
  values: SqlValue[];
}

export interface SqlChanges {
  changes: { changes: number; lastId?: number };
}

/** The form that TypeORM's driver expects; the device's plugin offers it as it stands. */
export interface SqlConnection {
  open(): Promise<void>;
  close(): Promise<void>;
  execute(sql: string): Promise<SqlChanges>;
  run(sql: string, values?: SqlValue[]): Promise<SqlChanges>;
  query(sql: string, values?: SqlValue[]): Promise<{ values: SqlRow[] }>;
  executeSet(set: SqlStatement[]): Promise<SqlChanges>;
}

export type TransferProgress = (received: number, total: number | null) => void;

/** The database files of the device. */
export abstract class SqlStore {
  /** True once another window has taken the files: requests of this one wait until its page starts anew. */
  readonly heldElsewhere: Signal<boolean> = signal(false);

  abstract createConnection(file: string): Promise<SqlConnection>;
  abstract exists(file: string): Promise<boolean>;
  /** With what was set aside of it. */
  abstract remove(file: string): Promise<boolean>;
  /** Keeps a file that can't be read out of the way, in place of what was set aside before. */
  abstract setAside(file: string): Promise<void>;
  /** The file appears under its name only when it is complete. */
  abstract download(url: string, file: string, onProgress: TransferProgress): Promise<void>;

  /** Completes when no other window works on the files any more. */
  async takeOver(): Promise<void> {}
}
