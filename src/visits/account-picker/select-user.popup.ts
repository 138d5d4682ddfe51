/*
 * Shows a searchable list of users and answers with the one that was tapped last. The signed-in
 * user is loaded in prepareQuery, since the query itself is built synchronously and may need that
 * id to limit the list to direct reports. Tapping a row just replaces the selection; the caller
 * hears of it when the button confirms it.
 */
import { Component, inject, input, signal } from '@angular/core';
import { TranslatePipe } from '@ngx-translate/core';
import type { User } from '../../data/entities/accounts';
import type { LocalRuleQuery } from '../../data/sql/rule-query';
import { among, is } from '../../data/sql/rules';
import { AuthService } from '../../services/users/auth.service';
import { UserService } from '../../services/users/user.service';
import { SearchListModalBase } from '../../ui/base/search-list-modal-base';
import { FooterButtonComponent } from '../../ui/header/footer-button.component';
import { reply } from '../../ui/overlay/reply';
import { TickPickerComponent } from '../../ui/pickers/tick-picker.component';

export interface UserChoice {
  /** Without any field when nobody was chosen. */
  selectedUser: Partial<User>;
}

/** Picks one user. */
@Component({
  selector: 'select-user-popup',
  imports: [FooterButtonComponent, TickPickerComponent, TranslatePipe],
  template: `
    <app-tick-picker
      [list]="this"
      [title]="'addAttendeesQUENTA.selectUserPopup.label' | translate"
      searchText="addAttendeesQUENTA.selectUsersPopup.searchUser"
      emptyText="addAttendeesQUENTA.selectUsersPopup.noUsersFound"
      rowText="fullname"
      [isTicked]="isTicked"
      (picked)="onItemSelect($event)"
      (closed)="reply.close()"
    >
      <ng-template let-user>
        {{ user.fullname }}
        <small>{{ user.email }}</small>
      </ng-template>
      <app-footer-button [text]="'addAttendeesQUENTA.selectUsersPopup.add' | translate" (press)="add()" />
    </app-tick-picker>
  `,
  styles: `
    small {
      display: block;
      color: var(--app-text-muted);
    }
  `,
})
export class SelectUserPopup extends SearchListModalBase<User> {
  readonly reply = reply<UserChoice>();
  /**
   * An empty list means no restriction, not an empty result.
   */
  readonly userIds = input<number[]>([]);
  /** Only those who report to the signed-in user. */
  readonly myManagerUsers = input(false);
  /**
   * Holds an empty object rather than null before a choice, so its id is undefined and matches no
   * user whose id is a number or null.
   */
  readonly selectedUser = signal<Partial<User>>({});
  readonly isTicked = ({ id }: User): boolean => id === this.selectedUser().id;
  override searchPropertyName = 'fullname';

  protected readonly dataSetService = inject(UserService);
  private readonly authService = inject(AuthService);
  private user?: User | null;

  override getWhereQuery(): LocalRuleQuery {
    const query = super.getWhereQuery();
    // Without a signed-in user the manager is compared with 0, so the restriction stays in the
    // query instead of silently widening the list.
    const reports = this.myManagerUsers() ? [is('manager_id', this.user?.id ?? 0)] : [];
    const named = this.userIds().length ? [among('id', this.userIds())] : [];
    return { ...query, rules: [...query.rules, ...reports, ...named] };
  }

  onItemSelect(user: User): void {
    // Replaces the former choice; a second tap on the same user does not take it back.
    this.selectedUser.set(user);
  }

  async add(): Promise<void> {
    // The button also answers without a choice, and then the caller gets an empty object as the
    // user.
    await this.reply.answer({ selectedUser: this.selectedUser() });
  }

  protected override async prepareQuery(): Promise<void> {
    // Kept in a field because getWhereQuery cannot wait for a promise.
    this.user = await this.authService.getAuthenticatedUserP();
  }
}
