/*
 * Asks for a confirmation and a comment before an order is cancelled. Confirming answers with the
 * comment; the header's close and the refusal both close the popup without one. The cancelling
 * itself is not done here.
 */
import { Component, signal } from '@angular/core';
import { IonContent } from '@ionic/angular';
import { TranslatePipe } from '@ngx-translate/core';
import { TextFieldComponent } from '../../../ui/form/text-field.component';
import { FooterAnswersComponent } from '../../../ui/header/footer-answers.component';
import { PopupHeaderComponent } from '../../../ui/header/popup-header.component';
import { reply } from '../../../ui/overlay/reply';

/** Asks before an approved order is taken back, and why. */
@Component({
  selector: 'cancel-order',
  imports: [FooterAnswersComponent, IonContent, PopupHeaderComponent, TextFieldComponent, TranslatePipe],
  template: `
    <app-popup-header [title]="'orderDetail.message.dialog.cancelOrder.title' | translate" (closed)="reply.close()" />
    <ion-content>
      <app-text-field
        [label]="'orderDetail.message.dialog.cancelOrder.comment' | translate"
        [rows]="3"
        [value]="comment()"
        (valueChange)="comment.set($event)"
      />
    </ion-content>
    <app-footer-answers
      dangerous
      [no]="'orderDetail.message.dialog.cancelOrder.abortCancellation' | translate"
      [yes]="'orderDetail.message.dialog.cancelOrder.confirmCancellation' | translate"
      (refused)="reply.close()"
      (confirmed)="reply.answer({ comment: comment() })"
    />
  `,
})
export class CancelOrderModal {
  /**
   * May stay empty: the confirm button does not depend on it, so the answer can carry an empty
   * comment.
   */
  readonly comment = signal('');
  /**
   * Read through a function, so a call gets the text as typed by then and not the empty start.
   */
  readonly reply = reply<{ comment: string }>(() => this.comment());
}
