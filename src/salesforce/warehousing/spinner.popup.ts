/*
 * Asks for a confirmation, then runs the function it was given and closes itself when that is
 * done. While it runs, the question gives way to a spinner with a Cancel button, which closes the
 * popup but doesn't reach the running work.
 */
import { Component, input, signal } from '@angular/core';
import { IonButton, IonSpinner } from '@ionic/angular';
import { reply } from '../../ui/overlay/reply';

/** Asks whether the goods are moved, and waits while the back end is told. */
@Component({
  selector: 'spinner-popup',
  imports: [IonButton, IonSpinner],
  template: `
    @if (isConfirming()) {
      <h1 role="status">Confirming <ion-spinner name="crescent" aria-hidden="true" /></h1>
      <ion-button fill="outline" (click)="reply.close()">Cancel</ion-button>
    } @else {
      <h1>All the materials are moved tot the destination location?</h1>
      <div class="answers">
        <ion-button fill="outline" (click)="reply.close()">Back</ion-button>
        <ion-button color="success" (click)="onConfirm()">Confirm</ion-button>
      </div>
    }
  `,
  styles: `
    :host {
      display: flex;
      flex-direction: column;
      justify-content: center;
      gap: var(--app-space-4);
      padding: var(--app-space-5) var(--app-space-3);
      text-align: center;
    }

    h1 {
      margin: 0;
      font-size: var(--app-text-heading);
      font-weight: 600;
    }

    ion-spinner {
      vertical-align: middle;
    }
  `,
})
export class SpinnerPopup {
  /** Tells the back end. It goes on when the user no longer waits for it. */
  readonly process = input.required<() => Promise<void>>();
  /**
   * Goes from false to true once and isn't set back here, so a popup serves for one confirmation.
   */
  readonly isConfirming = signal(false);
  readonly reply = reply();

  async onConfirm(): Promise<void> {
    // A second tap before the buttons are redrawn would otherwise start the process twice. The
    // flag is set before the first await for the same reason.
    if (this.isConfirming()) return;
    this.isConfirming.set(true);
    // The first call reads the input signal, the second runs the function it holds.
    await this.process()();
    await this.reply.close();
  }
}
