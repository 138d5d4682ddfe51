import { inject, Injectable } from '@angular/core';
import type { Visit } from '../../data/entities/visits';
import { KeyValueStorage } from '../../platform/key-value-storage';
import { JobQueueService } from '../../sync/job-queue/job-queue.service';

const TEXTS = 'visits.message.info.requestVisitSalesRepData';

/** What a representative has recorded in a store comes to his manager's device only when that asks for it. */
@Injectable({ providedIn: 'root' })
export class VisitDataService {
  private readonly jobQueue = inject(JobQueueService);
  private readonly storage = inject(KeyValueStorage);

  async findState({ id, is_checkout_done }: Visit): Promise<'here' | 'requested' | 'missing'> {
    const isBehind = is_checkout_done && (await this.storage.get(`${id}.sales-rep-data.under-way`));
    if (!isBehind && (await this.storage.get(`${id}.sales-rep-data`))) return 'here';
    return (await this.storage.get(`${id}.sales-rep-data.request`)) ? 'requested' : 'missing';
  }

  async request(visitId: number): Promise<void> {
    await this.storage.set(`${visitId}.sales-rep-data.request`, new Date().toISOString());
    await this.jobQueue.dispatch({
      name: 'request_visit_sales_rep_data',
      event: 'requestVisitSalesRepData',
      eventParams: { visitId },
      maxRetries: 1,
      finishMessage: { success: `${TEXTS}.success`, error: `${TEXTS}.error` },
    });
  }
}
