import { afterNextRender, booleanAttribute, Component, inject, Injector, input, output } from '@angular/core';
import { IonIcon } from '@ionic/angular';
import { add, remove } from 'ionicons/icons';
import { numberText } from './typed-number';

/**
 * A number between a button that lowers and one that raises it. The field always goes back to `value`, so what was typed
 * stands only if it was taken over. Plain elements: an order has hundreds of them.
 */
@Component({
  selector: 'app-stepper',
  imports: [IonIcon],
  templateUrl: './stepper.component.html',
  styleUrl: './stepper.component.css',
})
export class StepperComponent {
  readonly label = input.required<string>();
  readonly value = input.required<number | null>();
  /** Shown in place of nought. */
  readonly placeholder = input<string>();
  readonly hasButtons = input(true);
  readonly disabled = input(false);
  readonly readonly = input(false);
  readonly isLowest = input(false);
  readonly isWrong = input(false);
  readonly decimals = input(false, { transform: booleanAttribute });
  readonly lower = output();
  readonly raise = output();
  /** At each key, for what must follow at once. */
  readonly typing = output<string>();
  /** Once the user is done. */
  readonly typed = output<string>();

  readonly icons = { add, remove };
  private readonly injector = inject(Injector);

  shown(): string {
    const value = this.value();
    return value === null || (this.placeholder() && !value) ? '' : numberText(value);
  }

  onChange(field: HTMLInputElement): void {
    this.typed.emit(field.value);
    afterNextRender(() => (field.value = this.shown()), { injector: this.injector });
  }
}
