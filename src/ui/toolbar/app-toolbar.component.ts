import { Component, computed, inject, input, signal } from '@angular/core';
import { IonButton, IonButtons, IonIcon, IonMenuButton, IonToolbar } from '@ionic/angular';
import { TranslatePipe } from '@ngx-translate/core';
import { alertCircle, cloudDone, cloudOffline, cloudUpload, refresh, timeOutline } from 'ionicons/icons';
import { SyncType } from '../../background/sync-info';
import { SyncService } from '../../background/sync.service';
import { UnsentRecords } from '../../background/unsent-records';
import { LoggerService } from '../../core/logger.service';
import { SubscriberBase } from '../../core/subscriber-base';
import { Network } from '../../platform/network';
import { JobQueueService } from '../../sync/job-queue/job-queue.service';
import type { JobFinishedPayload } from '../../sync/job-queue/job-request';
import { UtilityService } from '../feedback/utility.service';
import { PageSubject } from './page-subject';

type Status = 'syncing' | 'synced' | 'failed' | 'retry' | 'offline';

/** The header bar of a page, and the user's view of the work in the background. */
@Component({
  selector: 'app-toolbar',
  imports: [IonButton, IonButtons, IonIcon, IonMenuButton, IonToolbar, TranslatePipe],
  templateUrl: './app-toolbar.component.html',
  styleUrl: './app-toolbar.component.css',
})
export class AppToolbarComponent extends SubscriberBase {
  readonly title = input('');
  readonly showVarnholdTextLogo = input(false);

  protected readonly unsent = inject(UnsentRecords);
  protected readonly subject = inject(PageSubject, { optional: true });
  readonly isSyncing = signal(false);
  readonly numberOfPendingProcesses = signal(0);
  readonly mostRecentJobResult = signal<JobFinishedPayload['result']>('completed');
  /** Before the queue has started nobody knows what waits. */
  readonly isQueueKnown = signal(false);
  readonly hasFailedUploads = signal(false);
  readonly hasSynced = signal(false);
  readonly isOnline = signal(true);

  readonly icons = {
    pending: cloudUpload,
    syncing: refresh,
    synced: cloudDone,
    failed: alertCircle,
    retry: timeOutline,
    offline: cloudOffline,
  };
  readonly status = computed<Status | null>(() => {
    if (this.isSyncing()) return 'syncing';
    if (this.hasFailedUploads() || this.mostRecentJobResult() === 'fatal-error') return 'failed';
    if (this.mostRecentJobResult() === 'retryable-error') return 'retry';
    if (!this.isOnline()) return 'offline';
    const isWaiting = this.numberOfPendingProcesses() > 0 || this.unsent.total() > 0;
    return this.hasSynced() && this.isQueueKnown() && !isWaiting ? 'synced' : null;
  });

  private readonly syncService = inject(SyncService);
  private readonly jobQueueService = inject(JobQueueService);
  private readonly network = inject(Network);
  private readonly logger = inject(LoggerService);
  private readonly utility = inject(UtilityService);

  constructor() {
    super();
    this.init();
    this.subscribers = [
      this.network.changes.subscribe(online => this.onConnectionChange(online)),
      this.events.subscribe('sync:started', () => this.isSyncing.set(true)),
      this.events.subscribe('sync:finished', () => {
        this.isSyncing.set(false);
        void this.readLatestSync();
      }),
      this.events.subscribe('job:started', () => this.isSyncing.set(true)),
      this.events.subscribe('job:finished', ({ result }) => {
        this.isSyncing.set(false);
        this.mostRecentJobResult.set(result);
      }),
      this.events.subscribe('queue:changed', () => this.countPending()),
    ];
  }

  ionViewWillEnter(): void {
    this.init();
  }

  init(): void {
    this.isSyncing.set(this.syncService.isSynchronising());
    if (this.jobQueueService.hasStarted) this.countPending();
    this.isOnline.set(this.network.online);
    void this.readLatestSync();
  }

  /** Shows how far the running sync is; the short ones have nothing to show. */
  openSyncModal(): void {
    const { type: syncType } = this.syncService.getSyncInfo();
    if (syncType !== SyncType.FULL && syncType !== SyncType.SPECIFICATIONS) return;
    void this.syncService.openSyncModal({ syncType, uiFeedback: true, isResume: true });
  }

  private countPending(): void {
    this.isQueueKnown.set(this.jobQueueService.hasStarted);
    this.numberOfPendingProcesses.set(this.jobQueueService.pendingJobs);
    this.hasFailedUploads.set(this.jobQueueService.failedUploads > 0);
  }

  private async readLatestSync(): Promise<void> {
    this.hasSynced.set(!!(await this.syncService.getLatestSyncDateP()));
  }

  private onConnectionChange(online: boolean): void {
    if (online && this.isOnline()) return;
    this.isOnline.set(online);
    const text = online ? 'Internet connection reestablished.' : 'No internet connection. You were disconnected.';
    void this.logger.info(text);
    this.utility.presentI18nToast(
      `message.info.internet.${online ? 'hasConnection' : 'noConnection'}`,
      undefined,
      false,
    );
  }
}
