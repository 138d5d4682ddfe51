/*
 * Asks whether an order is to be submitted and shows a warning for each of the two notes that is
 * empty. The warnings do not block: the confirm button stays usable. Closing, refusing and
 * confirming all run through one method, which answers with a flag.
 */
import { Component, input } from '@angular/core';
import { TranslatePipe } from '@ngx-translate/core';
import { FooterAnswersComponent } from '../../../ui/header/footer-answers.component';
import { PopupHeaderComponent } from '../../../ui/header/popup-header.component';
import { reply } from '../../../ui/overlay/reply';

/** Asks before an order is submitted, and warns of remarks that were left empty. */
@Component({
  selector: 'submit-order',
  imports: [FooterAnswersComponent, PopupHeaderComponent, TranslatePipe],
  template: `
    <app-popup-header [title]="'orderDetail.submitOrderPopup.label' | translate" (closed)="close()" />
    <div>
      @if (!orderLogisticsNotes()) {
        <p class="warning">{{ 'orderDetail.message.warning.emptyLogisticsNotes' | translate }}</p>
      }
      @if (!orderCustomerSupNotes()) {
        <p class="warning">{{ 'orderDetail.message.warning.emptyCustomerSupportNotes' | translate }}</p>
      }
      <p>{{ 'orderDetail.submitOrderPopup.message' | translate: { orderNumber: orderNumber() ?? '' } }}</p>
    </div>
    <app-footer-answers
      [no]="'common.buttons.cancel' | translate"
      [yes]="'visitPlanningQuenta.submit' | translate"
      (refused)="close()"
      (confirmed)="close(true)"
    />
  `,
  styles: `
    div {
      padding: var(--app-space-4);
    }

    p {
      margin: 0 0 var(--app-space-3);
    }

    .warning {
      color: var(--ion-color-warning);
    }
  `,
})
export class SubmitOrderPopover {
  /**
   * When it is missing, the question is shown with an empty string in place of the number.
   */
  readonly orderNumber = input<number | null>();
  /**
   * Null, undefined and an empty string all bring up the warning; a text of spaces does not.
   */
  readonly orderLogisticsNotes = input<string | null>();
  readonly orderCustomerSupNotes = input<string | null>();
  readonly reply = reply<{ submit: boolean }>();

  /**
   * Bare calls mean no. Unlike the cancel dialog, a refusal is an answer too, { submit: false },
   * so a caller has to look at the flag and not just at whether an answer came.
   */
  close(submit = false): Promise<void> {
    return this.reply.answer({ submit });
  }
}
