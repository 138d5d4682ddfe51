/*
 * Lists accounts on top of `AccountListBase` and adds the last order, a warning about it, a phone
 * call and the start of an order. `prepareRows` looks up the last submissions of the customers
 * together and writes the results onto the account objects, where `warningOf` finds them. Opening
 * a row also tells the detail page whose account it is when a colleague's accounts are listed.
 */
import { Component, inject } from '@angular/core';
import { Router } from '@angular/router';
import { TranslatePipe } from '@ngx-translate/core';
import { callOutline, cartOutline, warning } from 'ionicons/icons';
import type { Account } from '../../data/entities/accounts';
import { PhoneDialler } from '../../platform/phone-dialler';
import { DirectOrderService } from '../../services/orders/direct-order.service';
import { SalesHeaderComponent } from '../../ui/header/sales-header.component';
import { IconComponent } from '../../ui/icon/icon.component';
import { ListPageComponent } from '../../ui/list/list-page.component';
import { SubTypeIconComponent } from '../../visits/visit/sub-type-icon.component';
import { ShowAccountsOption } from '../../visits/account-picker/account-filter';
import { StartOrderService } from '../start-order/start-order.service';
import { AccountListBase, type ListedAccount } from './account-list-base';
import { lastOrder, type LastOrder, orderWarning } from './last-order';

/**
 * The order fields are partial because `prepareRows` leaves them out for prospects, for a chosen
 * user's accounts and without the ordering permission.
 */
type Row = ListedAccount & Partial<LastOrder>;

/** The representative's accounts: who has not ordered for long, whom to call, where to start an order. */
@Component({
  selector: 'page-account-list',
  imports: [IconComponent, ListPageComponent, SalesHeaderComponent, SubTypeIconComponent, TranslatePipe],
  templateUrl: './quenta-account-list.page.html',
  styleUrl: './quenta-account-list.page.css',
})
export class QuentaAccountListPage extends AccountListBase {
  readonly icons = { call: callOutline, order: cartOutline, warning };
  readonly filters = { count: this.addedFilters, change: () => this.changeFilters() };
  /**
   * The cast is sound only behind the date check; a row without a last order gives null and so has
   * no warning.
   */
  readonly warningOf = (account: Row) => (account.last_order_date ? orderWarning(account as LastOrder) : null);
  readonly iconOf = (account: Account) => this.dataSetService.getSubTypeSfaIcon(account.ocf_account_type_3_id);

  protected override readonly followsSyncs = true;
  private readonly orderService = inject(DirectOrderService);
  private readonly startOrder = inject(StartOrderService);
  private readonly dialler = inject(PhoneDialler);
  private readonly router = inject(Router);

  async toDetail({ uuid, owner_id }: Account): Promise<void> {
    const isOfColleague = this.filterOptions().showAccounts === ShowAccountsOption.USER;
    // Angular turns the object into a matrix parameter of the last segment: account a5 of owner 8
    // opens as `/sfa-quenta/account-detail/a5;filteredUser=8`. The detail page compares that id
    // with the signed-in user and then holds back orders and contacts. An empty array adds nothing
    // to the path.
    const parameters = isOfColleague ? [{ filteredUser: owner_id }] : [];
    await this.router.navigate(['/sfa-quenta/account-detail', uuid, ...parameters]);
  }

  async startCall({ general_phone }: Account): Promise<void> {
    await this.dialler.call(general_phone);
  }

  async createDirectOrder(account: Account): Promise<void> {
    await this.startOrder.start(account);
  }

  /** Only customers of one's own are missed. */
  protected override async prepareRows(accounts: Account[]): Promise<Account[]> {
    // Both cases return the rows as they came and spare the lookup of submissions.
    if (this.filterOptions().user || !this.may().ordering_tarvik_sfa_app) return accounts;
    const customers = accounts.filter(({ is_prospect }) => !is_prospect);
    const submissions = await this.orderService.findLastSubmissions(customers.map(({ id }) => id));
    // Writes into the same objects that `accounts` holds, so returning `accounts` keeps prospects
    // and customers together in their order. For a customer without a submission, `lastOrder`
    // receives undefined.
    for (const account of customers) Object.assign(account, lastOrder(submissions.get(account.id!)));
    return accounts;
  }
}
