/*
 * Turns a set of filter options into the rules of an account query and keeps the looked-up ids
 * those rules need. A change of filters runs from the popup through changeFilters into the
 * filterOptions signal, and a reload then applies it. The rule methods are synchronous and only
 * read fields, so prepareQuery has to have filled scope and withoutRecentOrder before the query is
 * built. Subclasses supply the joins and decide how the scope rule and the filter rules are
 * combined.
 */
import { inject, signal } from '@angular/core';
import type { Account } from '../../data/entities/accounts';
import type { LeftJoinSpec, LocalRuleQuery, Rule, RuleGroup } from '../../data/sql/rule-query';
import { among, is } from '../../data/sql/rules';
import { AccountService } from '../../services/accounts/account.service';
import { AuthService } from '../../services/users/auth.service';
import { TeammemberService } from '../../services/users/teammember.service';
import { UserService } from '../../services/users/user.service';
import { SearchListModalBase } from '../../ui/base/search-list-modal-base';
import {
  type AccountFilterOptions,
  type AccountScope,
  countFilters,
  criteriaRules,
  findWithoutRecentOrder,
  NO_FILTERS,
  scopeRule,
  ShowAccountsOption,
} from './account-filter';
import { AdvancedFilterPopup } from './advanced-filter.popup';

/** A pick list of accounts by name, narrowed by the filters that the sales force's account lists share. */
export abstract class AccountPickerBase extends SearchListModalBase<Account> {
  readonly filterOptions = signal<AccountFilterOptions>(NO_FILTERS);
  /**
   * Starts at 1, not 0, because countFilters also counts the default scope. With a city and two
   * campaigns it is 3: city, campaigns and scope.
   */
  readonly filterAmount = signal(countFilters(NO_FILTERS));

  protected readonly dataSetService = inject(AccountService);
  protected readonly authService = inject(AuthService);
  protected scope: AccountScope = { userId: null, reportIds: [], teamAccountIds: [] };
  private withoutRecentOrder: number[] | null = null;
  private readonly userService = inject(UserService);
  private readonly teammemberService = inject(TeammemberService);

  override getWhereQuery(): LocalRuleQuery {
    const query = super.getWhereQuery();
    const orderBy = { sort: 'name', order: 'ASC', caseInsensitive: true } as const;
    // Joined rows may name an account more than once.
    return { ...query, orderBy, ...(this.getRelations().length ? { groupBy: 'id' } : {}) };
  }

  abstract override getRelations(): LeftJoinSpec[];

  parseShowAccountFilter(): Rule | null {
    // Null for the scope of a chosen user, so a caller has to handle that case itself.
    return scopeRule(this.filterOptions().showAccounts, this.scope);
  }

  /** What the filters ask for beside the scope. */
  protected filterRules(): (Rule | RuleGroup)[] {
    const { user } = this.filterOptions();
    // The owner rule depends on the user alone and not on the scope, so options should carry a
    // user only together with the USER scope.
    return [...this.criteria(), ...(user?.id ? [is('owner_id', user.id)] : [])];
  }

  protected criteria(): (Rule | RuleGroup)[] {
    const late = this.withoutRecentOrder;
    // Null means no limit, whereas an empty list is still truthy and adds a rule that has no ids
    // to match.
    return [...criteriaRules(this.filterOptions()), ...(late ? [among('id', late)] : [])];
  }

  async openAdvancedFilters(): Promise<void> {
    await this.changeFilters();
    await this.reload();
  }

  protected async changeFilters(): Promise<void> {
    const data = await this.overlays.open(AdvancedFilterPopup, this.filterOptions());
    // Without an answer the filters and their count stay as they were.
    if (!data) return;
    const options = this.settle(data);
    this.filterOptions.set(options);
    this.filterAmount.set(countFilters(options));
  }

  /** What the list makes of the chosen filters. */
  protected settle(options: AccountFilterOptions): AccountFilterOptions {
    return options;
  }

  protected override async prepareQuery(): Promise<void> {
    this.withoutRecentOrder = await findWithoutRecentOrder(
      this.dataSetService,
      this.filterOptions().timeSinceLastOrder,
    );
    const user = await this.authService.getAuthenticatedUserP();
    const userId = user?.id ?? null;
    // Without a signed-in id the scope keeps its previous value; at first that is a null user and
    // empty lists.
    if (!userId) return;
    const { showAccounts } = this.filterOptions();
    const isOfTeam = showAccounts === ShowAccountsOption.TEAM_ACCOUNTS;
    const isOfMember = showAccounts === ShowAccountsOption.TEAMMEMBER_ACCOUNTS;
    // Each list is looked up only for the scope that uses it; the other stays empty.
    const [reports, teams] = await Promise.all([
      isOfTeam ? this.userService.getMinionList(user) : [],
      isOfMember ? this.teammemberService.findLocalAccountTeammembers(userId) : [],
    ]);
    const teamAccountIds = teams.map(({ targetable_id }) => targetable_id);
    this.scope = { userId, reportIds: reports.map(({ id }) => id), teamAccountIds };
  }
}
