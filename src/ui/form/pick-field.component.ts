import { Component, input, output } from '@angular/core';
import { IonItem, IonLabel } from '@ionic/angular';

/** A row of a form whose value is chosen on another screen. */
@Component({
  selector: 'app-pick-field',
  imports: [IonItem, IonLabel],
  template: `
    <ion-item button [detail]="true" lines="full" (click)="pick.emit()">
      <ion-label class="ion-text-wrap">
        <span class="label">{{ label() }}</span>
        <span class="value">{{ value() || '–' }}</span>
      </ion-label>
    </ion-item>
  `,
  styles: `
    .label,
    .value {
      display: block;
    }

    .label {
      font-size: var(--app-text-small);
      color: var(--app-text-muted);
    }

    .value {
      min-height: 1.4em;
    }
  `,
})
export class PickFieldComponent {
  readonly label = input.required<string>();
  readonly value = input<string | null>();
  readonly pick = output();
}
