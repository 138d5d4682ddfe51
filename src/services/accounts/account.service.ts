import { Injectable } from '@angular/core';
import type { Observable } from 'rxjs';
import { Account, AccountStatus } from '../../data/entities/accounts';
import { asList, type OneOrMany, type Writable } from '../../data/local-model.service';
import type { RemoteFindParams } from '../../data/remote-params';
import { RemoteModelService } from '../../sync/remote-model.service';
import { all, changedSince, equal, notIn } from '../../sync/remote-queries';

const NEVER_DOWNLOADED = [AccountStatus.DORMANT, AccountStatus.CLOSED, AccountStatus.REJECTED, AccountStatus.INACTIVE];

type WithAddress = Writable<Account> & {
  primaryAddress?: { data?: { address: string | null; lat: string | null; lon: string | null } };
};

/** The customers, stores and other outlets that the user works with. */
@Injectable({ providedIn: 'root' })
export class AccountService extends RemoteModelService<Account> {
  readonly modelType = Account;
  readonly tableAlias = 'account';
  readonly modelApiPath = 'accounts';
  override readonly modelStorageKey: string = 'accounts';
  override readonly apiIncludes = ['primaryAddress'];

  override async getRemoteParams(since: string): Promise<RemoteFindParams> {
    const user = await this.getAuthenticatedUserP();
    const seesAll = user?.hasPermissions(['visit_plan_approval_tarvik_sfa_app']);
    return {
      include: this.apiIncludes,
      appends: ['false'],
      query: all(
        notIn('status_id', 'integer', NEVER_DOWNLOADED),
        changedSince(since),
        ...(seesAll ? [] : [equal('owner_id', 'integer', user?.id)]),
      ),
    };
  }

  /** Lists show the main address without a join. */
  override upsertLocal(data: OneOrMany<Writable<Account>>): Observable<OneOrMany<Account>> {
    for (const account of asList<WithAddress>(data)) {
      const main = account.primaryAddress?.data;
      if (!main) continue;
      Object.assign(account, {
        primary_address: main.address,
        primary_address_lat: main.lat,
        primary_address_lon: main.lon,
      });
    }
    return super.upsertLocal(data);
  }
}
