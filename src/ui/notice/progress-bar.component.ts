import { Component, input } from '@angular/core';

/** How much of a whole is done; the number itself stands beside it. */
@Component({
  selector: 'app-progress-bar',
  template: '<progress [max]="max() || 1" [value]="value()" aria-hidden="true"></progress>',
  styles: `
    progress {
      display: block;
      width: 100%;
      height: 8px;
      appearance: none;
      border: 0;
      border-radius: 4px;
      overflow: hidden;
      background: var(--ion-color-light-shade);
    }

    progress::-webkit-progress-bar {
      background: var(--ion-color-light-shade);
    }

    progress::-webkit-progress-value {
      background: var(--app-progress-color, var(--ion-color-success));
    }

    progress::-moz-progress-bar {
      background: var(--app-progress-color, var(--ion-color-success));
    }
  `,
})
export class ProgressBarComponent {
  readonly value = input.required<number>();
  readonly max = input(1);
}
