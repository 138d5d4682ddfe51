import { Component, inject, signal } from '@angular/core';
import { IonButton, IonIcon, IonItem } from '@ionic/angular';
import { TranslatePipe } from '@ngx-translate/core';
import { mapOutline } from 'ionicons/icons';
import type { Account } from '../../data/entities/accounts';
import { AccountService } from '../../services/accounts/account.service';
import { StoreVisitService } from '../../services/visits/store-visit.service';
import { ShownRecordBase } from '../../ui/base/shown-record-base';
import { CardComponent } from '../../ui/card/card.component';
import { FieldCardComponent } from '../../ui/card/field-card.component';
import { RecordPageComponent } from '../../ui/card/record-page.component';
import { MoveStoreComponent } from '../location/move-store.component';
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
    MoveStoreComponent,
    RecordPageComponent,
    StoreLocationComponent,
    TranslatePipe,
  ],
  providers: [StoreLocation],
  templateUrl: './store-detail.page.html',
  styles: `
    ion-item span {
      padding-block: var(--app-space-2);
    }
  `,
})
export class StoreDetailPage extends ShownRecordBase<Account, StoreDetail> {
  protected readonly dataSetService = inject(AccountService);
  protected readonly source = { path: 'uuid', joins: detailJoins };

  readonly store = this.record;
  readonly recentVisits = signal(0);
  readonly fields = storeFields;
  readonly icons = { map: mapOutline };

  private readonly location = inject(StoreLocation);
  private readonly visits = inject(StoreVisitService);
  private isShown = false;

  override ionViewWillEnter(): void {
    this.isShown = true;
    void this.load();
  }

  ionViewWillLeave(): void {
    this.isShown = false;
    this.location.stop();
  }

  protected override async readRecord(): Promise<StoreDetail | null> {
    const store = await super.readRecord();
    if (store) this.recentVisits.set(await this.visits.countLatestByAccount(store.id!));
    this.location.store.set(store);
    return store;
  }

  override async load(): Promise<void> {
    await super.load();
    if (this.isShown && this.location.isKnown()) this.location.watch();
  }

  openMap(): Promise<void> {
    return openStoreMap(this.overlays, [this.store()!.id]);
  }

  async openRecentVisitsInfo(): Promise<void> {
    if (this.recentVisits()) await this.overlays.open(RecentVisitsPage, { accountId: this.store()!.id! });
  }
}
