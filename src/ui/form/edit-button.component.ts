import { Component, input } from '@angular/core';
import { IonButton, IonIcon } from '@ionic/angular';
import { TranslatePipe } from '@ngx-translate/core';
import { createOutline } from 'ionicons/icons';
import type { EditPageBase } from '../base/edit-page-base';

/** "Edit", or "Save" while the page is edited. */
@Component({
  selector: 'app-edit-button',
  imports: [IonButton, IonIcon, TranslatePipe],
  template: `
    @if (page().editableMode()) {
      <ion-button color="success" [disabled]="page().isSaving()" (click)="page().save()">
        {{ 'buttons.save' | translate }}
      </ion-button>
    } @else {
      <ion-button fill="outline" (click)="page().edit()">
        <ion-icon slot="start" [icon]="icon" aria-hidden="true" />
        {{ 'buttons.edit' | translate }}
      </ion-button>
    }
  `,
})
export class EditButtonComponent {
  readonly page = input.required<Pick<EditPageBase<never>, 'editableMode' | 'isSaving' | 'edit' | 'save'>>();
  readonly icon = createOutline;
}
