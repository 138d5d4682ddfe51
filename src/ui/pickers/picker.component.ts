import { Component, input, output } from '@angular/core';
import { IonContent, IonItem, IonLabel, IonList, IonToolbar } from '@ionic/angular';
import { TranslatePipe } from '@ngx-translate/core';
import { PopupHeaderComponent } from '../header/popup-header.component';
import { ListEndComponent } from '../list/list-end.component';
import { ListSearchComponent } from '../list/list-search.component';
import type { ListSource } from '../list/list-source';

/** A modal's searchable list: a tap on a row picks it. */
@Component({
  selector: 'app-picker',
  imports: [
    IonContent,
    IonItem,
    IonLabel,
    IonList,
    IonToolbar,
    ListEndComponent,
    ListSearchComponent,
    PopupHeaderComponent,
    TranslatePipe,
  ],
  templateUrl: './picker.component.html',
  styles: `
    :host {
      display: contents;
    }

    app-list-search {
      padding-inline: var(--app-space-3);
    }
  `,
})
export class PickerComponent<T extends object> {
  readonly list = input.required<ListSource<T>>();
  readonly title = input.required<string>();
  readonly rowText = input.required<keyof T>();
  readonly searchText = input('forms.placeholders.search');
  readonly emptyText = input('common.empty');
  readonly loadingText = input('message.info.loading');
  readonly picked = output<T>();
  readonly closed = output();
}
