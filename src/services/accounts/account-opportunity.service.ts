import { Injectable } from '@angular/core';
import { Account } from '../../data/entities/accounts';
import { Opportunity } from '../../data/entities/links';
import type { RemoteFindParams } from '../../data/remote-params';
import { RemoteModelService } from '../../sync/remote-model.service';
import { all, isIn } from '../../sync/remote-queries';
import { liveValues } from '../live-values';

/** The accounts of the user's opportunities; they may be anybody's. */
@Injectable({ providedIn: 'root' })
export class AccountOpportunityService extends RemoteModelService<Account> {
  readonly modelType = Account;
  readonly tableAlias = 'account';
  readonly modelApiPath = 'accounts';
  override readonly modelStorageKey = 'account-opportunities.accounts';

  override async getRemoteParams(): Promise<RemoteFindParams> {
    const ids = await liveValues(this.databaseService, Opportunity, 'account_id');
    return { query: all(isIn('id', 'integer', ids)) };
  }
}
