import type { DataSource } from 'typeorm';
import type { SqlStatement } from '../platform/sqlite/sql-store';
import { withCurrentUuids } from './replaced-uuids';

/** What TypeORM's runner for this driver offers; its own types do not tell. */
interface CapacitorRunner {
  transactionDepth: number;
  isTransactionActive: boolean;
  startTransaction(level?: string): Promise<void>;
  commitTransaction(): Promise<void>;
  rollbackTransaction(): Promise<void>;
  query(sql: string, parameters?: unknown[], structured?: boolean): Promise<unknown>;
  executeSet(set: SqlStatement[]): Promise<unknown>;
}

type RunnerClass = new (driver: unknown) => CapacitorRunner;

/** Statements without their values. */
export interface LongWait {
  waiting: string[];
  /** The last one of the transaction that holds the connection. */
  holding: string;
}

interface Listeners {
  onWritten(): void;
  onDamage(error: unknown): void;
  onLongWait(wait: LongWait): void;
}

const PATIENCE_MS = 10_000;
const READS = /^\s*(select|pragma|with)/i;

export const isDamage = (error: unknown): boolean => /disk image is malformed|not a database/.test(String(error));

/**
 * All callers share one connection. Without a lock, a write made while another caller's transaction is open reports
 * success and vanishes with that one's rollback. So every caller gets a runner of its own, and a transaction, or a
 * single write, holds the connection until it ends. Reads never wait. Inside a transaction write only through its
 * own manager: any other write would wait for the transaction, which waits for the write.
 */
export function guardWrites(source: DataSource, { onWritten, onDamage, onLongWait }: Listeners): void {
  const driver = source.driver as unknown as { createQueryRunner?(mode: string): CapacitorRunner };
  // A database that is opened again still has the lock of its last opening: with both, no write would ever end.
  delete driver.createQueryRunner;
  const Runner = driver.createQueryRunner!('master').constructor as RunnerClass;
  const waiting: { statement: string; patience: ReturnType<typeof setTimeout>; take: () => void }[] = [];
  let owner: CapacitorRunner | null = null;
  let holding = '';

  // Told for all in line at once: fifty writes behind one are one entry of the log.
  const tellWait = () => {
    for (const { patience } of waiting) clearTimeout(patience);
    onLongWait({ waiting: [...new Set(waiting.map(({ statement }) => statement))], holding });
  };

  const acquire = (runner: CapacitorRunner, statement: string) =>
    new Promise<void>(resolve => {
      const take = () => {
        owner = runner;
        holding = statement;
        resolve();
      };
      if (owner) waiting.push({ statement, patience: setTimeout(tellWait, PATIENCE_MS), take });
      else take();
    });

  // The next in line takes over at once; waking all of them would let several write.
  const release = () => {
    owner = null;
    const next = waiting.shift();
    clearTimeout(next?.patience);
    next?.take();
    onWritten();
  };

  class GuardedRunner extends Runner {
    override async startTransaction(level?: string): Promise<void> {
      if (owner !== this) await acquire(this, 'BEGIN TRANSACTION');
      try {
        await super.startTransaction(level);
      } catch (error) {
        this.releaseWhenDone();
        throw error;
      }
    }

    override async commitTransaction(): Promise<void> {
      await super.commitTransaction();
      this.releaseWhenDone();
    }

    override async rollbackTransaction(): Promise<void> {
      try {
        await super.rollbackTransaction();
      } catch (error) {
        // On a full disk the database has ended the transaction by itself: there is nothing left to take back.
        this.transactionDepth = Math.max(0, this.transactionDepth - 1);
        this.isTransactionActive = this.transactionDepth > 0;
        throw error;
      } finally {
        this.releaseWhenDone();
      }
    }

    override async query(sql: string, parameters?: unknown[], structured?: boolean): Promise<unknown> {
      try {
        return await this.hold(sql, () => super.query(sql, withCurrentUuids(parameters), structured), READS.test(sql));
      } catch (error) {
        if (isDamage(error)) onDamage(error);
        throw error;
      }
    }

    override executeSet(set: SqlStatement[]): Promise<unknown> {
      return this.hold(set.map(({ statement }) => statement).join('; '), () => super.executeSet(set), false);
    }

    private async hold<T>(statement: string, work: () => Promise<T>, free: boolean): Promise<T> {
      if (owner === this) holding = statement;
      if (free || owner === this) return work();
      await acquire(this, statement);
      try {
        return await work();
      } finally {
        release();
      }
    }

    private releaseWhenDone(): void {
      if (!this.transactionDepth && owner === this) release();
    }
  }

  driver.createQueryRunner = () => new GuardedRunner(driver);
}
