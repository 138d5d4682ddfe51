/*
 * Narrows the picker's query to the accounts of one owner or of a team. prepareQuery() first lets
 * the base class fill `scope`, then derives `listScope` from it: the owner, what he has delegated
 * and the customers found through ship-to accounts. getWhereQuery() and getRelations() both read
 * `listScope`, so the rule on delegated accounts and the join that it names appear together. A
 * change of filters takes effect in these fields only once prepareQuery() has run again.
 */
import { computed, inject, signal } from '@angular/core';
import { localToday } from '../../core/dates';
import type { Account, User } from '../../data/entities/accounts';
import type { LeftJoinSpec, LocalRuleQuery, RuleGroup } from '../../data/sql/rule-query';
import { allOf, anyOf, is, live, where } from '../../data/sql/rules';
import { AccountRelationshipService } from '../../services/accounts/account-relationship.service';
import { delegatedOn, OwnerDelegationService } from '../../services/accounts/owner-delegation.service';
import type { WithJoined } from '../../services/common/joined-columns';
import { user } from '../../services/common/joins';
import { PricelistService } from '../../services/products/pricelist.service';
import { narrowed } from '../../ui/base/list-query';
import { permissions } from '../../ui/permissions/permissions';
import {
  type AccountFilterOptions,
  criteriaJoins,
  NO_FILTERS,
  ShowAccountsOption,
} from '../../visits/account-picker/account-filter';
import { AccountPickerBase } from '../../visits/account-picker/account-picker-base';
import { delegatedAccount, listRules, type ListScope } from './account-rules';

export type ListedAccount = WithJoined<Account, 'owner', Pick<User, 'fullname'>>;

/**
 * The columns are given after the spread, so only the full name is taken from the joined user.
 */
const owner: LeftJoinSpec = { ...user('owner', 'owner_id'), columns: ['fullname'] };

/** The accounts that the user works with: his own, his team's, or those that a colleague has handed over. */
export abstract class AccountListBase extends AccountPickerBase {
  readonly isPriceListSynced = signal(false);
  readonly may = permissions(
    'ordering_tarvik_sfa_app',
    'order_detail_header_ship_to_tarvik_sfa_app',
    'account_show_sap_id_tarvik_sfa_app',
    'account_show_external_id_tarvik_sfa_app',
  );
  /** Whose accounts are listed goes without saying. */
  readonly addedFilters = computed(() => this.filterAmount() - 1);
  /**
   * A subclass sets this to leave prospects out, as the modal for new orders does.
   */
  protected hideProspects = false;
  /**
   * `scope` can be read here because fields of the base class are initialized first. There is no
   * owner until prepareQuery() has run.
   */
  protected listScope: ListScope = { ...this.scope, ownerId: null, delegationIds: [], soldToIds: [] };

  private readonly delegationService = inject(OwnerDelegationService);
  private readonly relationshipService = inject(AccountRelationshipService);
  private readonly pricelistService = inject(PricelistService);

  override ionViewWillEnter(): void {
    super.ionViewWillEnter();
    // Not awaited, so entering the page does not wait for the check; the signal changes when the
    // answer is there.
    void this.setIsPriceListSynced();
  }

  override updatePageContent(): void {
    super.updatePageContent();
    // Asked again with each update, so a price list that was synced in the meantime is noticed.
    void this.setIsPriceListSynced();
  }

  async setIsPriceListSynced(): Promise<void> {
    this.isPriceListSynced.set(await this.pricelistService.checkIsSyncedP());
  }

  override getWhereQuery(): LocalRuleQuery {
    // The base method calls getRelations() of this class, which returns at least the owner join,
    // so the query is grouped by id every time.
    return narrowed(
      super.getWhereQuery(),
      ...listRules(this.filterOptions().showAccounts, this.listScope),
      ...(this.hideProspects ? [is('is_prospect', 0)] : []),
      ...this.criteria(),
    );
  }

  override getRelations(): LeftJoinSpec[] {
    // The join is added only when single accounts were handed over, since only then does a rule
    // refer to its alias.
    const isPartlyDelegated = this.listScope.delegationIds.length > 0;
    return [owner, ...criteriaJoins(this.filterOptions()), ...(isPartlyDelegated ? [delegatedAccount] : [])];
  }

  override getSearchTermQueryRules(): RuleGroup {
    // " blue " searches for "%blue%". An empty term becomes "%%", which fits every name.
    return anyOf(where('name', 'like', `%${this.searchTerm.trim()}%`));
  }

  /** Nobody chosen, or the user himself: his own accounts. */
  protected override settle(options: AccountFilterOptions): AccountFilterOptions {
    // With user 7 signed in, choosing 7 or nobody falls back to the default option and clears the
    // user, while choosing 8 leaves the options as they are.
    const isColleague = !!options.user?.id && options.user.id !== this.scope.userId;
    if (options.showAccounts !== ShowAccountsOption.USER || isColleague) return options;
    return { ...options, showAccounts: NO_FILTERS.showAccounts, user: null };
  }

  protected override async prepareQuery(): Promise<void> {
    // Must come first: the lines below read the user id that it puts into `scope`.
    await super.prepareQuery();
    const { showAccounts, user } = this.filterOptions();
    const { userId } = this.scope;
    // A user left in the filters counts only while the option for a single user is chosen.
    const chosenId = showAccounts === ShowAccountsOption.USER ? (user?.id ?? null) : null;
    const delegations = chosenId ? await this.findOwnerDelegations(chosenId) : [];
    // One delegation of all accounts makes the partial ones irrelevant. If 4 and 5 are partial,
    // the ids are [4, 5]; if 5 covers everything, the list is empty and sets no limit.
    const hasAll = delegations.some(({ all_accounts }) => all_accounts);
    const shipToOwner = delegations.length ? chosenId : userId;
    // Without the permission for ship-to orders `soldToIds` stays empty, and listRules() then asks
    // for owned accounts alone.
    this.listScope = {
      ...this.scope,
      ownerId: chosenId ?? userId,
      delegationIds: hasAll ? [] : delegations.map(({ id }) => id),
      soldToIds:
        shipToOwner && this.may().order_detail_header_ship_to_tarvik_sfa_app
          ? await this.relationshipService.findSoldToIds(shipToOwner)
          : [],
    };
  }

  private findOwnerDelegations(sourceId: number) {
    // Only what the chosen colleague has handed to the signed-in user counts, not what he has
    // handed to others.
    const toUser = [is('source_user_id', sourceId), is('target_user_id', this.scope.userId)];
    return this.delegationService.findLocalWhereP(allOf(live(), ...toUser, ...delegatedOn(localToday())));
  }
}
