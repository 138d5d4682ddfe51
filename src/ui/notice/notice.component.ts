import { Component, input } from '@angular/core';
import { IonIcon } from '@ionic/angular';

/**
 * What stands where there is nothing to show, or no way on:
 * `<app-notice [icon]="icons.agenda" [text]="'x.none' | translate" />`. Buttons may follow inside.
 */
@Component({
  selector: 'app-notice',
  imports: [IonIcon],
  template: `
    @if (icon(); as icon) {
      <ion-icon [icon]="icon" aria-hidden="true" />
    }
    @if (title()) {
      <h2>{{ title() }}</h2>
    }
    <p role="status">{{ text() }}</p>
    <ng-content />
  `,
  styles: `
    :host {
      display: flex;
      flex-direction: column;
      align-items: center;
      gap: var(--app-space-3);
      padding: var(--app-notice-space, 10vh) var(--app-space-4);
      color: var(--app-text-muted);
      text-align: center;
    }

    ion-icon {
      display: var(--app-notice-icon, inline-block);
      font-size: 2.5rem;
    }

    h2 {
      margin: 0;
      font-size: var(--app-text-title);
      font-weight: 600;
      color: var(--ion-text-color);
    }

    p {
      margin: 0;
      white-space: pre-line;
    }
  `,
})
export class NoticeComponent {
  readonly text = input.required<string>();
  readonly title = input<string>();
  readonly icon = input<string>();
}
