/*
 * Asks for the reason of a rejection and answers with the text. The text field and the `reason`
 * signal are bound both ways; while the reason is empty, the field is marked as missing and the
 * confirming button is told that something lacks.
 */
import { Component, signal } from '@angular/core';
import { TranslatePipe } from '@ngx-translate/core';
import { TextFieldComponent } from '../../ui/form/text-field.component';
import { FooterAnswersComponent } from '../../ui/header/footer-answers.component';
import { PopupHeaderComponent } from '../../ui/header/popup-header.component';
import { reply } from '../../ui/overlay/reply';

/** Asks the manager why he rejects a plan. */
@Component({
  selector: 'reject-visit-plan',
  imports: [FooterAnswersComponent, PopupHeaderComponent, TextFieldComponent, TranslatePipe],
  template: `
    <app-popup-header [title]="'visitPlanReview.message.rejectPopup.title' | translate" (closed)="reply.close()" />
    <app-text-field
      [attr.data-missing]="!reason() || null"
      [label]="'visitPlanReview.message.rejectPopup.pleaseEnterReason' | translate"
      [rows]="4"
      [(value)]="reason"
    />
    <app-footer-answers
      dangerous
      [no]="'common.buttons.cancel' | translate"
      [yes]="'common.buttons.ok' | translate"
      [lacks]="!reason()"
      (refused)="reply.close()"
      (confirmed)="reply.answer({ reason: reason() })"
    />
  `,
})
export class RejectVisitPlanComponent {
  /**
   * Passes a function rather than a value, because `reason` is initialised only on the next line
   * and its text changes while the user types.
   */
  readonly reply = reply<{ reason: string }>(() => this.reason());
  readonly reason = signal('');
}
