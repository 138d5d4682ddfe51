import { Component, computed, contentChild, input, output, TemplateRef } from '@angular/core';
import { IonContent, IonHeader } from '@ionic/angular';
import { TranslatePipe } from '@ngx-translate/core';
import { CardComponent } from '../card/card.component';
import { PageColumnComponent } from '../card/page-column.component';
import { AppToolbarComponent } from '../toolbar/app-toolbar.component';
import type { ListFilters } from './list-filters';
import { ListRowsComponent } from './list-rows.component';
import { ListSearchComponent } from './list-search.component';
import type { ListColumn, ListSource } from './list-source';
import { FilterButtonComponent } from './filter-button.component';

/**
 * A whole page that lists, searches and filters: `src/crm/contacts/contacts.page.ts` shows how it is declared. Its rows
 * are columns, or a template `<ng-template let-row>`; a second one, `#actions`, holds buttons that stand beside a row. It
 * takes a header other than the plain bar, buttons marked `besideSearch`, `<ion-toolbar>` as further bars below the search,
 * and `<ion-footer>`.
 */
@Component({
  selector: 'app-list-page',
  imports: [
    AppToolbarComponent,
    CardComponent,
    FilterButtonComponent,
    IonContent,
    IonHeader,
    ListRowsComponent,
    ListSearchComponent,
    PageColumnComponent,
    TranslatePipe,
  ],
  templateUrl: './list-page.component.html',
  styleUrl: './list-page.component.css',
})
export class ListPageComponent<T extends object> {
  readonly list = input.required<ListSource<T>>();
  readonly title = input('');
  /** Stands over the rows with their number. */
  readonly heading = input('');
  readonly searchText = input('forms.placeholders.search');
  readonly columns = input<ListColumn<T>[]>([]);
  readonly filters = input<Pick<ListFilters<object>, 'count' | 'change'>>();
  readonly emptyText = input('common.empty');
  readonly loadingText = input('message.info.loading');
  /** Rows that lead nowhere. */
  readonly readOnly = input(false);
  readonly picked = output<T>();

  /** Not one from inside a bar, where conditions are templates too. */
  protected readonly rowTemplate = contentChild<TemplateRef<{ $implicit: T }>>(TemplateRef, { descendants: false });
  protected readonly actionsTemplate = contentChild<string, TemplateRef<{ $implicit: T }>>('actions', {
    read: TemplateRef,
  });
  protected readonly count = computed(() => (this.list().total() ? ` (${this.list().total()})` : ''));

  protected async changeFilters(): Promise<void> {
    await this.filters()?.change();
    await this.list().reload();
  }
}
