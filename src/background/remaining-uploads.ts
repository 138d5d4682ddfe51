import { Injectable, Injector, inject } from '@angular/core';
import { Feedback } from '../core/feedback';
import { LoggerService } from '../core/logger.service';
import { serializeError } from '../core/serialize-error';
import { readUserName, userKey } from '../core/signed-in-user';
import type { BaseModel } from '../data/base.model';
import { DatabaseService } from '../data/database.service';
import { RECORD_LINKS } from '../data/record-links';
import { quote } from '../data/sql/identifiers';
import { KeyValueStorage } from '../platform/key-value-storage';
import { DirectOrderService } from '../services/orders/direct-order.service';
import { readStoredUser } from '../services/users/stored-user';
import { isRefusal } from '../sync/job-queue/job-failure';
import { JobQueueService } from '../sync/job-queue/job-queue.service';
import { describeRefusal } from '../sync/refusal';
import { crmGroups } from './crm-sync-steps';
import { DueRecords, stateOf, type UploadingService } from './due-records';
import { stepsFor } from './sync-step';

const REFUSED = 'synchronisation.refused';
/** Over these the server has only stumbled. */
const isTemporary = (error: unknown): boolean =>
  typeof (error as { status?: unknown } | null)?.status === 'number' && !isRefusal(error);

interface Failure {
  service: UploadingService;
  record: BaseModel;
  error: unknown;
}

/**
 * The last step of a full sync: users may enter more than their other steps send, since permissions for screens and for
 * downloads differ. Whatever is still due goes up.
 */
@Injectable({ providedIn: 'root' })
export class RemainingUploads {
  private readonly injector = inject(Injector);
  private readonly storage = inject(KeyValueStorage);
  private readonly feedback = inject(Feedback);
  private readonly logger = inject(LoggerService);
  private readonly databaseService = inject(DatabaseService);
  private readonly dueRecords = inject(DueRecords);
  private readonly jobQueue = inject(JobQueueService);

  async send(): Promise<void> {
    const own = await this.servicesOfUser();
    const refused = new Set(await this.readRefused());
    const failures = new Map<string, Failure>();
    // What had to wait for its parent follows in the second round.
    for (let round = 0; round < 2; round++) {
      for (const [service, due] of await this.dueRecords.find()) {
        const open = due.filter(record => !refused.has(stateOf(record)) && !failures.has(record.uuid));
        const records = own.has(service) ? [] : await this.findReady(service, open);
        if (!records.length) continue;
        const byUuid = new Map(records.map(record => [record.uuid, record]));
        for (const { uuid, error } of await service.uploadDueP(records)) {
          failures.set(uuid, { service, record: byUuid.get(uuid)!, error });
        }
      }
    }
    const orders = this.injector.get(DirectOrderService);
    if (!own.has(orders)) await this.handOver(orders);
    if (failures.size) await this.settle([...failures.values()]);
  }

  /** The states of records that the server does not want: they are not sent again until they are edited. */
  async readRefused(): Promise<string[]> {
    return (await this.storage.get<string[]>(await this.refusedKey())) ?? [];
  }

  private async servicesOfUser(): Promise<Set<unknown>> {
    const user = await readStoredUser(this.storage);
    const steps = user?.roles?.data ? stepsFor(crmGroups, user).filter(step => step.uploads) : [];
    return new Set(steps.map(({ service }) => this.injector.get(service)));
  }

  /** Without those that a job sends, and those whose parent the server does not have. */
  private async findReady(service: UploadingService, due: BaseModel[]): Promise<BaseModel[]> {
    let ready = due.filter(({ uuid }) => !this.jobQueue.isUploadQueued(uuid));
    for (const link of RECORD_LINKS.filter(({ table }) => table === service.getTableName())) {
      const parentOf = (record: BaseModel) => (record as unknown as Record<string, string>)[link.uuid];
      const unknown: { uuid: string }[] = await this.databaseService
        .getConnection()
        .query(`SELECT uuid FROM ${quote(link.parent)} WHERE id IS NULL AND uuid IN (SELECT value FROM json_each(?))`, [
          JSON.stringify(ready.map(parentOf)),
        ]);
      const missing = new Set(unknown.map(({ uuid }) => uuid));
      ready = ready.filter(record => {
        const parent = parentOf(record);
        return !parent || !(missing.has(parent) || this.jobQueue.isUploadQueued(parent));
      });
    }
    return ready;
  }

  private async handOver(orders: DirectOrderService): Promise<void> {
    await orders.sendOrdersToHandlingP().catch((error: unknown) => {
      // An order that the server did not take can't be handled either.
      if (!isRefusal(error)) throw error;
    });
  }

  private async settle(failures: Failure[]): Promise<void> {
    for (const { record, error } of failures) {
      const details = { uuid: record.uuid, error: serializeError(error), section: 'full-sync' };
      void this.logger.warn(details, 'The server did not take the record.');
    }
    const refused = failures.filter(({ error }) => !isTemporary(error));
    if (!refused.length) return;
    const due = [...(await this.dueRecords.find()).values()].flat().map(stateOf);
    const known = (await this.readRefused()).filter(state => due.includes(state));
    await this.storage.set(await this.refusedKey(), [...known, ...refused.map(({ record }) => stateOf(record))]);
    const records = (
      await Promise.all(refused.map(({ record, error }) => describeRefusal(this.databaseService, record, error)))
    ).join(', ');
    this.feedback.presentI18nToast('synchronisation.message.error.notTaken', 'warning', true, 'OK', { records });
  }

  private async refusedKey(): Promise<string> {
    return userKey(await readUserName(this.storage), REFUSED);
  }
}
