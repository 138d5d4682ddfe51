import { Injectable, inject } from '@angular/core';
import { localToday } from '../../core/dates';
import type { Account } from '../../data/entities/accounts';
import { asList, type OneOrMany, type Writable } from '../../data/local-model.service';
import type { RemoteFindParams } from '../../data/remote-params';
import { isHidden } from '../../data/row-stamps';
import { allOf, live } from '../../data/sql/rules';
import { any, changedSince, from } from '../../sync/remote-queries';
import type { StoreOptions } from '../../sync/store-from-server';
import { DirectOrderProductService } from '../orders/direct-order-product.service';
import { DirectOrderService } from '../orders/direct-order.service';
import { included } from '../common/included';
import { VisitService } from '../visits/visit.service';
import { AccountService } from './account.service';
import { delegatedOn, OwnerDelegationService } from './owner-delegation.service';

/** The accounts of a sales-force user: his own and those delegated to him. */
@Injectable({ providedIn: 'root' })
export class MyAccountsService extends AccountService {
  override readonly modelStorageKey = 'my-account';
  override readonly apiIncludes = ['primaryAddress', 'lastVisit:status_id(350003)', 'lastDirectOrder'];

  private readonly ownerDelegationService = inject(OwnerDelegationService);
  private readonly visitService = inject(VisitService);
  private readonly directOrderService = inject(DirectOrderService);
  private readonly orderLines = inject(DirectOrderProductService);

  override getMobileApiPath(): string {
    return 'mobile-app/my-accounts';
  }

  /** A new delegation brings accounts along that did not change themselves. */
  override async getRemoteParams(since: string): Promise<RemoteFindParams> {
    return {
      limit: 200,
      include: this.apiIncludes,
      appends: ['false'],
      query: any(
        ...changedSince(since).rules,
        from('ownerDelegations.updated_at', since),
        from('ownerDelegations.created_at', since),
      ),
    };
  }

  /** While an account was hidden nobody asked for changes of its orders: all are read anew when it comes back. */
  override async storeFromServer(rows: object[], options?: StoreOptions): Promise<Account[]> {
    const stored = await this.readStored(rows);
    if ([...stored.values()].some(isHidden)) {
      await this.directOrderService.removeLatestSyncDate({ reset: true });
      await this.orderLines.removeLatestSyncDate({ reset: true });
    }
    return super.storeFromServer(rows, options);
  }

  override async syncIncludesP(data: OneOrMany<Writable<Account>>): Promise<OneOrMany<Account>> {
    await this.insertRelatedData(asList(data));
    return data as OneOrMany<Account>;
  }

  /** The last order and visit of each account, the visit with its time, so that its page shows them without a network. */
  async insertRelatedData<T extends object>(accounts: T[]): Promise<T[]> {
    await this.directOrderService.storeFromServer(accounts.flatMap(account => included(account, 'lastDirectOrder')));
    await this.visitService.storeFromServer(accounts.flatMap(account => included(account, 'lastVisit')));
    return accounts;
  }

  /** The colleagues whose accounts the user handles today. */
  async getAllDelegatedAccounstOwnerIds(): Promise<number[]> {
    const delegations = await this.ownerDelegationService.findLocalWhereP(allOf(live(), ...delegatedOn(localToday())));
    return [...new Set(delegations.map(({ source_user_id }) => source_user_id))];
  }
}
