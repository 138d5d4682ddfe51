import { Component, input } from '@angular/core';
import { IonSearchbar } from '@ionic/angular';
import { TranslatePipe } from '@ngx-translate/core';
import type { ListSource } from './list-source';

/** Searches a list once the user has stopped typing. */
@Component({
  selector: 'app-list-search',
  imports: [IonSearchbar, TranslatePipe],
  template: `
    <ion-searchbar
      [debounce]="500"
      [placeholder]="placeholder() | translate"
      [value]="list().searchTerm"
      (ionInput)="list().onInputSearchTerm($event)"
    />
  `,
  styles: `
    :host {
      display: block;
    }

    ion-searchbar.ios {
      padding-inline: 0;
    }
  `,
})
export class ListSearchComponent {
  readonly list = input.required<Pick<ListSource<object>, 'searchTerm' | 'onInputSearchTerm'>>();
  readonly placeholder = input('forms.placeholders.search');
}
