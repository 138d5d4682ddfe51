import { Component, inject, Injector, input, type ProviderToken } from '@angular/core';
import type { LocalModelService } from '../../data/local-model.service';
import type { LocalRuleQuery } from '../../data/sql/rule-query';
import { allOf, live } from '../../data/sql/rules';
import { SearchListBase } from '../base/search-list-base';
import type { Overlays } from '../overlay/overlays.service';
import { reply } from '../overlay/reply';
import { PickerComponent } from './picker.component';

/** A table from which one record is picked: `const account = await pickRecord(this.overlays, accountPicker)`. */
export interface RecordPicker<T extends object> {
  service: ProviderToken<LocalModelService<T>>;
  /** A translation key, as is `loadingText`. */
  title: string;
  loadingText?: string;
  /** The column that is shown, searched and sorted by. */
  text: keyof T & string;
  /** Which records are offered; without it all. */
  query?: LocalRuleQuery;
  /** Fetches the records where they are not on the device yet. */
  prepare?: () => Promise<void>;
}

type Row = Record<string, unknown>;

@Component({
  selector: 'record-picker',
  imports: [PickerComponent],
  template: `
    <app-picker
      [list]="this"
      [title]="picker().title"
      [rowText]="picker().text"
      [loadingText]="picker().loadingText ?? 'message.info.loading'"
      (picked)="reply.answer($event)"
      (closed)="reply.close()"
    />
  `,
})
export class RecordPickerModal extends SearchListBase<Row> {
  readonly reply = reply<Row>();
  readonly picker = input.required<RecordPicker<Row>>();
  private readonly injector = inject(Injector);

  protected get dataSetService(): LocalModelService<Row> {
    return this.injector.get(this.picker().service);
  }

  override getWhereQuery(): LocalRuleQuery {
    const { query = allOf(live()), text } = this.picker();
    return { orderBy: { sort: text, order: 'ASC' }, ...query };
  }

  override getSearchPropertyName(): string {
    return this.picker().text;
  }

  protected override prepareQuery(): void | Promise<void> {
    return this.picker().prepare?.();
  }
}

/** The record that the user picks; nothing when he closes the list. */
export const pickRecord = <T extends object>(overlays: Overlays, picker: RecordPicker<T>): Promise<T | undefined> =>
  overlays.open(RecordPickerModal, { picker: picker as unknown as RecordPicker<Row> }) as Promise<T | undefined>;
