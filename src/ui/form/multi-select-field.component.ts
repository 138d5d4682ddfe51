/*
 * Shows a row that opens a list in which several choices can be ticked. The parent hands in the
 * label as finished text and the choices with translation keys. The selection runs both ways
 * through `value`: the select reads it, and a confirmed change writes the event's array back,
 * which also tells the parent. The select is drawn in any case, with no reading view beside it.
 */
import { Component, input, model } from '@angular/core';
import { IonItem, IonSelect, IonSelectOption } from '@ionic/angular';
import { TranslatePipe } from '@ngx-translate/core';
import type { Choice } from '../overlay/overlays.service';

/** Any number of a few values: `<app-multi-select-field [label]="text" [choices]="days" [(value)]="chosenDays" />`. */
@Component({
  selector: 'app-multi-select-field',
  imports: [IonItem, IonSelect, IonSelectOption, TranslatePipe],
  template: `
    <ion-item lines="full">
      <ion-select
        multiple
        labelPlacement="stacked"
        placeholder="–"
        [label]="label()"
        [okText]="'buttons.ok' | translate"
        [cancelText]="'buttons.cancel' | translate"
        [value]="value()"
        (ionChange)="value.set($event.detail.value)"
      >
        @for (choice of choices(); track choice.value) {
          <ion-select-option [value]="choice.value">{{ choice.text | translate }}</ion-select-option>
        }
      </ion-select>
    </ion-item>
  `,
  styles: 'ion-select::part(text) { white-space: normal; }',
})
export class MultiSelectFieldComponent<V> {
  readonly label = input.required<string>();
  /** Their texts are translation keys. */
  readonly choices = input.required<Choice<V>[]>();
  /**
   * A change puts another array in place of this one. Unbound it starts as an empty list, for
   * which the select shows its dash.
   */
  readonly value = model<V[]>([]);
}
