/*
 * Shows a single wide button in a footer, with an icon before its text if one is given. The parent
 * supplies the text and what holds the button back, and does the work when `press` comes. The
 * button is as wide as the content but never wider than the screen, less an edge on both sides. On
 * very low screens the whole footer is hidden, so the action can't be reached there until there is
 * more height.
 */
import { Component, input, output } from '@angular/core';
import { IonButton, IonFooter, IonIcon, IonToolbar } from '@ionic/angular';
import { LacksDirective } from '../form/lacks.directive';

/** The one main action below a modal's content: `<app-footer-button [text]="'buttons.save' | translate" (press)="save()" />`. */
@Component({
  selector: 'app-footer-button',
  imports: [IonButton, IonFooter, IonIcon, IonToolbar, LacksDirective],
  template: `
    <ion-footer>
      <ion-toolbar>
        <ion-button expand="block" [disabled]="disabled()" [lacks]="lacks()" (click)="press.emit()">
          @if (icon(); as icon) {
            <ion-icon slot="start" [icon]="icon" aria-hidden="true" />
          }
          {{ text() }}
        </ion-button>
      </ion-toolbar>
    </ion-footer>
  `,
  styles: `
    :host {
      display: contents;
    }

    ion-toolbar {
      --padding-start: 0;
      --padding-end: 0;
    }

    ion-button {
      width: calc(min(var(--app-content-width), 100%) - 2 * var(--app-edge));
      min-height: 48px;
      margin: var(--app-space-2) auto;
    }

    /* Beside the keyboard of a phone on its side there is room only for the field. */
    @media (max-height: 280px) {
      ion-footer {
        display: none;
      }
    }
  `,
})
export class FooterButtonComponent {
  readonly text = input.required<string>();
  /**
   * The icon's data as Ionic takes it. Unset or empty, no icon element is drawn. It is hidden from
   * screen readers, so the text has to say everything.
   */
  readonly icon = input<string>();
  readonly disabled = input(false);
  /** What keeps it from being pressed, as `LacksDirective` takes it. */
  readonly lacks = input<boolean | string>();
  /**
   * Nothing here blocks a second press while the parent is still at work; `disabled` is the means
   * for that.
   */
  readonly press = output();
}
