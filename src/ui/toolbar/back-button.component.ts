import { Component, input } from '@angular/core';
import { IonBackButton } from '@ionic/angular';
import { arrowBack } from 'ionicons/icons';

/** Goes back in the history, or to `href` where there is none. Narrow screens show the arrow only. */
@Component({
  selector: 'back-button',
  imports: [IonBackButton],
  template: `
    <ion-back-button class="wide" [defaultHref]="href()" [text]="text()" [icon]="icon" />
    <ion-back-button class="narrow" [defaultHref]="href()" text="" [icon]="icon" [attr.aria-label]="text()" />
  `,
  styles: `
    ion-back-button {
      min-width: var(--app-target);
      min-height: var(--app-target);
    }

    /* Ionic gives it the colour of the bar itself. */
    .in-toolbar-color {
      --color: var(--ion-color-primary-contrast);
    }

    .wide {
      --padding-start: var(--app-space-2);
      display: none;
    }

    @media (min-width: 576px) {
      .wide {
        display: block;
      }

      .narrow {
        display: none;
      }
    }
  `,
})
export class BackButtonComponent {
  readonly href = input('');
  readonly text = input('Back');
  readonly icon = arrowBack;
}
