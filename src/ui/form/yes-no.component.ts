/*
 * Shows any value as a coloured badge with a translated yes or no.
 */
import { Component, input } from '@angular/core';
import { IonBadge } from '@ionic/angular';
import { TranslatePipe } from '@ngx-translate/core';

@Component({
  selector: 'app-yes-no',
  imports: [IonBadge, TranslatePipe],
  template: `
    <ion-badge [color]="value() ? 'success' : 'medium'">{{
      (value() ? 'common.yes' : 'common.no') | translate
    }}</ion-badge>
  `,
})
export class YesNoComponent {
  /**
   * Judged by truthiness: 0, null and an empty text are "no", but the text "0" is "yes".
   */
  readonly value = input.required<unknown>();
}
