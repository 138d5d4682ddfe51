import type { User } from '../../data/entities/accounts';
import type { Campaign } from '../../data/entities/surveys';
import type { LeftJoinSpec, Rule, RuleGroup } from '../../data/sql/rule-query';
import { among, anyOf, is, where } from '../../data/sql/rules';
import type { AccountService } from '../../services/accounts/account.service';
import { mainAddress } from '../../services/common/joins';

/** Whose accounts a list shows; the value is the key of its text. */
export enum ShowAccountsOption {
  MY_ACCOUNTS = 'advancedFilterQUENTA.showAccountFilter.option.myAccounts',
  TEAMMEMBER_ACCOUNTS = 'advancedFilterQUENTA.showAccountFilter.option.teammemberAccounts',
  TEAM_ACCOUNTS = 'advancedFilterQUENTA.showAccountFilter.option.teamAccounts',
  USER = 'advancedFilterQUENTA.showAccountFilter.option.user',
}

export enum TimeSinceLastOrderOption {
  ANY = '',
  ONE_WEEK = 'advancedFilterQUENTA.timeSinceLastOrder.option.oneWeek',
  FOUR_WEEKS = 'advancedFilterQUENTA.timeSinceLastOrder.option.fourWeek',
}

export interface AccountFilterOptions {
  city: string;
  route: string;
  postalCode: string;
  campaigns: Pick<Campaign, 'id' | 'name'>[];
  showAccounts: ShowAccountsOption;
  timeSinceLastOrder?: TimeSinceLastOrderOption;
  user: User | null;
}

export const NO_FILTERS: Readonly<AccountFilterOptions> = {
  city: '',
  route: '',
  postalCode: '',
  campaigns: [],
  showAccounts: ShowAccountsOption.MY_ACCOUNTS,
  user: null,
};

export const countFilters = (options: AccountFilterOptions): number =>
  Object.values(options).filter(value => (Array.isArray(value) ? value.length : value)).length;

export interface AccountScope {
  userId: number | null;
  /** Those who report to the user. */
  reportIds: (number | null)[];
  /** Accounts on which the user is a team member. */
  teamAccountIds: number[];
}

/** Nothing for the accounts of a chosen user: what that means is up to the list. */
export function scopeRule(option: ShowAccountsOption, scope: AccountScope): Rule | null {
  if (option === ShowAccountsOption.MY_ACCOUNTS) return is('owner_id', scope.userId);
  if (option === ShowAccountsOption.TEAM_ACCOUNTS) return among('owner_id', scope.reportIds);
  if (option === ShowAccountsOption.TEAMMEMBER_ACCOUNTS) return among('id', scope.teamAccountIds);
  return null;
}

type Criteria = Pick<AccountFilterOptions, 'city' | 'route' | 'postalCode' | 'campaigns'>;

/** An account that meets one of the criteria is enough. */
export function criteriaRules({ city, route, postalCode, campaigns }: Criteria): RuleGroup[] {
  const texts = { 'address.city': city, route, 'address.postalcode': postalCode };
  const rules = Object.entries(texts).flatMap(([name, text]) => (text ? [where(name, 'like', `%${text}%`)] : []));
  if (campaigns.length)
    rules.push(
      among(
        'campaign_target.campaign_id',
        campaigns.map(({ id }) => id),
      ),
    );
  return rules.length ? [anyOf(...rules)] : [];
}

/** Accounts whose last order is that old, or that never had one; null when any will do. */
export async function findWithoutRecentOrder(
  accounts: AccountService,
  time: TimeSinceLastOrderOption = TimeSinceLastOrderOption.ANY,
): Promise<number[] | null> {
  if (!time) return null;
  const isWeek = time === TimeSinceLastOrderOption.ONE_WEEK;
  const lists = await Promise.all([
    isWeek ? accounts.getAccountsWithNoOrdersLastWeek() : accounts.getAccountsWithNoOrdersLastMonth(),
    accounts.getAccountsWithNoOrders(),
  ]);
  return lists.flat().map(({ id }) => id);
}

/** Only what the criteria ask for: without joins a list is read in the order of its index. */
export function criteriaJoins({ city, postalCode, campaigns }: Criteria): LeftJoinSpec[] {
  const target: LeftJoinSpec = {
    table: 'campaign_targets',
    alias: 'campaign_target',
    property: 'targetable_id',
    joinProperty: 'id',
    onExtraQuery: 'campaign_target.deleted_at IS NULL',
    columns: [],
  };
  return [
    ...(city || postalCode ? [{ ...mainAddress('id'), columns: [] }] : []),
    ...(campaigns.length ? [target] : []),
  ];
}
