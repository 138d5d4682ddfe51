import { Component, input } from '@angular/core';
import { IonIcon } from '@ionic/angular';
import { TranslatePipe } from '@ngx-translate/core';
import type { ShownState } from './shown-state';

/** `<app-state-label [state]="state" />` */
@Component({
  selector: 'app-state-label',
  imports: [IonIcon, TranslatePipe],
  template: `
    @if (state(); as state) {
      @if (state.icon) {
        <ion-icon [icon]="state.icon" [style.color]="state.color" aria-hidden="true" />
      }
      {{ state.text | translate }}
    }
  `,
  styles: `
    :host {
      display: inline-flex;
      align-items: center;
      gap: var(--app-space-1);
      font-size: var(--app-text-small);
      font-weight: 600;
      white-space: nowrap;
    }

    ion-icon {
      flex: none;
      font-size: 1.25rem;
    }
  `,
})
export class StateLabelComponent {
  readonly state = input.required<ShownState | null>();
}
