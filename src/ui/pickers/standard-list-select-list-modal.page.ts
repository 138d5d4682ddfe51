import { Component, inject, input } from '@angular/core';
import type { StandardListItem } from '../../data/entities/system';
import type { LocalRuleQuery, Rule } from '../../data/sql/rule-query';
import { allOf, among, is } from '../../data/sql/rules';
import { StdListService } from '../../services/standard-lists/std-list.service';
import { SearchListModalBase } from '../base/search-list-modal-base';
import { reply } from '../overlay/reply';
import { PickerComponent } from './picker.component';

@Component({
  selector: 'page-standard-list-select-list-modal',
  imports: [PickerComponent],
  template: `
    <app-picker
      [list]="this"
      [title]="title()"
      rowText="value"
      (picked)="reply.answer($event)"
      (closed)="reply.close()"
    />
  `,
})
export class StandardListSelectListModalPage extends SearchListModalBase<StandardListItem> {
  readonly reply = reply<StandardListItem>();
  readonly type = input('');
  readonly title = input('');
  /** Only these items are offered. */
  readonly showUuids = input<string[]>();
  protected readonly dataSetService = inject(StdListService);
  override searchPropertyName = 'value';

  override getWhereQuery(): LocalRuleQuery {
    const showUuids = this.showUuids();
    const offered: Rule[] = showUuids ? [among('uuid', showUuids)] : [];
    return { ...allOf(is('type', this.type()), ...offered), orderBy: { sort: 'id', order: 'ASC' } };
  }

  override loadDataSetP(reset?: boolean): Promise<StandardListItem[] | null> {
    void this.logger.debug(`Loading ${this.dataSetService.getTableName()}..`);
    return super.loadDataSetP(reset);
  }
}
