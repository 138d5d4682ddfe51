import { NgTemplateOutlet } from '@angular/common';
import { Component, computed, input, output, type TemplateRef } from '@angular/core';
import { IonBadge, IonItem } from '@ionic/angular';
import { TranslatePipe } from '@ngx-translate/core';
import { ListEndComponent } from './list-end.component';
import { isEmpty, keyOf, type ListColumn, type ListSource } from './list-source';

/** The rows of a list, each a target of its own, and the list's end. They show columns or a template. */
@Component({
  selector: 'app-list-rows',
  imports: [IonBadge, IonItem, ListEndComponent, NgTemplateOutlet, TranslatePipe],
  templateUrl: './list-rows.component.html',
  styleUrl: './list-rows.component.css',
})
export class ListRowsComponent<T extends object> {
  readonly list = input.required<ListSource<T>>();
  readonly columns = input<ListColumn<T>[]>([]);
  readonly rowTemplate = input<TemplateRef<{ $implicit: T }>>();
  /** Buttons of a row, beside what opens it. */
  readonly actionsTemplate = input<TemplateRef<{ $implicit: T }>>();
  readonly emptyText = input('common.empty');
  readonly loadingText = input('message.info.loading');
  /** Rows that lead nowhere. */
  readonly readOnly = input(false);
  readonly picked = output<T>();

  protected readonly widths = computed(() =>
    this.columns()
      .map(({ width = 1 }) => `minmax(0, ${width}fr)`)
      .join(' '),
  );
  protected readonly keyOf = keyOf;
  protected readonly isEmpty = isEmpty;

  protected valueOf(row: T, { value }: ListColumn<T>): unknown {
    return typeof value === 'function' ? value(row) : row[value];
  }
}
