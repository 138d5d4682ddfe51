import { Injectable, inject } from '@angular/core';
import { Feedback } from '../core/feedback';
import { LoggerService } from '../core/logger.service';
import { serializeError } from '../core/serialize-error';
import { readUserName, userKey } from '../core/signed-in-user';
import type { BaseModel } from '../data/base.model';
import { DatabaseService } from '../data/database.service';
import { DUE, type RowStamps } from '../data/row-stamps';
import { quote } from '../data/sql/identifiers';
import { KeyValueStorage } from '../platform/key-value-storage';
import { describeRefusal } from './refusal';

const REFUSED = 'synchronisation.refused';
const LOST = 'synchronisation.notTaken';

type State = Pick<RowStamps, 'updated_at' | 'deleted_at'> & { uuid: string };

/** One state of a record: the next edit makes another. */
export const stateOf = ({ uuid, updated_at, deleted_at }: State): string => [uuid, updated_at, deleted_at].join();

/** What the server does not want as it is: it stays on the device and is not sent again until it is edited. */
@Injectable({ providedIn: 'root' })
export class RefusedRecords {
  private readonly storage = inject(KeyValueStorage);
  private readonly feedback = inject(Feedback);
  private readonly logger = inject(LoggerService);
  private readonly databaseService = inject(DatabaseService);
  /** By what the user is told of them. */
  private readonly untold = { notTaken: [] as string[], deletedMeanwhile: [] as string[] };

  readStates(): Promise<string[]> {
    return this.read(REFUSED);
  }

  /** Nothing that the user could do would bring these to the server: he would be reminded of them for ever. */
  readLost(): Promise<string[]> {
    return this.read(LOST);
  }

  /** All that the server has not taken and that nobody has edited since. */
  async findRecords(): Promise<string[]> {
    await this.forgetSettled();
    const states = await Promise.all([this.readStates(), this.readLost()]);
    return states.flat().map(state => state.split(',')[0]);
  }

  /** `record` is what was sent: an edit made meanwhile was not refused. */
  async note(record: BaseModel, error: unknown): Promise<void> {
    const details = { uuid: record.uuid, error: serializeError(error), section: 'full-sync' };
    void this.logger.warn(details, 'The server did not take the record.');
    await this.add(REFUSED, record);
    this.untold.notTaken.push(await describeRefusal(this.databaseService, record, error));
  }

  noteLost(record: BaseModel): Promise<void> {
    return this.add(LOST, record);
  }

  /** The user has led on a record that was deleted on the server, and it stays deleted. */
  async noteDeleted(record: BaseModel): Promise<void> {
    void this.logger.info({ uuid: record.uuid, section: 'full-sync' }, 'The record was deleted on the server.');
    this.untold.deletedMeanwhile.push(await describeRefusal(this.databaseService, record, null));
  }

  /** Names what was refused since the last time, all at once. One message would replace the other, which waits. */
  tell(): void {
    const key = this.untold.notTaken.length ? 'notTaken' : 'deletedMeanwhile';
    const records = this.untold[key].splice(0).join(', ');
    if (records) {
      this.feedback.presentI18nToast(`synchronisation.message.error.${key}`, 'warning', true, 'OK', { records });
    }
  }

  /** Drops what was deleted, taken or edited since it was refused. */
  async forgetSettled(): Promise<void> {
    for (const list of [REFUSED, LOST]) {
      const states = await this.read(list);
      if (!states.length) continue;
      const due = await this.findDue(states.map(state => state.split(',')[0]));
      await this.storage.set(
        await this.key(list),
        states.filter(state => due.has(state)),
      );
    }
  }

  private async findDue(uuids: string[]): Promise<Set<string>> {
    const connection = this.databaseService.getConnection();
    const parts = connection.entityMetadatas
      .filter(table => table.findColumnWithPropertyName('synced_at'))
      .map(
        ({ tableName }) =>
          `SELECT uuid, updated_at, deleted_at FROM ${quote(tableName)} WHERE ${DUE} AND uuid IN (SELECT value FROM json_each(?))`,
      );
    const wanted = parts.map(() => JSON.stringify(uuids));
    const rows: State[] = await connection.query(parts.join(' UNION ALL '), wanted);
    return new Set(rows.map(stateOf));
  }

  private async read(list: string): Promise<string[]> {
    return (await this.storage.get<string[]>(await this.key(list))) ?? [];
  }

  private async add(list: string, record: BaseModel): Promise<void> {
    const others = (await this.read(list)).filter(state => !state.startsWith(`${record.uuid},`));
    await this.storage.set(await this.key(list), [...others, stateOf(record)]);
  }

  private async key(list: string): Promise<string> {
    return userKey(await readUserName(this.storage), list);
  }
}
