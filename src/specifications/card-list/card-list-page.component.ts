import { Component, contentChild, input, output, TemplateRef } from '@angular/core';
import { NgTemplateOutlet } from '@angular/common';
import { IonButton, IonButtons, IonCard, IonContent, IonHeader, IonIcon } from '@ionic/angular';
import { TranslatePipe } from '@ngx-translate/core';
import { apps, list } from 'ionicons/icons';
import { CardComponent } from '../../ui/card/card.component';
import { PageColumnComponent } from '../../ui/card/page-column.component';
import { ListEndComponent } from '../../ui/list/list-end.component';
import { ListRowsComponent } from '../../ui/list/list-rows.component';
import { ListSearchComponent } from '../../ui/list/list-search.component';
import { isEmpty, keyOf, type ListColumn, type ListSource } from '../../ui/list/list-source';
import { AppToolbarComponent } from '../../ui/toolbar/app-toolbar.component';
import type { TablePreference } from './table-preference';

/**
 * A page that lists records as cards or, where the user prefers it, as a table. Texts are translation keys. Further
 * buttons for the bar are `<ion-button>`s inside; a picture above each card is an `<ng-template let-row>`.
 */
@Component({
  selector: 'app-card-list-page',
  imports: [
    AppToolbarComponent,
    CardComponent,
    IonButton,
    IonButtons,
    IonCard,
    IonContent,
    IonHeader,
    IonIcon,
    ListEndComponent,
    ListRowsComponent,
    ListSearchComponent,
    NgTemplateOutlet,
    PageColumnComponent,
    TranslatePipe,
  ],
  templateUrl: './card-list-page.component.html',
  styleUrl: './card-list-page.component.css',
})
export class CardListPageComponent<T extends { name: string | null }> {
  readonly list = input.required<ListSource<T>>();
  readonly preference = input.required<TablePreference>();
  readonly title = input.required<string>();
  readonly columns = input.required<ListColumn<T>[]>();
  /** What a card says below the record's name. */
  readonly cardFields = input.required<ListColumn<T>[]>();
  readonly emptyText = input.required<string>();
  readonly loadingText = input.required<string>();
  readonly picked = output<T>();

  protected readonly picture = contentChild<TemplateRef<{ $implicit: T }>>(TemplateRef);
  protected readonly icons = { apps, list };
  protected readonly isEmpty = isEmpty;
  protected readonly keyOf = keyOf;

  protected valueOf(row: T, { value }: ListColumn<T>): unknown {
    return typeof value === 'function' ? value(row) : row[value];
  }
}
