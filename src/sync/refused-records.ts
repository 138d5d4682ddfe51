import { Injectable, inject } from '@angular/core';
import { Feedback } from '../core/feedback';
import { LoggerService } from '../core/logger.service';
import { serializeError } from '../core/serialize-error';
import { readUserName, userKey } from '../core/signed-in-user';
import type { BaseModel } from '../data/base.model';
import { DatabaseService } from '../data/database.service';
import type { RowStamps } from '../data/row-stamps';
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
  private untold: string[] = [];

  readStates(): Promise<string[]> {
    return this.read(REFUSED);
  }

  /** Nothing that the user could do would bring these to the server: he would be reminded of them for ever. */
  readLost(): Promise<string[]> {
    return this.read(LOST);
  }

  /** `record` is what was sent: an edit made meanwhile was not refused. */
  async note(record: BaseModel, error: unknown): Promise<void> {
    const details = { uuid: record.uuid, error: serializeError(error), section: 'full-sync' };
    void this.logger.warn(details, 'The server did not take the record.');
    await this.add(REFUSED, record);
    this.untold.push(await describeRefusal(this.databaseService, record, error));
  }

  noteLost(record: BaseModel): Promise<void> {
    return this.add(LOST, record);
  }

  /** Names what was refused since the last time, all at once. */
  tell(): void {
    const records = this.untold.join(', ');
    this.untold = [];
    if (records) {
      this.feedback.presentI18nToast('synchronisation.message.error.notTaken', 'warning', true, 'OK', { records });
    }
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
