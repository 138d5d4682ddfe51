import { Component, input, output } from '@angular/core';
import {
  IonButton,
  IonButtons,
  IonContent,
  IonHeader,
  IonItem,
  IonLabel,
  IonList,
  IonSearchbar,
  IonTitle,
  IonToolbar,
} from '@ionic/angular';
import { TranslatePipe } from '@ngx-translate/core';
import type { SearchListBase } from '../base/search-list-base';
import { ListEndComponent } from '../list/list-end.component';

/** A modal's searchable list: a tap on a row picks it. */
@Component({
  selector: 'app-picker',
  imports: [
    IonButton,
    IonButtons,
    IonContent,
    IonHeader,
    IonItem,
    IonLabel,
    IonList,
    IonSearchbar,
    IonTitle,
    IonToolbar,
    ListEndComponent,
    TranslatePipe,
  ],
  templateUrl: './picker.component.html',
  styles: ':host { display: contents; }',
})
export class PickerComponent<T extends object> {
  readonly list = input.required<SearchListBase<T>>();
  readonly title = input.required<string>();
  readonly rowText = input.required<keyof T>();
  readonly loadingText = input('message.info.loading');
  readonly picked = output<T>();
  readonly closed = output();
}
