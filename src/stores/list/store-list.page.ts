import { Component, inject, signal } from '@angular/core';
import { Router } from '@angular/router';
import { IonButton, IonIcon } from '@ionic/angular';
import { TranslatePipe } from '@ngx-translate/core';
import { mapOutline } from 'ionicons/icons';
import { type Account, OcfAccountType3 } from '../../data/entities/accounts';
import type { LocalRuleQuery, RuleGroup } from '../../data/sql/rule-query';
import { allOf, among, is, live } from '../../data/sql/rules';
import { AccountService } from '../../services/accounts/account.service';
import { storeJoins } from '../../services/common/joins';
import { StoreVisitService } from '../../services/visits/store-visit.service';
import { SearchListBase } from '../../ui/base/search-list-base';
import { ListFilters } from '../../ui/list/list-filters';
import { ListPageComponent } from '../../ui/list/list-page.component';
import { openStoreMap } from '../map/open-store-map';
import { searchStores } from '../store-row/search-stores';
import { type StoreLine, StoreRowComponent } from '../store-row/store-row.component';
import { FilterStoreListComponent, type StoreFilters } from './filter-store-list.modal';

const SEARCHED = ['name', 'primary_address', 'address.city', 'address.district', 'contact.full_name'];

/** The stores that can be visited. */
@Component({
  selector: 'page-store-list',
  imports: [IonButton, IonIcon, ListPageComponent, StoreRowComponent, TranslatePipe],
  template: `
    <app-list-page
      [list]="this"
      title="storeList.label"
      emptyText="storeList.message.info.noStores"
      loadingText="accounts.message.info.loadingMore"
      [filters]="filters"
      (picked)="toDetailPage($event)"
    >
      <ion-button besideSearch fill="outline" (click)="openMap()">
        <ion-icon slot="start" [icon]="icons.map" aria-hidden="true" />
        {{ 'visitExecution.checkIn.mapView' | translate }}
      </ion-button>
      <p class="totals" [hidden]="!dataSet().length">
        {{ 'storeList.totalsInfo' | translate: { showing: dataSet().length, total: storeTotals() } }}
      </p>
      <ng-template let-store><app-store-row [store]="store" [lines]="lines" /></ng-template>
    </app-list-page>
  `,
  styles: `
    ion-button {
      margin: 0;
    }

    .totals {
      margin: 0;
      padding: var(--app-space-1) var(--app-space-4);
      color: var(--app-text-muted);
      font-size: var(--app-text-small);
      text-align: end;
    }
  `,
})
export class StoreListPage extends SearchListBase<Account> {
  /** Stores that match the filters, whatever is searched for. */
  readonly storeTotals = signal(0);
  readonly filters = new ListFilters<StoreFilters>({ storeTypes: [], storeStatus: [] }, values =>
    this.overlays.open(FilterStoreListComponent, values),
  );
  readonly lines: StoreLine[] = ['phone', 'status', 'lastVisit'];
  readonly icons = { map: mapOutline };

  protected readonly dataSetService = inject(AccountService);
  protected override readonly followsSyncs = true;
  private readonly router = inject(Router);
  private readonly visits = inject(StoreVisitService);
  override relations = storeJoins;

  override getWhereQuery(): LocalRuleQuery {
    const { storeTypes, storeStatus } = this.filters.values();
    return {
      ...allOf(
        live(),
        is('ocf_account_type_3_id', OcfAccountType3.SSO),
        ...(storeTypes.length ? [among('store_type_id', storeTypes)] : []),
        ...(storeStatus.length ? [among('status_id', storeStatus)] : []),
      ),
      orderBy: { sort: 'name', order: 'ASC' },
      limit: this.dataSetLimit,
      // Two main contacts would give their store twice.
      groupBy: 'uuid',
    };
  }

  override getSearchTermQueryRules(): RuleGroup {
    return searchStores(this.searchTerm, SEARCHED);
  }

  async toDetailPage({ uuid }: Account): Promise<void> {
    await this.router.navigate(['/sfa/store-list/store-detail', uuid]);
  }

  openMap(): Promise<void> {
    return openStoreMap(
      this.overlays,
      this.dataSet().map(({ id }) => id),
    );
  }

  protected override async prepareQuery(): Promise<void> {
    this.storeTotals.set(await this.dataSetService.countWhereP(this.getWhereQuery()));
  }

  protected override prepareRows(stores: Account[]): Promise<Account[]> {
    return this.visits.addLastVisits(stores);
  }
}
