import { inject, Injectable } from '@angular/core';
import { type Account, OcfAccountType3 } from '../../data/entities/accounts';
import type { LocalRuleQuery, RuleGroup } from '../../data/sql/rule-query';
import { allOf, is, live, where } from '../../data/sql/rules';
import { AccountStoreService } from '../../services/accounts/account-store.service';
import { storeJoins } from '../../services/common/joins';
import { SearchListBase } from '../../ui/base/search-list-base';
import { searchStores } from '../store-row/search-stores';

/** The stores that a day's plan leaves out. */
@Injectable()
export class OutOfPlanStores extends SearchListBase<Account> {
  planned: (number | null)[] = [];
  protected readonly dataSetService = inject(AccountStoreService);
  override relations = storeJoins;

  override getWhereQuery(): LocalRuleQuery {
    return {
      ...allOf(live(), is('ocf_account_type_3_id', OcfAccountType3.SSO), where('id', 'not in', this.planned)),
      orderBy: { sort: 'name', order: 'ASC' },
      limit: this.dataSetLimit,
      groupBy: 'uuid',
    };
  }

  override getSearchTermQueryRules(): RuleGroup {
    return searchStores(this.searchTerm, ['name', 'primary_address', 'address.address', 'contact.full_name']);
  }
}
