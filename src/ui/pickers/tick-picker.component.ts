import { NgTemplateOutlet } from '@angular/common';
import { Component, contentChild, input, output, TemplateRef } from '@angular/core';
import { IonCheckbox, IonContent, IonItem, IonList, IonToolbar } from '@ionic/angular';
import { PopupHeaderComponent } from '../header/popup-header.component';
import { ListEndComponent } from '../list/list-end.component';
import { ListSearchComponent } from '../list/list-search.component';
import type { ListSource } from '../list/list-source';

/**
 * A modal's searchable list whose rows are ticked before a button below confirms them. It takes the
 * buttons as `<ion-footer>` or `<app-footer-button>`, a template for rows of more than a text, and further bars.
 */
@Component({
  selector: 'app-tick-picker',
  imports: [
    IonCheckbox,
    IonContent,
    IonItem,
    IonList,
    IonToolbar,
    ListEndComponent,
    ListSearchComponent,
    NgTemplateOutlet,
    PopupHeaderComponent,
  ],
  templateUrl: './tick-picker.component.html',
  styleUrl: './tick-picker.component.css',
})
export class TickPickerComponent<T extends { uuid: string }> {
  readonly list = input.required<ListSource<T>>();
  readonly title = input.required<string>();
  readonly icon = input<string>();
  readonly searchText = input.required<string>();
  readonly emptyText = input.required<string>();
  readonly loadingText = input('message.info.loading');
  readonly rowText = input.required<keyof T>();
  readonly isTicked = input.required<(row: T) => boolean>();
  readonly canTick = input<(row: T) => boolean>(() => true);
  readonly picked = output<T>();
  readonly closed = output();
  /** Not one from inside a bar, where conditions are templates too. */
  readonly rowTemplate = contentChild<TemplateRef<{ $implicit: T }>>(TemplateRef, { descendants: false });

  /** The box shows what the list made of the tap: a choice may stay although its box was tapped again. */
  onTap(row: T, box: { checked: boolean }): void {
    this.picked.emit(row);
    box.checked = this.isTicked()(row);
  }
}
