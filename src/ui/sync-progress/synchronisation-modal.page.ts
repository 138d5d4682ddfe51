import { Component, inject, signal } from '@angular/core';
import { toSignal } from '@angular/core/rxjs-interop';
import { IonContent, IonModalToken } from '@ionic/angular';
import { TranslatePipe } from '@ngx-translate/core';
import { SharedDataService } from '../../background/shared-data.service';
import { SyncService } from '../../background/sync.service';
import { userKey } from '../../core/signed-in-user';
import { SubscriberBase } from '../../core/subscriber-base';
import type { User } from '../../data/entities/accounts';
import { KeyValueStorage } from '../../platform/key-value-storage';
import { AuthService } from '../../services/users/auth.service';
import { UtilityService } from '../feedback/utility.service';
import { PopupHeaderComponent } from '../header/popup-header.component';
import { parseErrorMessage } from './error-message';
import { SyncBarComponent } from './sync-bar.component';

/** Shows how far the running sync is; closing it lets the sync go on. */
@Component({
  selector: 'page-synchronisation-modal',
  imports: [IonContent, PopupHeaderComponent, SyncBarComponent, TranslatePipe],
  templateUrl: './synchronisation-modal.page.html',
  styleUrl: './synchronisation-modal.page.css',
})
export class SynchronisationModalPage extends SubscriberBase {
  readonly latestErrorMessage = signal<string | undefined>(undefined);
  readonly latestSyncDate = signal<string | undefined>(undefined);
  readonly state = toSignal(inject(SharedDataService).watchSyncState(), { requireSync: true });

  private readonly overlay = inject(IonModalToken);
  private readonly storage = inject(KeyValueStorage);
  private readonly authService = inject(AuthService);
  private readonly syncService = inject(SyncService);
  private readonly utility = inject(UtilityService);

  constructor() {
    super();
    this.subscribers = [this.events.subscribe('sync:finished', () => this.finish())];
    void this.loadHistory();
  }

  async dismiss(): Promise<void> {
    await this.overlay.dismiss();
  }

  private async loadHistory(): Promise<void> {
    const user: (User & { timezone?: string | null }) | null = await this.authService.getAuthenticatedUserP();
    if (!user) return;
    const failedJob = await this.storage.get<{ error?: object }>(this.failedJobKey(user));
    this.latestErrorMessage.set(failedJob ? parseErrorMessage(failedJob.error) : undefined);
    const utcDate = await this.syncService.getLatestSyncDateP(user);
    if (!utcDate) return;
    this.latestSyncDate.set(this.utility.convertFromUTCToTimezone({ utcDate, timeZone: user.timezone || 'UTC' }));
  }

  private async finish(): Promise<void> {
    const user = await this.authService.getAuthenticatedUserP();
    if (user) await this.storage.remove(this.failedJobKey(user));
    await this.dismiss();
  }

  private failedJobKey = ({ username }: User): string => userKey(username, 'latest.job.failed.tmp');
}
