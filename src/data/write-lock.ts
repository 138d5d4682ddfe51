import type { DataSource } from 'typeorm';
import { withCurrentUuids } from './replaced-uuids';

/** What TypeORM's runner for this driver offers; its own types do not tell. */
interface CapacitorRunner {
  transactionDepth: number;
  isTransactionActive: boolean;
  startTransaction(level?: string): Promise<void>;
  commitTransaction(): Promise<void>;
  rollbackTransaction(): Promise<void>;
  query(sql: string, parameters?: unknown[], structured?: boolean): Promise<unknown>;
  executeSet(set: unknown): Promise<unknown>;
}

type RunnerClass = new (driver: unknown) => CapacitorRunner;

const READS = /^\s*(select|pragma|with)/i;

export const isDamage = (error: unknown): boolean => /disk image is malformed|not a database/.test(String(error));

/**
 * All callers share one connection. Without a lock, a write made while another caller's transaction is open reports
 * success and vanishes with that one's rollback. So every caller gets a runner of its own, and a transaction, or a
 * single write, holds the connection until it ends. Reads never wait. Inside a transaction write only through its
 * own manager: any other write would wait for the transaction, which waits for the write.
 */
export function guardWrites(source: DataSource, onWritten: () => void, onDamage: (error: unknown) => void): void {
  const driver = source.driver as unknown as { createQueryRunner?(mode: string): CapacitorRunner };
  // A database that is opened again still has the lock of its last opening: with both, no write would ever end.
  delete driver.createQueryRunner;
  const Runner = driver.createQueryRunner!('master').constructor as RunnerClass;
  const waiting: (() => void)[] = [];
  let owner: CapacitorRunner | null = null;

  const acquire = (runner: CapacitorRunner) =>
    new Promise<void>(resolve => {
      const take = () => {
        owner = runner;
        resolve();
      };
      if (owner) waiting.push(take);
      else take();
    });

  // The next in line takes over at once; waking all of them would let several write.
  const release = () => {
    owner = null;
    waiting.shift()?.();
    onWritten();
  };

  class GuardedRunner extends Runner {
    override async startTransaction(level?: string): Promise<void> {
      if (owner !== this) await acquire(this);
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
        return await this.hold(() => super.query(sql, withCurrentUuids(parameters), structured), READS.test(sql));
      } catch (error) {
        if (isDamage(error)) onDamage(error);
        throw error;
      }
    }

    override executeSet(set: unknown): Promise<unknown> {
      return this.hold(() => super.executeSet(set), false);
    }

    private async hold<T>(work: () => Promise<T>, free: boolean): Promise<T> {
      if (free || owner === this) return work();
      await acquire(this);
      try {
        return await work();
      } finally {
        release();
      }
    }

    private releaseWhenDone(): void {
      if (!this.transactionDepth) release();
    }
  }

  driver.createQueryRunner = () => new GuardedRunner(driver);
}
