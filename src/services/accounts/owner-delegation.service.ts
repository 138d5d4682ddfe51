import { Injectable, inject } from '@angular/core';
import { localToday } from '../../core/dates';
import { Account } from '../../data/entities/accounts';
import { OwnerDelegation } from '../../data/entities/links';
import type { RemoteFindParams } from '../../data/remote-params';
import type { Rule } from '../../data/sql/rule-query';
import { allOf, among, is, where } from '../../data/sql/rules';
import { RemoteModelService } from '../../sync/remote-model.service';
import { all, changedSince, equal } from '../../sync/remote-queries';
import { AccountRelationshipService } from './account-relationship.service';
import { AccountService } from './account.service';

/** Both days belong to the period; one without a start or an end never counts. */
export const delegatedOn = (date: string): Rule[] => [where('start_date', '<=', date), where('end_date', '>=', date)];

/** Colleagues who have handed their accounts to the user for a time. */
@Injectable({ providedIn: 'root' })
export class OwnerDelegationService extends RemoteModelService<OwnerDelegation> {
  readonly modelType = OwnerDelegation;
  readonly tableAlias = 'owner_delegation';
  readonly modelApiPath = 'owner-delegations';
  override readonly modelStorageKey = 'owner-delegations';

  private readonly accountService = inject(AccountService);
  private readonly accountRelationshipService = inject(AccountRelationshipService);

  override async getRemoteParams(since: string): Promise<RemoteFindParams> {
    const user = await this.getAuthenticatedUserP();
    return {
      appends: ['false'],
      query: all(equal('target_user_id', 'integer', user?.id), changedSince(since)),
    };
  }

  /** The colleague for whom the user handles the account today. */
  async checkIfAccountIsDelegated(accountId: number): Promise<number | null> {
    const today = localToday();
    const [named] = await this.accountService.getDelegateAccounts(accountId, today);
    return named ? named.owner_id : this.getAllDelegatedAccounts(accountId, today);
  }

  /** Who hands over all his accounts also hands over those linked to them. */
  async getAllDelegatedAccounts(accountId: number, date: string): Promise<number | null> {
    const account = await this.databaseService.getRepository(Account).findOneBy({ id: accountId });
    if (!account) return null;
    const sources = (await this.findLocalWhereP(allOf(...delegatedOn(date), is('all_accounts', 1)))).map(
      ({ source_user_id }) => source_user_id,
    );
    if (sources.includes(account.owner_id!)) return account.owner_id;
    const owners = await this.findRelatedOwners(accountId);
    return sources.find(source => owners.has(source)) ?? null;
  }

  private async findRelatedOwners(accountId: number): Promise<Set<number | null>> {
    const relationships = await this.accountRelationshipService.findLocalP({ account_id: accountId, deleted_at: null });
    const ids = relationships.map(({ rel_account_id }) => rel_account_id);
    const related = await this.accountService.findLocalWhereP(allOf(among('id', ids)));
    return new Set(related.map(({ owner_id }) => owner_id));
  }
}
