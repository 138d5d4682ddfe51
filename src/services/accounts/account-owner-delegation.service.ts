import { Injectable } from '@angular/core';
import { AccountOwnerDelegation, OwnerDelegation } from '../../data/entities/links';
import type { RemoteFindParams } from '../../data/remote-params';
import { RemoteModelService } from '../../sync/remote-model.service';
import { liveValues } from '../live-values';

/** The accounts that a delegation names one by one. */
@Injectable({ providedIn: 'root' })
export class AccountOwnerDelegationService extends RemoteModelService<AccountOwnerDelegation> {
  readonly modelType = AccountOwnerDelegation;
  readonly tableAlias = 'account_owner_delegation';
  readonly modelApiPath = 'account-owner-delegations';
  override readonly modelStorageKey = 'account-owner-delegations';

  override async getRemoteParams(since: string): Promise<RemoteFindParams[]> {
    const ids = await liveValues(this.databaseService, OwnerDelegation, 'id');
    return this.paramsBelow('owner_delegation_id', 'string', ids, since, { appends: ['false'] });
  }
}
