/*
 * Lists live rows for picking, sorted by the same property that is searched, and closes its modal
 * without handing back a result.
 */
import type { LocalRuleQuery } from '../../data/sql/rule-query';
import { allOf, live } from '../../data/sql/rules';
import { SearchListBase } from './search-list-base';

/** A list in a modal from which one record is picked. */
export abstract class SearchListModalBase<T extends object, Row extends T = T> extends SearchListBase<T, Row> {
  /**
   * The limit must equal dataSetLimit, from which page offsets are computed, or pages would
   * overlap or leave gaps.
   */
  override getWhereQuery(): LocalRuleQuery {
    return {
      ...allOf(live()),
      orderBy: { sort: this.getSearchPropertyName(), order: 'ASC' },
      limit: this.dataSetLimit,
    };
  }

  async dismiss(): Promise<void> {
    await this.modalController.dismiss();
  }
}
