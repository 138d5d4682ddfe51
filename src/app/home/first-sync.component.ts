import { Component, inject, signal } from '@angular/core';
import { toSignal } from '@angular/core/rxjs-interop';
import { IonButton, IonIcon } from '@ionic/angular';
import { TranslatePipe } from '@ngx-translate/core';
import { cloudDownloadOutline, cloudOfflineOutline } from 'ionicons/icons';
import { SubscriberBase } from '../../core/subscriber-base';
import { AppStateService } from '../../services/users/app-state.service';
import { JobQueueService } from '../../sync/job-queue/job-queue.service';
import { SyncBarComponent } from '../../ui/sync-progress/sync-bar.component';

/** Stands in for the day's content until the user's data has been loaded for the first time. */
@Component({
  selector: 'app-first-sync',
  imports: [IonButton, IonIcon, SyncBarComponent, TranslatePipe],
  templateUrl: './first-sync.component.html',
  styleUrl: './first-sync.component.css',
})
export class FirstSyncComponent extends SubscriberBase {
  private readonly jobQueueService = inject(JobQueueService);

  readonly icons = { loading: cloudDownloadOutline, offline: cloudOfflineOutline };
  readonly hasFailed = signal(false);
  readonly isOnline = toSignal(inject(AppStateService).hasInternetConnection$, { requireSync: true });

  constructor() {
    super();
    this.subscribers = [
      this.events.subscribe('sync:started', () => this.hasFailed.set(false)),
      this.events.subscribe('sync:finished', payload => this.hasFailed.set(!!payload?.failed)),
    ];
  }

  /** A failed sync waits in the queue for its next turn; one that was given up is queued anew. */
  async retry(): Promise<void> {
    this.hasFailed.set(false);
    await this.jobQueueService.restart();
    this.events.publish('sync:trigger');
  }
}
