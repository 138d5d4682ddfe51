import { computed, Injectable, inject, signal } from '@angular/core';
import { firstValueFrom } from 'rxjs';
import { LoggerService } from '../core/logger.service';
import { serializeError } from '../core/serialize-error';
import { SubscriberBase } from '../core/subscriber-base';
import type { BaseModel } from '../data/base.model';
import { DatabaseService } from '../data/database.service';
import { AppName, AppStateService } from '../services/users/app-state.service';
import { JobQueueService } from '../sync/job-queue/job-queue.service';
import { RefusedRecords, stateOf } from '../sync/refused-records';
import { DueRecords } from './due-records';
import { SyncService } from './sync.service';

/** Many writes in a row are counted once. */
const DELAY_MS = 300;

/** What is to be sent. Some of it waits for the next full sync; in the sales-force edition jobs send all changes. */
@Injectable({ providedIn: 'root' })
export class UnsentRecords extends SubscriberBase {
  /** Without those that a job sends. */
  readonly count = signal(0);
  private readonly queued = signal(0);
  readonly total = computed(() => this.count() + this.queued());

  private readonly appState = inject(AppStateService);
  private readonly databaseService = inject(DatabaseService);
  private readonly dueRecords = inject(DueRecords);
  private readonly refusedRecords = inject(RefusedRecords);
  private readonly jobQueue = inject(JobQueueService);
  private readonly logger = inject(LoggerService);
  private readonly syncService = inject(SyncService);
  private timer?: ReturnType<typeof setTimeout>;
  private counting = Promise.resolve();

  constructor() {
    super();
    this.countQueued();
    this.subscribers.push(this.events.subscribe('queue:changed', () => this.countQueued()));
    void firstValueFrom(this.appState.appInfo$).then(({ name }) => name === AppName.BRC && this.follow());
  }

  private follow(): void {
    this.subscribers.push(
      this.events.subscribe('database:opened', () => this.countSoon()),
      this.events.subscribe('database:written', () => {
        if (!this.timer && !this.syncService.isSynchronising()) this.countSoon();
      }),
      this.events.subscribe('sync:finished', () => this.enqueue(() => this.update())),
    );
    this.countSoon();
  }

  private countQueued(): void {
    if (this.jobQueue.hasStarted) this.queued.set(this.jobQueue.pendingUploads);
  }

  private countSoon(): void {
    this.timer ??= setTimeout(() => {
      this.timer = undefined;
      this.enqueue(() => this.update());
    }, DELAY_MS);
  }

  private enqueue(work: () => Promise<void>): void {
    this.counting = this.counting
      .then(() => (this.databaseService.isConnected() ? work() : undefined))
      .catch((error: unknown) => {
        void this.logger.error({ error: serializeError(error) }, 'The records to be sent were not counted.');
      });
  }

  private async update(): Promise<void> {
    const due = await this.findDue();
    const lost = due.length ? await this.refusedRecords.readLost() : [];
    const waiting = due.filter(row => !lost.includes(stateOf(row)) && !this.jobQueue.isUploadQueued(row.uuid));
    this.count.set(waiting.length);
  }

  /** What the full sync has to send. */
  async findDue(): Promise<BaseModel[]> {
    const rows = [...(await this.dueRecords.find()).values()].flat();
    return [...new Map(rows.map(row => [row.uuid, row])).values()];
  }
}
