import { Component, computed, inject, signal } from '@angular/core';
import { ActivatedRoute } from '@angular/router';
import { IonButton, IonIcon, IonItem } from '@ionic/angular';
import { TranslatePipe } from '@ngx-translate/core';
import { mapOutline } from 'ionicons/icons';
import { AccountService } from '../../services/accounts/account.service';
import { StoreVisitService } from '../../services/visits/store-visit.service';
import { BasePage } from '../../ui/base/base-page';
import { CardComponent } from '../../ui/card/card.component';
import { FieldCardComponent } from '../../ui/card/field-card.component';
import { RecordPageComponent } from '../../ui/card/record-page.component';
import { StoreLocation } from '../location/store-location';
import { StoreLocationComponent } from '../location/store-location.component';
import { openStoreMap } from '../map/open-store-map';
import { RecentVisitsPage } from './recent-visits.modal';
import { detailJoins, type StoreDetail, storeFields } from './store-fields';

/** One store: what is known of it, how far it is, and when it was visited. */
@Component({
  selector: 'store-detail',
  imports: [
    CardComponent,
    FieldCardComponent,
    IonButton,
    IonIcon,
    IonItem,
    RecordPageComponent,
    StoreLocationComponent,
    TranslatePipe,
  ],
  providers: [StoreLocation],
  templateUrl: './store-detail.page.html',
})
export class StoreDetailPage extends BasePage {
  /** Null when the device does not have it. */
  readonly store = signal<StoreDetail | null | undefined>(undefined);
  readonly recentVisits = signal(0);
  readonly isMissing = computed(() => this.store() === null);
  readonly fields = storeFields;
  readonly icons = { map: mapOutline };

  private readonly accounts = inject(AccountService);
  private readonly location = inject(StoreLocation);
  private readonly uuid = inject(ActivatedRoute).snapshot.paramMap.get('uuid')!;
  private readonly visits = inject(StoreVisitService);
  private isShown = false;

  override ionViewWillEnter(): void {
    this.isShown = true;
    void this.loadData();
  }

  ionViewWillLeave(): void {
    this.isShown = false;
    this.location.stop();
  }

  async loadData(): Promise<void> {
    const store = (await this.accounts.findOneLocalP({ uuid: this.uuid }, detailJoins)) as StoreDetail | null;
    if (store) this.recentVisits.set(await this.visits.countLatestByAccount(store.id!));
    this.location.store.set(store);
    this.store.set(store);
    if (this.isShown && this.location.isKnown()) this.location.watch();
  }

  openMap(): Promise<void> {
    return openStoreMap(this.overlays, [this.store()!.id]);
  }

  async openRecentVisitsInfo(): Promise<void> {
    if (this.recentVisits()) await this.overlays.open(RecentVisitsPage, { accountId: this.store()!.id! });
  }
}
