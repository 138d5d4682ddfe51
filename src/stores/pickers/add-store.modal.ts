import { Component, inject, input } from '@angular/core';
import { environment } from '../../core/environment';
import { type Account, AccountStatus, OcfAccountType3 } from '../../data/entities/accounts';
import type { LocalRuleQuery } from '../../data/sql/rule-query';
import { is, where } from '../../data/sql/rules';
import { AccountService } from '../../services/accounts/account.service';
import { storeJoins } from '../../services/common/joins';
import { StoreVisitService } from '../../services/visits/store-visit.service';
import { SearchListModalBase } from '../../ui/base/search-list-modal-base';
import { reply } from '../../ui/overlay/reply';
import { MultiPickerComponent } from '../../ui/pickers/multi-picker.component';
import { type ShownStore, storeAddress, StoreRowComponent } from '../store-row/store-row.component';

export type PickedStore = Account & ShownStore;

/** Picks the stores to plan, in the order of the visits. */
@Component({
  selector: 'add-store',
  imports: [MultiPickerComponent, StoreRowComponent],
  template: `
    <app-multi-picker
      [list]="this"
      title="addStores.label"
      rowText="name"
      emptyText="accounts.message.info.noAccounts"
      loadingText="accounts.message.info.loadingMore"
      buttonText="common.save"
      [canTick]="canTick"
      (added)="reply.answer($event)"
      (closed)="reply.close()"
    >
      <ng-template let-store>
        <app-store-row [store]="store" [lines]="['status', 'lastVisit']" missingAddress="addStores.addressMissing" />
      </ng-template>
    </app-multi-picker>
  `,
})
export class SfaAddStoreComponent extends SearchListModalBase<Account, PickedStore> {
  readonly reply = reply<PickedStore[]>();
  /** Ids of stores that are there already. */
  readonly visitPlanStores = input<(number | null)[]>([]);
  override relations = storeJoins;

  protected readonly dataSetService = inject(AccountService);
  private readonly visits = inject(StoreVisitService);

  /** Where the distance counts, nobody could check in at a store without a place. */
  readonly canTick = (store: PickedStore): boolean => !environment.gpsConfig.distanceCheck || !!storeAddress(store);

  override getWhereQuery(): LocalRuleQuery {
    const query = super.getWhereQuery();
    const offered = [
      is('ocf_account_type_3_id', OcfAccountType3.SSO),
      is('status_id', AccountStatus.ACTIVE),
      where('id', 'not in', this.visitPlanStores()),
    ];
    // Two main contacts give their store twice.
    return { ...query, rules: [...query.rules, ...offered], groupBy: 'uuid' };
  }

  protected override prepareRows(stores: PickedStore[]): Promise<PickedStore[]> {
    return this.visits.addLastVisits(stores);
  }
}
