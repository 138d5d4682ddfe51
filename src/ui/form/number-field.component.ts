import { Component, computed, input, linkedSignal, output } from '@angular/core';
import { IonInput, IonItem } from '@ionic/angular';
import { TranslatePipe } from '@ngx-translate/core';
import { isBeingEdited } from './form-mode.directive';
import { ShownValueComponent } from './shown-value.component';
import { numberText, typedNumber } from './typed-number';

/** A number; emptied, or not a number, it is null. What can't be taken over is marked, and pages don't save it. */
@Component({
  selector: 'app-number-field',
  imports: [IonInput, IonItem, ShownValueComponent, TranslatePipe],
  template: `
    @if (isEdited()) {
      <ion-item lines="full" [attr.data-missing]="fault() && 'wrong'">
        <ion-input
          inputmode="decimal"
          labelPlacement="stacked"
          [helperText]="fault() ? (fault()! | translate: { min: min() }) : undefined"
          [label]="label()"
          [value]="typed() ?? shown()"
          (ionInput)="onInput($event.detail.value ?? '')"
        />
      </ion-item>
    } @else {
      <app-shown-value [label]="label()" [value]="shown()" />
    }
  `,
})
export class NumberFieldComponent {
  readonly label = input.required<string>();
  readonly value = input<number | null>();
  readonly valueChange = output<number | null>();
  readonly min = input<number>();
  readonly isEdited = isBeingEdited();

  readonly shown = computed(() => numberText(this.value()));
  /** Stays as it is typed, until the value becomes another one. */
  readonly typed = linkedSignal<number | null, string | null>({
    source: () => this.value() ?? null,
    computation: (value, previous) => {
      const text = previous?.value ?? null;
      return text !== null && this.accepted(text) === value ? text : null;
    },
  });
  /** The key of a text that says what is wrong. */
  readonly fault = computed(() => this.faultOf(this.typed() ?? ''));

  onInput(text: string): void {
    this.typed.set(text);
    this.valueChange.emit(this.accepted(text));
  }

  private accepted(text: string): number | null {
    return this.faultOf(text) ? null : typedNumber(text);
  }

  private faultOf(text: string): string | null {
    const number = typedNumber(text);
    if (Number.isNaN(number)) return 'common.noNumber';
    return number !== null && number < (this.min() ?? -Infinity) ? 'common.tooLow' : null;
  }
}
