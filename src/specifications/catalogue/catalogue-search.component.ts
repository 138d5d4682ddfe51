import { Component, input } from '@angular/core';
import { ListSearchComponent } from '../../ui/list/list-search.component';
import type { CatalogueList, CatalogueRow } from './catalogue-list';
import { HeartButtonComponent } from './heart-button.component';

/** Searches a list of the catalogue and narrows it to the favourites. */
@Component({
  selector: 'app-catalogue-search',
  imports: [HeartButtonComponent, ListSearchComponent],
  template: `
    <app-list-search [list]="list()" />
    <app-heart-button
      text="favorites.only"
      [isOn]="list().onlyFavourites()"
      (press)="list().onlyFavourites.set(!list().onlyFavourites())"
    />
  `,
  styles: `
    :host {
      display: flex;
      align-items: center;
      padding-inline: var(--app-space-3) var(--app-space-1);
    }

    app-list-search {
      flex: 1;
    }
  `,
})
export class CatalogueSearchComponent<T extends CatalogueRow> {
  readonly list = input.required<CatalogueList<T>>();
}
