/*
 * Shows a text as plain text while the form is only read, and otherwise as a text area or a
 * one-line input. `isEdited` is asked first, then `rows`. Both kinds of input report at each key
 * through `valueChange` and keep nothing here, so the parent has to bind the new text back.
 */
import { Component, input, output } from '@angular/core';
import { IonInput, IonItem, IonTextarea } from '@ionic/angular';
import { isBeingEdited } from './form-mode.directive';
import { ShownValueComponent } from './shown-value.component';

/** `<app-text-field [label]="'x.email' | translate" type="email" [(value)]="contact.email" />`; `rows` makes it a text area. */
@Component({
  selector: 'app-text-field',
  // Longer texts take the whole width of a card whose fields stand side by side.
  host: { '[style.grid-column]': "rows() ? '1 / -1' : null" },
  imports: [IonInput, IonItem, IonTextarea, ShownValueComponent],
  template: `
    @if (!isEdited()) {
      <app-shown-value [label]="label()" [value]="value()" />
    } @else if (rows()) {
      <ion-item lines="full">
        <ion-textarea
          labelPlacement="stacked"
          [label]="label()"
          [rows]="rows()"
          [autoGrow]="true"
          [placeholder]="placeholder()"
          [value]="value()"
          (ionInput)="valueChange.emit($event.detail.value ?? '')"
        />
      </ion-item>
    } @else {
      <ion-item lines="full">
        <ion-input
          labelPlacement="stacked"
          [label]="label()"
          [type]="type()"
          [placeholder]="placeholder()"
          [value]="value()"
          (ionInput)="valueChange.emit($event.detail.value ?? '')"
        />
      </ion-item>
    }
  `,
})
export class TextFieldComponent {
  readonly label = input.required<string>();
  readonly value = input<string | null>();
  /**
   * An emptied field emits an empty text, never null, even if the value was null before. Whoever
   * tells the two apart has to convert it.
   */
  readonly valueChange = output<string>();
  /**
   * Used by the one-line input alone; the text area has no type.
   */
  readonly type = input<'text' | 'email' | 'tel' | 'url'>('text');
  /**
   * Unset or 0 gives the one-line input. With 3, the text area starts three rows high and grows
   * with its text, and the field spans the whole grid, in the reading view too.
   */
  readonly rows = input<number>();
  readonly placeholder = input<string>();
  readonly isEdited = isBeingEdited();
}
