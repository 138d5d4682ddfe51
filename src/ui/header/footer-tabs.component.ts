/*
 * Shows a row of equally wide buttons, each with an icon above its text, in a footer below a page.
 * The parent describes them as data, and a press calls the function in the tab itself instead of
 * emitting an event. No tab is marked as the current one, and none can be disabled.
 */
import { Component, input } from '@angular/core';
import { IonButton, IonFooter, IonIcon } from '@ionic/angular';

export interface FooterTab {
  /**
   * Also the key by which the buttons are tracked, so no two tabs of a row should share an icon.
   */
  icon: string;
  text: string;
  /**
   * Called as a method of the tab, so a class method put here bare would find the tab as its
   * `this`; an arrow function keeps the page. What it returns is dropped: a promise is not
   * awaited, and its failure is not handled here.
   */
  press: () => unknown;
}

/** Ways on from a page, side by side below its content: `<app-footer-tabs [tabs]="[{ icon, text, press }]" />`. */
@Component({
  selector: 'app-footer-tabs',
  imports: [IonButton, IonFooter, IonIcon],
  template: `
    <ion-footer>
      <nav>
        @for (tab of tabs(); track tab.icon) {
          <ion-button fill="clear" (click)="tab.press()">
            <span><ion-icon [icon]="tab.icon" aria-hidden="true" /> {{ tab.text }}</span>
          </ion-button>
        }
      </nav>
    </ion-footer>
  `,
  styles: `
    :host {
      display: contents;
    }

    ion-footer {
      padding-bottom: var(--ion-safe-area-bottom, 0);
      border-top: 1px solid var(--app-border);
      background: #fff;
    }

    nav {
      display: flex;
      gap: var(--app-space-2);
      max-width: var(--app-content-width);
      margin: 0 auto;
      padding: var(--app-space-1) var(--app-space-2);
    }

    ion-button {
      flex: 1 1 0;
      min-height: 56px;
      margin: 0;
      font-size: var(--app-text-small);
    }

    ion-button::part(native) {
      padding: 0 var(--app-space-1);
    }

    span {
      display: flex;
      flex-direction: column;
      align-items: center;
      gap: var(--app-space-1);
      line-height: 1.15;
      white-space: normal;
    }

    ion-icon {
      font-size: 1.375rem;
    }
  `,
})
export class FooterTabsComponent {
  /**
   * A new array with the same icons keeps the buttons and renews their texts and functions.
   */
  readonly tabs = input.required<FooterTab[]>();
}
