/*
 * Shows two text fields for an order's notes, filled from the inputs, and hands both texts back as
 * one answer on saving. The fields write to local signals, and the state of the save button and
 * the answer are both drawn from these. Nothing is stored here.
 */
import { Component, computed, input, linkedSignal } from '@angular/core';
import { IonContent } from '@ionic/angular';
import { TranslatePipe } from '@ngx-translate/core';
import { FormModeDirective } from '../../../ui/form/form-mode.directive';
import { TextFieldComponent } from '../../../ui/form/text-field.component';
import { FooterButtonComponent } from '../../../ui/header/footer-button.component';
import { PopupHeaderComponent } from '../../../ui/header/popup-header.component';
import { reply } from '../../../ui/overlay/reply';

export interface Remarks {
  logistics_notes: string;
  customer_support_notes: string;
}

/** The order's remarks for the delivery and for the service desk. */
@Component({
  selector: 'add-remarks',
  imports: [
    FooterButtonComponent,
    FormModeDirective,
    IonContent,
    PopupHeaderComponent,
    TextFieldComponent,
    TranslatePipe,
  ],
  template: `
    <app-popup-header [title]="'orderDetail.remarksData.label' | translate" (closed)="reply.close()" />
    <ion-content [formMode]="editableFields()">
      <app-text-field
        [label]="'orderDetail.deliveryRemarks' | translate"
        [placeholder]="'orderDetail.remarksData.placeholders.delivery' | translate"
        [rows]="6"
        [value]="delivery()"
        (valueChange)="delivery.set($event)"
      />
      <app-text-field
        [label]="'orderDetail.servicedeskRemarks' | translate"
        [placeholder]="'orderDetail.remarksData.placeholders.serviceDesk' | translate"
        [rows]="6"
        [value]="serviceDesk()"
        (valueChange)="serviceDesk.set($event)"
      />
    </ion-content>
    <app-footer-button [text]="'common.save' | translate" [disabled]="!canSave()" (press)="save()" />
  `,
})
export class AddRemarksModal {
  readonly logistics_notes = input<string | null>();
  readonly customer_support_notes = input<string | null>();
  readonly editableFields = input(true);
  /**
   * A function and not the texts themselves, so that a call gets what the fields hold by then.
   */
  readonly reply = reply<Remarks>(() => [this.delivery(), this.serviceDesk()]);

  /**
   * Typing replaces the text, but a change of the input puts the input's own text back. Null or
   * undefined becomes an empty string, so the field has a text to show.
   */
  readonly delivery = linkedSignal(() => this.logistics_notes() ?? '');
  readonly serviceDesk = linkedSignal(() => this.customer_support_notes() ?? '');
  /**
   * One text is enough. With 'Back door' emptied and the other field blank, the button is
   * disabled; spaces alone count as text.
   */
  readonly canSave = computed(() => this.editableFields() && !!(this.delivery() || this.serviceDesk()));

  save(): Promise<void> {
    // Both keys are sent, an emptied remark as an empty string.
    return this.reply.answer({ logistics_notes: this.delivery(), customer_support_notes: this.serviceDesk() });
  }
}
