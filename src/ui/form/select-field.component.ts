/*
 * Offers a list of choices in a popover while the form is edited, and the text of the chosen one
 * as plain text otherwise. The selection goes one way round: `value` comes in, a change goes out
 * through `valueChange`, and the parent has to bind the new value back. Choice texts are shown as
 * they come, without the translate pipe, so the parent hands over finished text.
 */
import { Component, computed, input, output } from '@angular/core';
import { IonItem, IonSelect, IonSelectOption } from '@ionic/angular';
import type { Choice } from '../overlay/overlays.service';
import { isBeingEdited } from './form-mode.directive';
import { ShownValueComponent } from './shown-value.component';

export interface SelectChoice<V> extends Choice<V> {
  /** Stands above the choices that follow, and can't be chosen itself. */
  isHeading?: boolean;
}

/** One of a few values, chosen in place. Longer lists are picked on a screen of their own. */
@Component({
  selector: 'app-select-field',
  imports: [IonItem, IonSelect, IonSelectOption, ShownValueComponent],
  template: `
    @if (isEdited()) {
      <ion-item lines="full">
        <ion-select
          interface="popover"
          labelPlacement="stacked"
          [label]="label()"
          [placeholder]="placeholder()"
          [disabled]="disabled()"
          [value]="value()"
          (ionChange)="valueChange.emit($event.detail.value)"
        >
          @for (choice of choices(); track $index) {
            <ion-select-option [value]="choice.value" [disabled]="choice.isHeading">{{
              choice.text
            }}</ion-select-option>
          }
        </ion-select>
      </ion-item>
    } @else {
      <app-shown-value [label]="label()" [value]="text()" />
    }
  `,
})
export class SelectFieldComponent<V> {
  readonly label = input.required<string>();
  readonly choices = input.required<SelectChoice<V>[]>();
  /**
   * Null or undefined stands for nothing chosen. The output has no such case in its type, since a
   * change comes from choosing an option.
   */
  readonly value = input<V | null>();
  readonly valueChange = output<V>();
  readonly placeholder = input('–');
  readonly disabled = input(false);
  readonly isEdited = isBeingEdited();
  /**
   * For the reading view. Values are compared with `===`, so an object must be the very one in the
   * choices. With a choice of value 1 and text "A", 1 gives "A", while "1" finds nothing and the
   * row stays empty.
   */
  readonly text = computed(() => this.choices().find(({ value }) => value === this.value())?.text);
}
