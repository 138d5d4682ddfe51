import { Injectable } from '@angular/core';
import type { RemoteFindParams } from '../../data/remote-params';
import { any, changedSince, from } from '../../sync/remote-queries';
import { AccountService } from './account.service';

/** The accounts of a sales-force user: his own and those delegated to him. */
@Injectable({ providedIn: 'root' })
export class MyAccountsService extends AccountService {
  override readonly modelStorageKey = 'my-account';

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
}
