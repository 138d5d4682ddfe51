import { Component, inject, input } from '@angular/core';
import type { Account } from '../../data/entities/accounts';
import type { LocalRuleQuery, Rule, RuleGroup } from '../../data/sql/rule-query';
import { AccountService } from '../../services/accounts/account.service';
import { SearchListModalBase } from '../base/search-list-modal-base';
import { reply } from '../overlay/reply';
import { PickerComponent } from './picker.component';

export interface AccountPickResult {
  account_name: string;
  account_id: number | null;
  account_uuid: string;
}

@Component({
  selector: 'page-account-select-list-modal',
  imports: [PickerComponent],
  template: `
    <app-picker
      [list]="this"
      title="accounts.label"
      rowText="name"
      loadingText="accounts.message.info.loadingMore"
      (picked)="onAccountSelect($event)"
      (closed)="reply.close()"
    />
  `,
})
export class AccountSelectListModalPage extends SearchListModalBase<Account> {
  readonly reply = reply<AccountPickResult>();
  /** What the listed accounts must meet besides. */
  readonly extraQuery = input<(Rule | RuleGroup)[]>([]);
  protected readonly dataSetService = inject(AccountService);

  override getWhereQuery(): LocalRuleQuery {
    const query = super.getWhereQuery();
    return { ...query, rules: [...this.extraQuery(), ...query.rules] };
  }

  onAccountSelect({ name, id, uuid }: Account): Promise<void> {
    return this.reply.answer({ account_name: name, account_id: id, account_uuid: uuid });
  }
}
