/*
 * Shows a yes or no as a toggle in an edited form, and as a badge beside its label in one that is
 * read. The toggle takes its state from `value` and reports a switch through `valueChange`; the
 * parent binds the result back.
 */
import { Component, input, output } from '@angular/core';
import { IonItem, IonToggle } from '@ionic/angular';
import { isBeingEdited } from './form-mode.directive';
import { ShownValueComponent } from './shown-value.component';
import { YesNoComponent } from './yes-no.component';

/** A switch while the form is edited, a badge otherwise. */
@Component({
  selector: 'app-yes-no-field',
  imports: [IonItem, IonToggle, ShownValueComponent, YesNoComponent],
  template: `
    @if (isEdited()) {
      <ion-item lines="full">
        <ion-toggle [checked]="!!value()" (ionChange)="valueChange.emit($event.detail.checked)">{{
          label()
        }}</ion-toggle>
      </ion-item>
    } @else {
      <app-shown-value [label]="label()"><app-yes-no [value]="value()" /></app-shown-value>
    }
  `,
  styles: `
    /* As high as the fields beside it. */
    ion-toggle {
      min-height: 3.5rem;
    }
  `,
})
export class YesNoFieldComponent {
  readonly label = input.required<string>();
  /**
   * Null and undefined look like "no" in both views. Showing them emits nothing, so an unanswered
   * value stays so until the user moves the toggle.
   */
  readonly value = input<boolean | null>();
  readonly valueChange = output<boolean>();
  readonly isEdited = isBeingEdited();
}
