import { Injectable } from '@angular/core';
import { AccountGroup } from '../../data/entities/links';
import type { RemoteFindParams } from '../../data/remote-params';
import { ValidityModelService } from '../../sync/validity-model.service';
import { changedSince } from '../../sync/remote-queries';

/** Groups of accounts that share prices. */
@Injectable({ providedIn: 'root' })
export class AccountGroupService extends ValidityModelService<AccountGroup> {
  readonly modelType = AccountGroup;
  readonly tableAlias = 'account_group';
  readonly modelApiPath = 'account-groups';
  override readonly modelStorageKey = 'account_groups';

  override getRemoteParams(since: string): RemoteFindParams {
    return { limit: 1000, appends: ['false'], query: changedSince(since) };
  }
}
