/*
 * Offers users in the same multi-select picker as the contacts popup, without tying them to an
 * account. The base class holds the search and the basic query, to which this class adds one rule,
 * and the picker's added event ends the popup with the chosen rows.
 */
import { Component, inject, input } from '@angular/core';
import type { User } from '../../data/entities/accounts';
import type { LocalRuleQuery } from '../../data/sql/rule-query';
import { where } from '../../data/sql/rules';
import { UserService } from '../../services/users/user.service';
import { narrowed } from '../../ui/base/list-query';
import { SearchListModalBase } from '../../ui/base/search-list-modal-base';
import { MultiPickerComponent } from '../../ui/pickers/multi-picker.component';

/** Chooses users of the app. */
@Component({
  selector: 'select-users-popup',
  imports: [MultiPickerComponent],
  template: `
    <app-multi-picker
      [list]="this"
      rowText="fullname"
      title="addAttendeesQUENTA.selectUsersPopup.label"
      placeholder="addAttendeesQUENTA.selectUsersPopup.searchUser"
      emptyText="addAttendeesQUENTA.selectUsersPopup.noUsersFound"
      buttonText="addAttendeesQUENTA.selectUsersPopup.add"
      (added)="add($event)"
      (closed)="dismiss()"
    />
  `,
})
export class SelectUsersPopup extends SearchListModalBase<User> {
  /**
   * These are values of the id column, since getWhereQuery compares them with id; a uuid would
   * match nothing.
   */
  readonly alreadySelected = input<number[]>([]);
  protected readonly dataSetService = inject(UserService);
  override searchPropertyName = 'fullname';

  override getWhereQuery(): LocalRuleQuery {
    // With alreadySelected [4], user 4 is no longer offered, so the same person cannot be picked a
    // second time.
    return narrowed(super.getWhereQuery(), where('id', 'not in', this.alreadySelected()));
  }

  async add(users: User[]): Promise<void> {
    await this.modalController.dismiss({ users });
  }
}
