import type { LocalRuleQuery } from '../../data/sql/rule-query';
import { SearchListBase } from './search-list-base';

/** A list in a modal from which one record is picked. */
export abstract class SearchListModalBase<T extends object> extends SearchListBase<T> {
  override getWhereQuery(): LocalRuleQuery {
    return {
      condition: 'AND',
      rules: [{ property: 'deleted_at', operator: '=', value: null }],
      orderBy: { sort: this.getSearchPropertyName(), order: 'ASC' },
      limit: this.dataSetLimit,
    };
  }

  async dismiss(): Promise<void> {
    await this.modalController.dismiss();
  }
}
