import { Injectable, inject } from '@angular/core';
import { type Account, AccountTeamMember } from '../../data/entities/accounts';
import { asList, type OneOrMany, type Writable } from '../../data/local-model.service';
import type { RemoteFindParams } from '../../data/remote-params';
import { RemoteModelService } from '../../sync/remote-model.service';
import { all, changedSince, equal } from '../../sync/remote-queries';
import { included, uniqueBy } from '../common/included';
import { AccountService, NEVER_DOWNLOADED } from './account.service';

type Member = Writable<AccountTeamMember>;

/** The teams of accounts that the user belongs to, with these accounts. */
@Injectable({ providedIn: 'root' })
export class AccountTeammembersService extends RemoteModelService<AccountTeamMember> {
  readonly modelType = AccountTeamMember;
  readonly tableAlias = 'account-teammember';
  readonly modelApiPath = 'account-team-members';
  override readonly modelStorageKey = 'account-teammembers';
  override readonly apiIncludes = ['account'];

  private readonly accountService = inject(AccountService);

  override async getRemoteParams(since: string): Promise<RemoteFindParams> {
    const user = await this.getAuthenticatedUserP();
    return { query: all(equal('user_id', 'integer', user?.id), changedSince(since)), include: this.apiIncludes };
  }

  override async syncIncludesP(data: OneOrMany<Member>): Promise<OneOrMany<AccountTeamMember>> {
    await this.insertRemoteAccount(data);
    return data as OneOrMany<AccountTeamMember>;
  }

  async insertRemoteAccount(data: OneOrMany<Member>): Promise<void> {
    const accounts = asList(data).flatMap(member => included<Account>(member, 'account'));
    const active = accounts.filter(({ status_id }) => !NEVER_DOWNLOADED.includes(status_id!));
    await this.accountService.storeFromServer(uniqueBy(active, 'uuid'));
  }
}
