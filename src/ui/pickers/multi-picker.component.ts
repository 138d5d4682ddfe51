import { NgTemplateOutlet } from '@angular/common';
import { Component, contentChild, input, output, signal, TemplateRef } from '@angular/core';
import { TranslatePipe } from '@ngx-translate/core';
import { FooterButtonComponent } from '../header/footer-button.component';
import type { ListSource } from '../list/list-source';
import { askBeforeLosing } from '../unsaved/unsaved-input';
import { TickPickerComponent } from './tick-picker.component';

/** A modal's searchable list in which several rows are ticked; what was ticked stays chosen while searching on. Rows of more than a text are an `<ng-template let-row>`. */
@Component({
  selector: 'app-multi-picker',
  imports: [FooterButtonComponent, NgTemplateOutlet, TickPickerComponent, TranslatePipe],
  templateUrl: './multi-picker.component.html',
  styles: ':host { display: contents; }',
})
export class MultiPickerComponent<T extends { uuid: string }> {
  readonly list = input.required<ListSource<T>>();
  readonly title = input.required<string>();
  readonly rowText = input.required<keyof T>();
  readonly placeholder = input('forms.placeholders.search');
  readonly emptyText = input('common.empty');
  readonly loadingText = input('message.info.loading');
  readonly buttonText = input.required<string>();
  readonly canTick = input<(row: T) => boolean>(() => true);
  /** The chosen rows, in the order of choice. */
  readonly added = output<T[]>();
  readonly closed = output();
  readonly chosen = signal<T[]>([]);
  protected readonly rowTemplate = contentChild<TemplateRef<{ $implicit: T }>>(TemplateRef);

  constructor() {
    askBeforeLosing(() => this.chosen().length);
  }

  readonly isChosen = ({ uuid }: T): boolean => this.chosen().some(row => row.uuid === uuid);

  onItemSelect(row: T): void {
    const others = this.chosen().filter(({ uuid }) => uuid !== row.uuid);
    this.chosen.set(this.isChosen(row) ? others : [...others, row]);
  }
}
