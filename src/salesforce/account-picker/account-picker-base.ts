/*
 * Turns the chosen filters into the rules and the order of an account query. prepareQuery() does
 * the asynchronous part: it stores the user's scope and the result of the search by last order in
 * fields, which parseShowAccountFilter() and filterRules() then read without waiting. It therefore
 * has to finish before the rules are built, or they reflect the previous filters.
 * openAdvancedFilters() changes the filters and reloads the list.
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
} from './account-filter';
import { AdvancedFilterPopup } from './advanced-filter.popup';

/** A pick list of accounts by name, narrowed by the filters that the sales force's account lists share. */
export abstract class AccountPickerBase extends SearchListModalBase<Account> {
  readonly filterOptions = signal<AccountFilterOptions>(NO_FILTERS);
  /**
   * Does not follow `filterOptions` by itself; whoever sets one must set the other.
   */
  readonly filterAmount = signal(countFilters(NO_FILTERS));

  protected readonly dataSetService = inject(AccountService);
  protected readonly authService = inject(AuthService);
  /**
   * Names nobody until prepareQuery() has found a signed-in user.
   */
  protected scope: AccountScope = { userId: null, reportIds: [], teamAccountIds: [] };
  /**
   * Null means that this filter is off. An empty array means that no account matches, and still
   * adds its rule.
   */
  private withoutRecentOrder: number[] | null = null;
  private readonly userService = inject(UserService);
  private readonly teammemberService = inject(TeammemberService);

  override getWhereQuery(): LocalRuleQuery {
    const query = super.getWhereQuery();
    // Set after the base query is spread, so this order replaces one that came from there.
    const orderBy = { sort: 'name', order: 'ASC', caseInsensitive: true } as const;
    // Joined rows may name an account more than once.
    return { ...query, orderBy, ...(this.getRelations().length ? { groupBy: 'id' } : {}) };
  }

  abstract override getRelations(): LeftJoinSpec[];

  parseShowAccountFilter(): Rule | null {
    return scopeRule(this.filterOptions().showAccounts, this.scope);
  }

  /** What the filters ask for beside the scope. */
  protected filterRules(): (Rule | RuleGroup)[] {
    const options = this.filterOptions();
    return [
      ...criteriaRules(options),
      ...(options.user?.id ? [is('owner_id', options.user.id)] : []),
      ...(this.withoutRecentOrder ? [among('id', this.withoutRecentOrder)] : []),
    ];
  }

  async openAdvancedFilters(): Promise<void> {
    const modal = await this.modalController.create({
      component: AdvancedFilterPopup,
      componentProps: { ...this.filterOptions() },
    });
    await modal.present();
    const { data } = await modal.onDidDismiss<AccountFilterOptions>();
    // Closing the popup without an answer keeps the filters as they were; the list is reloaded in
    // either case.
    if (data) {
      this.filterOptions.set(data);
      this.filterAmount.set(countFilters(data));
    }
    await this.reload();
  }

  protected override async prepareQuery(): Promise<void> {
    // Comes before the check for a user, so this filter is brought up to date even when nobody is
    // signed in.
    this.withoutRecentOrder = await findWithoutRecentOrder(
      this.dataSetService,
      this.filterOptions().timeSinceLastOrder,
    );
    const user = await this.authService.getAuthenticatedUserP();
    const userId = user?.id ?? null;
    // Without a user the scope of the last call stays.
    if (!userId) return;
    // Neither lookup needs the other, so they run together. If one fails, the scope is not
    // touched, as it is replaced as a whole afterwards.
    const [reports, teams] = await Promise.all([
      this.userService.getMinionList(user),
      this.teammemberService.findLocalAccountTeammembers(userId),
    ]);
    const teamAccountIds = teams.map(({ targetable_id }) => targetable_id);
    this.scope = { userId, reportIds: reports.map(({ id }) => id), teamAccountIds };
  }
}
