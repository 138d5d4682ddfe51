/*
 * Lists accounts with their texts and opens the tapped one on the detail page. The page passes
 * itself to the list component as the source of rows, while the inherited list code works with the
 * service, joins and query that are set here. A picked row comes back through navigateToAccount,
 * which sends the record along in the query parameters.
 */
import { Component, inject } from '@angular/core';
import { Router } from '@angular/router';
import type { Account } from '../../data/entities/accounts';
import { ApprovalStatus } from '../../data/entities/visits';
import { allOf, live } from '../../data/sql/rules';
import { AccountService } from '../../services/accounts/account.service';
import { accountJoins } from '../../services/common/joins';
import { recordParams } from '../../ui/base/record-param';
import { SearchListBase } from '../../ui/base/search-list-base';
import { ListPageComponent } from '../../ui/list/list-page.component';
import type { ListColumn } from '../../ui/list/list-source';
import { industryOf, type ShownAccount } from './account-fields';

const approvalColors: Record<number, string> = {
  [ApprovalStatus.APPROVED]: 'success',
  [ApprovalStatus.IN_APPROVAL]: 'warning',
  [ApprovalStatus.REJECTED]: 'danger',
};

/** The customers on the device. */
@Component({
  selector: 'page-accounts',
  imports: [ListPageComponent],
  template: `
    <app-list-page
      [list]="this"
      title="accounts.label"
      emptyText="accounts.message.info.noAccounts"
      loadingText="accounts.message.info.loadingMore"
      [columns]="columns"
      (picked)="navigateToAccount($event)"
    />
  `,
})
export class AccountsPage extends SearchListBase<Account, ShownAccount> {
  /**
   * A value is either the name of a field or a function of the row, as with industryOf.
   */
  readonly columns: ListColumn<ShownAccount>[] = [
    { title: 'accounts.labels.name', value: 'name', width: 2.6 },
    { title: 'accounts.labels.type', value: 'account_type_value', width: 1.3, tabletOnly: true },
    { title: 'accounts.labels.subtype', value: 'subtype_value', tabletOnly: true },
    { title: 'accounts.labels.industry', value: industryOf, width: 1.8, tabletOnly: true },
    { title: 'accounts.labels.status', value: 'status_value' },
    {
      title: 'accounts.labels.approvalStatus',
      value: 'approval_status_value',
      width: 2,
      // The arrow function keeps "this" bound to the page when the list component calls it with a
      // row.
      badge: ({ approval_status_id }) => this.getApprovalStatusColor(approval_status_id),
    },
    { title: 'accounts.labels.generalPhone', value: 'general_phone', width: 2 },
    { title: 'accounts.labels.generalEmail', value: 'general_email', width: 2.4, tabletOnly: true },
  ];

  protected readonly dataSetService = inject(AccountService);
  protected override readonly followsSyncs = true;
  private readonly router = inject(Router);
  /**
   * The joins bring the texts that the columns show, such as approval_status_value, for which the
   * account itself holds only an id.
   */
  override relations = accountJoins;
  /**
   * Grouping by id keeps an account to one row if a join matches it more than once.
   */
  override whereQuery = { ...allOf(live()), orderBy: { sort: 'name' }, groupBy: 'id' };

  getApprovalStatusColor(status: number): string {
    // A status without an entry, or none at all, falls through to "secondary": IN_APPROVAL gives
    // "warning", IN_CANCELATION "secondary".
    return approvalColors[status] ?? 'secondary';
  }

  async navigateToAccount(account: ShownAccount): Promise<void> {
    await this.router.navigate(['/accounts/detail'], { queryParams: recordParams('account', account) });
  }
}
