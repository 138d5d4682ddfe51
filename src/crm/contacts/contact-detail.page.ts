/*
 * Lets a user view, edit or add one contact. Loading and saving come from the base class; this
 * class supplies the service, the messages, the event name and the joins, and fills in two things
 * the base cannot know: how an account is picked and how the full name is made up. The contact
 * passed to both methods is changed in place.
 */
import { Component, inject } from '@angular/core';
import { TranslatePipe } from '@ngx-translate/core';
import type { Contact } from '../../data/entities/accounts';
import { AccountContactService } from '../../services/accounts/account-contact.service';
import { contactJoins } from '../../services/common/joins';
import { EditPageBase } from '../../ui/base/edit-page-base';
import { CardComponent } from '../../ui/card/card.component';
import { RecordPageComponent } from '../../ui/card/record-page.component';
import { AuthorshipComponent } from '../../ui/form/authorship.component';
import { DateTimeFieldComponent } from '../../ui/form/date-time-field.component';
import { EditButtonComponent } from '../../ui/form/edit-button.component';
import { FormModeDirective } from '../../ui/form/form-mode.directive';
import { NeededDirective } from '../../ui/form/needed.directive';
import { PickFieldComponent } from '../../ui/form/pick-field.component';
import { ShownValueComponent } from '../../ui/form/shown-value.component';
import { StdListFieldComponent } from '../../ui/form/std-list-field.component';
import { TextFieldComponent } from '../../ui/form/text-field.component';
import { YesNoFieldComponent } from '../../ui/form/yes-no-field.component';
import { pickRecord } from '../../ui/pickers/record-picker.modal';
import { accountPicker } from '../../ui/pickers/record-pickers';

/**
 * The added names are joined columns for display, all optional because a contact being entered has
 * not been read with its joins.
 */
type ShownContact = Contact &
  Partial<Record<'account_name' | 'smu_value' | `${'owner' | 'created_by' | 'modified_by'}_fullname`, string>>;

/** One person at an account: shown, edited, or entered anew. */
@Component({
  selector: 'page-contact-detail',
  imports: [
    AuthorshipComponent,
    CardComponent,
    DateTimeFieldComponent,
    EditButtonComponent,
    FormModeDirective,
    NeededDirective,
    PickFieldComponent,
    RecordPageComponent,
    ShownValueComponent,
    StdListFieldComponent,
    TextFieldComponent,
    TranslatePipe,
    YesNoFieldComponent,
  ],
  templateUrl: './contact-detail.page.html',
})
export class ContactDetailPage extends EditPageBase<ShownContact> {
  protected readonly dataSetService = inject(AccountContactService);
  protected readonly messages = {
    invalid: 'contacts.message.info.validate',
    saved: 'contacts.message.info.saveSucceed',
  };
  /**
   * The contact list subscribes to this very name to reload itself, so the two have to change
   * together.
   */
  protected override readonly savedEvent = 'contact:saved';
  /**
   * The list passes its row under the same parameter name, `contact`.
   */
  protected override readonly source = { param: 'contact', joins: contactJoins };

  /**
   * Sets the name next to the id so that the page can show the picked account without reading it.
   * A picker left without a choice changes nothing.
   */
  async onAccountSelect(contact: ShownContact): Promise<void> {
    const account = await pickRecord(this.overlays, accountPicker);
    if (account) Object.assign(contact, { account_id: account.id, account_name: account.name });
    // The contact is a plain object, so assigning to it does not by itself tell Angular to draw
    // the page again.
    this.redraw();
  }

  /**
   * The full name is derived, not entered: changing Li to Lee turns Ann Li into Ann Lee. The list
   * searches and sorts by this column, so it has to be renewed before the contact is written.
   */
  protected override beforeSave(contact: Contact): void {
    contact.full_name = `${contact.first_name} ${contact.last_name}`;
  }
}
