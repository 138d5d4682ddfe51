/*
 * Shows a label and a value in a row that can be tapped while the form is edited, and as plain
 * text otherwise. The row holds no choice of its own: a tap emits `pick`, the parent finds the new
 * value and hands it back through `value`.
 */
import { Component, input, output } from '@angular/core';
import { IonItem } from '@ionic/angular';
import { isBeingEdited } from './form-mode.directive';
import { ShownValueComponent } from './shown-value.component';

/** A row of a form whose value is chosen on another screen. */
@Component({
  selector: 'app-pick-field',
  imports: [IonItem, ShownValueComponent],
  template: `
    @if (isEdited()) {
      <ion-item button [detail]="true" lines="full" (click)="pick.emit()">
        <dl>
          <dt>{{ label() }}</dt>
          <dd [class.none]="!value()">{{ value() || placeholder() }}</dd>
        </dl>
      </ion-item>
    } @else {
      <app-shown-value [label]="label()" [value]="value()" />
    }
  `,
  styleUrl: './value.css',
})
export class PickFieldComponent {
  readonly label = input.required<string>();
  /**
   * While edited, null, undefined and an empty text alike give way to the placeholder. The reading
   * view gets the value as it is, without the placeholder.
   */
  readonly value = input<string | null>();
  /** Stands in place of no value. */
  readonly placeholder = input('–');
  readonly pick = output();
  readonly isEdited = isBeingEdited();
}
