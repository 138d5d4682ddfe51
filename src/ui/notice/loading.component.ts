import { Component, input } from '@angular/core';
import { IonSpinner } from '@ionic/angular';
import { TranslatePipe } from '@ngx-translate/core';

/** Stands where the content of a page or the next rows of a list will be: `<app-loading />`. */
@Component({
  selector: 'app-loading',
  imports: [IonSpinner, TranslatePipe],
  template: `<ion-spinner name="crescent" aria-hidden="true" /> {{ text() | translate }}`,
  host: { role: 'status' },
  styles: `
    /* Most of it comes sooner than an eye can follow a spinner. */
    :host {
      display: flex;
      align-items: center;
      justify-content: center;
      gap: var(--app-space-3);
      padding: var(--app-space-4);
      border-radius: var(--app-radius);
      background: #fff;
      color: var(--app-text-muted);
      animation: appear 1ms 250ms both;
    }

    @keyframes appear {
      from {
        opacity: 0;
      }
    }
  `,
})
export class LoadingComponent {
  readonly text = input('common.loading');
}
