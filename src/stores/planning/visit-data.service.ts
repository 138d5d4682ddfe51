import { inject, Injectable } from '@angular/core';
import { KeyValueStorage } from '../../platform/key-value-storage';
import { JobQueueService } from '../../sync/job-queue/job-queue.service';

const TEXTS = 'visits.message.info.requestVisitSalesRepData';

/** What a representative has recorded in a store comes to his manager's device only when that asks for it. */
@Injectable({ providedIn: 'root' })
export class VisitDataService {
  private readonly jobQueue = inject(JobQueueService);
  private readonly storage = inject(KeyValueStorage);

  async findState(visitId: number): Promise<'here' | 'requested' | 'missing'> {
    if (await this.storage.get(`${visitId}.sales-rep-data`)) return 'here';
    return (await this.storage.get(`${visitId}.sales-rep-data.request`)) ? 'requested' : 'missing';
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
