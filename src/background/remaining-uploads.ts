import { Injectable, Injector, inject } from '@angular/core';
import { isRefusal } from '../core/failure';
import type { BaseModel } from '../data/base.model';
import { KeyValueStorage } from '../platform/key-value-storage';
import { DirectOrderService } from '../services/orders/direct-order.service';
import { readStoredUser } from '../services/users/stored-user';
import { JobQueueService } from '../sync/job-queue/job-queue.service';
import { findParents } from '../sync/own-uploads';
import { RefusedRecords, stateOf } from '../sync/refused-records';
import { crmGroups } from './crm-sync-steps';
import { DueRecords, type UploadingService } from './due-records';
import { stepsFor } from './sync-step';

/** Over these the server has only stumbled. */
const isTemporary = (error: unknown): boolean =>
  typeof (error as { status?: unknown } | null)?.status === 'number' && !isRefusal(error);

/**
 * The last step of a full sync: users may enter more than their other steps send, since permissions for screens and for
 * downloads differ. Whatever is still due goes up.
 */
@Injectable({ providedIn: 'root' })
export class RemainingUploads {
  private readonly injector = inject(Injector);
  private readonly storage = inject(KeyValueStorage);
  private readonly dueRecords = inject(DueRecords);
  private readonly jobQueue = inject(JobQueueService);
  private readonly refusedRecords = inject(RefusedRecords);

  async send(): Promise<void> {
    const own = await this.servicesOfUser();
    const refused = new Set(await this.refusedRecords.readStates());
    const failures = new Set<string>();
    // What had to wait for its parent follows in the second round.
    for (let round = 0; round < 2; round++) {
      for (const [service, due] of await this.dueRecords.find()) {
        const open = due.filter(record => !refused.has(stateOf(record)) && !failures.has(record.uuid));
        const records = own.has(service) ? [] : await this.findReady(service, open);
        if (!records.length) continue;
        const byUuid = new Map(records.map(record => [record.uuid, record]));
        for (const { uuid, error } of await service.uploadDueP(records)) {
          failures.add(uuid);
          if (!isTemporary(error)) await this.refusedRecords.note(byUuid.get(uuid)!, error);
        }
      }
    }
    const orders = this.injector.get(DirectOrderService);
    if (!own.has(orders)) await this.handOver(orders);
  }

  private async servicesOfUser(): Promise<Set<unknown>> {
    const user = await readStoredUser(this.storage);
    const steps = user?.roles?.data ? stepsFor(crmGroups, user).filter(step => step.uploads) : [];
    return new Set(steps.map(({ service }) => this.injector.get(service)));
  }

  /** Without those that a job sends, and those whose parent the server does not have. */
  private async findReady(service: UploadingService, due: BaseModel[]): Promise<BaseModel[]> {
    const ready = due.filter(({ uuid }) => !this.jobQueue.isUploadQueued(uuid));
    const uuids = ready.map(({ uuid }) => uuid);
    const parents = await findParents(service, uuids);
    const waiting = parents.filter(({ uuid, id }) => !id || this.jobQueue.isUploadQueued(uuid));
    return ready.filter(({ uuid }) => !waiting.some(({ child }) => child === uuid));
  }

  private async handOver(orders: DirectOrderService): Promise<void> {
    await orders.sendOrdersToHandlingP().catch((error: unknown) => {
      // An order that the server did not take can't be handled either.
      if (!isRefusal(error)) throw error;
    });
  }
}
