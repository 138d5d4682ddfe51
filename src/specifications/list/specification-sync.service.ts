import { Injectable, inject } from '@angular/core';
import { SyncType } from '../../background/sync-info';
import { SyncService } from '../../background/sync.service';
import { JobQueueService } from '../../sync/job-queue/job-queue.service';
import { UtilityService } from '../../ui/feedback/utility.service';

const JOB = 'specifications_sync';
const INFO = 'specifications.message.info';

/** Brings the specifications up to date in the background, without all the rest of a full sync. */
@Injectable({ providedIn: 'root' })
export class SpecificationSync {
  private readonly syncService = inject(SyncService);
  private readonly jobQueue = inject(JobQueueService);
  private readonly utility = inject(UtilityService);

  async request(): Promise<void> {
    const { is_syncing, type } = this.syncService.getSyncInfo();
    if (is_syncing) {
      const isRequested = type === SyncType.SPECIFICATIONS || (await this.jobQueue.isOnQueue(JOB));
      if (isRequested) this.utility.presentI18nToast(`${INFO}.alreadyRequestedSync`);
      else if (type === SyncType.FULL) this.utility.presentI18nToast(`${INFO}.alreadyRequestedFullSync`);
      return;
    }
    await this.jobQueue.push({
      name: JOB,
      event: 'triggerSync',
      eventParams: { syncType: SyncType.SPECIFICATIONS },
      finishMessage: { success: `${INFO}.syncFinished` },
    });
    this.utility.presentI18nToast(`${INFO}.requestSync`, 'success');
  }
}
