import { Injectable } from '@angular/core';
import { AccountAccountGroup } from '../../data/entities/links';
import type { RemoteFindParams } from '../../data/remote-params';
import { RemoteModelService } from '../../sync/remote-model.service';
import { changedSince } from '../../sync/remote-queries';

/** Which accounts belong to which group. */
@Injectable({ providedIn: 'root' })
export class AccountAccountGroupService extends RemoteModelService<AccountAccountGroup> {
  readonly modelType = AccountAccountGroup;
  readonly tableAlias = 'account_account_group';
  readonly modelApiPath = 'account-account-groups';
  override readonly modelStorageKey = 'account-account-groups';

  override getRemoteParams(since: string): RemoteFindParams {
    return { limit: 1000, appends: ['false'], query: changedSince(since) };
  }
}
