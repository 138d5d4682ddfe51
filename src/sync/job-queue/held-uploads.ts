import type { QueueJob } from '../../data/entities/system';
import type { SingleSyncOverrides } from './job-request';
import type { JobQueueService } from './job-queue.service';
import type { UploadStep } from './upload-step';

/**
 * Uploads of records that the user is still working on. They are stored with his changes and sent when the work ends;
 * should the app end before, the next start sends them.
 */
export class HeldUploads {
  private readonly jobs = new Map<string, QueueJob>();

  constructor(private readonly jobQueue: JobQueueService) {}

  get isEmpty(): boolean {
    return !this.jobs.size;
  }

  /** As in the queue itself, but the uploads wait. */
  together<R>(work: (step: UploadStep) => Promise<R>): Promise<R> {
    return this.jobQueue.together(work, this.jobs);
  }

  /** Sends all, or the named records, as they are by now. */
  async send(overrides?: SingleSyncOverrides, uuids = [...this.jobs.keys()]): Promise<void> {
    for (const uuid of uuids) {
      const table = this.jobs.get(uuid)?.payload_value.eventParams?.['table'] as string | undefined;
      if (!table) continue;
      await this.jobQueue.dispatchSingleEntitySync({ table, uuid }, overrides);
      await this.drop([uuid]);
    }
  }

  /** Sends a record before those that were held after it. */
  release(uuid: string): void {
    const job = this.jobs.get(uuid);
    this.jobs.delete(uuid);
    if (job) this.jobQueue.release(job);
  }

  /** For records that need no upload any more. */
  async drop(uuids = [...this.jobs.keys()]): Promise<void> {
    for (const uuid of uuids) {
      const job = this.jobs.get(uuid);
      this.jobs.delete(uuid);
      if (job) await this.jobQueue.cancel(job);
    }
  }
}
