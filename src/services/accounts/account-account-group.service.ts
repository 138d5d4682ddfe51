/*
 * Downloads the links between accounts and account groups, and answers from the local rows which
 * group an account belongs to. Only links changed since the given moment are asked for.
 */
import { Injectable } from '@angular/core';
import { AccountAccountGroup } from '../../data/entities/links';
import type { RemoteFindParams } from '../../data/remote-params';
import { allOf, among, live } from '../../data/sql/rules';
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

  /** The group whose prices count for the account: the one that it joined last. */
  async findGroupIdByAccount(accountId: number | null): Promise<number | null> {
    // Deleted links are left out, so leaving the newest group brings back the one before it.
    const links = allOf(live(), among('account_id', [accountId]));
    // Sorted by when the link was created, not the group. With links from January and March, the
    // March one is returned.
    const [newest] = await this.findLocalWhereP({ ...links, orderBy: { sort: 'created_at', order: 'DESC' }, limit: 1 });
    // Null means that the account has no live link with a group.
    return newest?.account_group_id ?? null;
  }
}
