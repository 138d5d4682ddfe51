/*
 * Lets the user edit the visit's note and pick activity types, and answers with both on
 * confirmation without storing anything itself.
 */
import { Component, input, linkedSignal, signal } from '@angular/core';
import { TranslatePipe } from '@ngx-translate/core';
import { StdListSelectComponent } from '../../ui/form/std-list-select.component';
import { TextFieldComponent } from '../../ui/form/text-field.component';
import { FooterButtonComponent } from '../../ui/header/footer-button.component';
import { PopupHeaderComponent } from '../../ui/header/popup-header.component';
import { reply } from '../../ui/overlay/reply';
import type { CheckoutAnswer } from './visit-execution.service';

/** Asks what the visit was about. */
@Component({
  selector: 'visit-checkout',
  imports: [FooterButtonComponent, PopupHeaderComponent, StdListSelectComponent, TextFieldComponent, TranslatePipe],
  templateUrl: './quenta-visit-checkout.popover.html',
})
export class QuentaVisitCheckoutPopover {
  /**
   * Both fields are declared below, so they are read inside a function and not while this one is
   * set.
   */
  readonly reply = reply<CheckoutAnswer>(() => [this.editedNote(), this.activityTypes()]);
  readonly note = input<string | null>();
  /**
   * Starts as the given note, or empty without one. A new note from outside would replace what has
   * been typed.
   */
  readonly editedNote = linkedSignal(() => this.note() ?? '');
  readonly activityTypes = signal<number[]>([]);

  confirm(): Promise<void> {
    return this.reply.answer({ activity_types: this.activityTypes(), visit_notes: this.editedNote() });
  }
}
