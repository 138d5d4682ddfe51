import { ShipToAccountType } from '../../data/entities/accounts';
import type { LeftJoinSpec, Rule, RuleGroup } from '../../data/sql/rule-query';
import { allOf, among, anyOf, is, where } from '../../data/sql/rules';
import { type AccountScope, scopeRule, ShowAccountsOption } from '../../visits/account-picker/account-filter';

export interface ListScope extends AccountScope {
  /** Whose accounts are shown: the user's own, or a colleague's. */
  ownerId: number | null;
  /** What the colleague has handed over, unless it is all he has. */
  delegationIds: (number | null)[];
  /** Customers of any owner who have their orders delivered to ship-to accounts of the user. */
  soldToIds: number[];
}

const TYPE = 'ocf_account_type_3_id';
const NO_DELIVERY_POINT = where(TYPE, 'is not', ShipToAccountType.SHIP_TO);

/** Places of delivery are no customers: their customers are listed in their stead. */
export function listRules(option: ShowAccountsOption, scope: ListScope): (Rule | RuleGroup)[] {
  const ofTeam = scopeRule(option, scope);
  if (option === ShowAccountsOption.TEAMMEMBER_ACCOUNTS) return [ofTeam!];
  if (option === ShowAccountsOption.TEAM_ACCOUNTS) return [NO_DELIVERY_POINT, ofTeam!];
  const owned = allOf(NO_DELIVERY_POINT, is('owner_id', scope.ownerId));
  const related = allOf(where(TYPE, '!=', ShipToAccountType.SHIP_TO), among('id', scope.soldToIds));
  return [
    scope.soldToIds.length ? anyOf(owned, related) : owned,
    ...(scope.delegationIds.length ? [among('delegated_account.owner_delegation_id', scope.delegationIds)] : []),
  ];
}

export const delegatedAccount: LeftJoinSpec = {
  table: 'account_owner_delegation',
  alias: 'delegated_account',
  property: 'account_id',
  joinProperty: 'id',
  columns: [],
};
