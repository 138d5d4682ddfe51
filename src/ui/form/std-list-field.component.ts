import { ChangeDetectionStrategy, ChangeDetectorRef, Component, inject, input, output } from '@angular/core';
import { TranslatePipe } from '@ngx-translate/core';
import type { StandardListItem } from '../../data/entities/system';
import { allOf, among, is } from '../../data/sql/rules';
import { StdListService } from '../../services/standard-lists/std-list.service';
import { Overlays } from '../overlay/overlays.service';
import { pickRecord } from '../pickers/record-picker.modal';
import { PickFieldComponent } from './pick-field.component';
import { setStdListItem } from './std-list-item';

/**
 * Picks an item of a standard list: `<app-std-list-field label="tasks.form.status" type="SelectionVisitsStatus"
 * prefix="status" [record]="task" />` shows `status_value` and sets `status_id` with its companions.
 */
@Component({
  selector: 'app-std-list-field',
  // The record is a plain object, which other fields change too.
  // eslint-disable-next-line @angular-eslint/prefer-on-push-component-change-detection
  changeDetection: ChangeDetectionStrategy.Eager,
  imports: [PickFieldComponent, TranslatePipe],
  template: `<app-pick-field [label]="label() | translate" [value]="value" (pick)="pick()" />`,
})
export class StdListFieldComponent {
  /** A translation key: the picker's title too. */
  readonly label = input.required<string>();
  readonly type = input.required<string>();
  readonly prefix = input.required<string>();
  readonly record = input.required<object>();
  /** The uuids of the items offered, where another choice limits this one. */
  readonly only = input<string[]>();
  /** Asked before the picker opens. */
  readonly canPick = input(true);
  readonly picked = output<StandardListItem>();

  private readonly changes = inject(ChangeDetectorRef);
  private readonly overlays = inject(Overlays);

  get value(): string {
    return (this.record() as Record<string, string>)[`${this.prefix()}_value`] ?? '';
  }

  async pick(): Promise<void> {
    if (!this.canPick()) return;
    const only = this.only();
    const offered = allOf(is('type', this.type()), ...(only ? [among('uuid', only)] : []));
    const item = await pickRecord<StandardListItem>(this.overlays, {
      service: StdListService,
      title: this.label(),
      text: 'value',
      query: { ...offered, orderBy: { sort: 'id', order: 'ASC' } },
    });
    if (!item) return;
    setStdListItem(this.record(), this.prefix(), item);
    this.picked.emit(item);
    this.changes.markForCheck();
  }
}
