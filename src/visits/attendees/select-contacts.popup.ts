/*
 * Offers the contacts of one account in a multi-select picker and returns the chosen ones as the
 * dismissal data of the modal. The component hands itself to the picker as its list, so the search
 * state and query come from the base class, and getWhereQuery narrows that query to the account.
 */
import { Component, inject, input } from '@angular/core';
import type { Contact } from '../../data/entities/accounts';
import type { LocalRuleQuery } from '../../data/sql/rule-query';
import { is, where } from '../../data/sql/rules';
import { AccountContactService } from '../../services/accounts/account-contact.service';
import { narrowed } from '../../ui/base/list-query';
import { SearchListModalBase } from '../../ui/base/search-list-modal-base';
import { MultiPickerComponent } from '../../ui/pickers/multi-picker.component';

/** Chooses contacts of one account. */
@Component({
  selector: 'select-contacts-popup',
  imports: [MultiPickerComponent],
  template: `
    <app-multi-picker
      [list]="this"
      rowText="full_name"
      title="addAttendeesQUENTA.selectContactsPopup.label"
      placeholder="addAttendeesQUENTA.selectContactsPopup.searchContact"
      emptyText="addAttendeesQUENTA.selectContactsPopup.noContactsFound"
      buttonText="addAttendeesQUENTA.selectUsersPopup.add"
      (added)="add($event)"
      (closed)="dismiss()"
    />
  `,
})
export class SelectContactsPopup extends SearchListModalBase<Contact> {
  readonly accountId = input.required<number>();
  readonly alreadySelected = input<number[]>([]);
  protected readonly dataSetService = inject(AccountContactService);
  override searchPropertyName = 'full_name';

  /** Attendees are known by the server's id, which a contact has only after its upload. */
  override getWhereQuery(): LocalRuleQuery {
    // With accountId 5 and alreadySelected [3, 8] this asks for contacts of account 5 that have an
    // id other than 3 or 8.
    return narrowed(
      super.getWhereQuery(),
      is('account_id', this.accountId()),
      where('id', 'is not', null),
      where('id', 'not in', this.alreadySelected()),
    );
  }

  async add(users: Contact[]): Promise<void> {
    // The key is users for contacts too, as in SelectUsersPopup, so whoever opens either popup
    // reads the same shape.
    await this.modalController.dismiss({ users });
  }
}
