import { Component, input, output } from '@angular/core';
import { IonInput, IonItem } from '@ionic/angular';
import { isBeingEdited } from './form-mode.directive';
import { ShownValueComponent } from './shown-value.component';

/** A number; emptied, or not a number, it is null. */
@Component({
  selector: 'app-number-field',
  imports: [IonInput, IonItem, ShownValueComponent],
  template: `
    @if (isEdited()) {
      <ion-item lines="full">
        <ion-input
          type="number"
          inputmode="decimal"
          labelPlacement="stacked"
          [label]="label()"
          [min]="min()"
          [value]="value()"
          (ionInput)="onInput($event.detail.value)"
        />
      </ion-item>
    } @else {
      <app-shown-value [label]="label()" [value]="value()" />
    }
  `,
})
export class NumberFieldComponent {
  readonly label = input.required<string>();
  readonly value = input<number | null>();
  readonly valueChange = output<number | null>();
  readonly min = input<number>();
  readonly isEdited = isBeingEdited();

  onInput(text?: string | null): void {
    const number = Number(text);
    this.valueChange.emit(!text || Number.isNaN(number) ? null : number);
  }
}
