import { Component, computed, inject, input } from '@angular/core';
import { TranslatePipe } from '@ngx-translate/core';
import { CurrentUser } from '../../services/users/current-user';
import { ShownValueComponent } from '../form/shown-value.component';
import { YesNoComponent } from '../form/yes-no.component';
import { CardComponent } from './card.component';

export interface ShownField<T> {
  /** A translation key. */
  label: string;
  value: (keyof T & string) | ((record: T) => string | number | null | undefined);
  /** Users without it do not see the field. */
  permission?: string;
  isYesNo?: boolean;
  /** The value is a translation key. */
  isKey?: boolean;
  /** Translation key of what stands in place of no value. */
  emptyText?: string;
}

/**
 * A card of values to read: `<app-field-card title="accounts.labels.general" [record]="account" [fields]="general" />`.
 * Further fields may stand inside.
 */
@Component({
  selector: 'app-field-card',
  imports: [CardComponent, ShownValueComponent, TranslatePipe, YesNoComponent],
  template: `
    <app-card fields [title]="title() | translate">
      @for (field of shown(); track field) {
        @let value = $any(valueOf(field));
        @if (field.isYesNo) {
          <app-shown-value [label]="field.label | translate"><app-yes-no [value]="value" /></app-shown-value>
        } @else {
          <app-shown-value
            [label]="field.label | translate"
            [value]="
              value || value === 0 ? (field.isKey ? (value | translate) : value) : (field.emptyText ?? '' | translate)
            "
          />
        }
      }
      <ng-content />
    </app-card>
  `,
})
export class FieldCardComponent<T extends object> {
  readonly title = input('');
  readonly record = input.required<T>();
  readonly fields = input.required<ShownField<T>[]>();

  private readonly user = inject(CurrentUser).user;
  readonly shown = computed(() =>
    this.fields().filter(({ permission }) => !permission || this.user()?.hasPermissions([permission])),
  );

  valueOf({ value }: ShownField<T>): unknown {
    return typeof value === 'function' ? value(this.record()) : this.record()[value];
  }
}
