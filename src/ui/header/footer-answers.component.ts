/*
 * Shows a refusing and a confirming button side by side in a footer, or one below the other where
 * the width does not suffice. Each press goes out as an event without a value, and closing the
 * dialog is left to the parent. The host has `display: contents`, so the footer is laid out as if
 * it stood directly in the dialog.
 */
import { booleanAttribute, Component, input, output } from '@angular/core';
import { IonButton, IonFooter, IonToolbar } from '@ionic/angular';
import { LacksDirective } from '../form/lacks.directive';

/** Two answers below a dialog's question: `<app-footer-answers [no]="text" [yes]="text" (refused)="…" (confirmed)="…" />`. */
@Component({
  selector: 'app-footer-answers',
  imports: [IonButton, IonFooter, IonToolbar, LacksDirective],
  template: `
    <ion-footer>
      <ion-toolbar>
        <div>
          <ion-button fill="outline" (click)="refused.emit()">{{ no() }}</ion-button>
          <ion-button
            [color]="dangerous() ? 'danger' : undefined"
            [disabled]="disabled()"
            [lacks]="lacks()"
            (click)="confirmed.emit()"
            >{{ yes() }}</ion-button
          >
        </div>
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

    div {
      display: flex;
      flex-wrap: wrap;
      gap: var(--app-space-2);
      max-width: var(--app-content-width);
      margin: 0 auto;
      padding: var(--app-space-2) var(--app-space-3);
    }

    ion-button {
      --padding-start: var(--app-space-2);
      --padding-end: var(--app-space-2);
      flex: 1 1 140px;
      min-height: 48px;
      margin: 0;
      white-space: normal;
    }
  `,
})
export class FooterAnswersComponent {
  readonly no = input.required<string>();
  readonly yes = input.required<string>();
  /**
   * Holds back "yes" alone, as `lacks` does. The refusing button is bound to neither, so the user
   * can still say no while something is missing.
   */
  readonly disabled = input(false);
  /** What keeps "yes" from being pressed, as `LacksDirective` takes it. */
  readonly lacks = input<boolean | string>();
  /** What is confirmed cannot be taken back. */
  readonly dangerous = input(false, { transform: booleanAttribute });
  readonly refused = output();
  /**
   * Comes straight from the press, without a further question, also when `dangerous` is set: that
   * input changes nothing but the button's colour.
   */
  readonly confirmed = output();
}
