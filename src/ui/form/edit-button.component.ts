import { Component, input } from '@angular/core';
import { IonButton, IonIcon } from '@ionic/angular';
import { TranslatePipe } from '@ngx-translate/core';
import { createOutline } from 'ionicons/icons';
import type { EditPageBase } from '../base/edit-page-base';

/** "Edit". While the page is edited its frame offers "Save". */
@Component({
  selector: 'app-edit-button',
  imports: [IonButton, IonIcon, TranslatePipe],
  template: `
    @if (!page().editableMode()) {
      <ion-button fill="outline" (click)="page().edit()">
        <ion-icon slot="start" [icon]="icon" aria-hidden="true" />
        {{ 'buttons.edit' | translate }}
      </ion-button>
    }
  `,
})
export class EditButtonComponent {
  readonly page = input.required<Pick<EditPageBase<never>, 'editableMode' | 'edit'>>();
  readonly icon = createOutline;
}
