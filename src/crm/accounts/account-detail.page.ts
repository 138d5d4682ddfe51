import { Component, inject, viewChild } from '@angular/core';
import { AccountService } from '../../services/accounts/account.service';
import { accountJoins } from '../../services/common/joins';
import { ShownRecordBase } from '../../ui/base/shown-record-base';
import { FieldCardComponent } from '../../ui/card/field-card.component';
import { RecordPageComponent } from '../../ui/card/record-page.component';
import { permissions } from '../../ui/permissions/permissions';
import { generalFields, outletFields, salesFields, type ShownAccount, statusFields } from './account-fields';
import { AccountListsComponent } from './account-lists.component';

/** All that the user may know of one customer. */
@Component({
  selector: 'page-account-detail',
  imports: [AccountListsComponent, FieldCardComponent, RecordPageComponent],
  templateUrl: './account-detail.page.html',
  styles: `
    /* Thirty short values: phones show two in a row. */
    @media (max-width: 767px) {
      app-field-card {
        --app-field-width: 16ch;
      }
    }
  `,
})
export class AccountDetailPage extends ShownRecordBase<ShownAccount> {
  protected readonly dataSetService = inject(AccountService);
  protected readonly source = { param: 'account', joins: accountJoins };

  readonly fields = { general: generalFields, sales: salesFields, status: statusFields, outlet: outletFields };
  readonly may = permissions(
    'show_account_sales_details_on_account_details_page_brisco_app',
    'show_account_status_on_account_detail_page_brisco_app',
    'show_outlet_details_on_account_detail_page_brisco_app',
  );

  private readonly lists = viewChild(AccountListsComponent);

  /** The first time the lists fill themselves. */
  override ionViewWillEnter(): void {
    super.ionViewWillEnter();
    this.lists()?.reload();
  }
}
