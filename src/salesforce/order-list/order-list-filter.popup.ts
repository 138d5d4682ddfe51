import { Component, inject, input, linkedSignal } from '@angular/core';
import { IonContent, IonIcon, IonItem, IonLabel, IonList } from '@ionic/angular';
import { TranslatePipe } from '@ngx-translate/core';
import { addCircleOutline, removeCircleOutline } from 'ionicons/icons';
import { localToday } from '../../core/dates';
import type { Account, Address } from '../../data/entities/accounts';
import { allOf, among, live } from '../../data/sql/rules';
import { AddressService } from '../../services/accounts/address.service';
import { DirectOrderService } from '../../services/orders/direct-order.service';
import { DateFieldComponent } from '../../ui/form/date-field.component';
import { FooterAnswersComponent } from '../../ui/header/footer-answers.component';
import { PopupHeaderComponent } from '../../ui/header/popup-header.component';
import { Overlays } from '../../ui/overlay/overlays.service';
import { reply } from '../../ui/overlay/reply';
import { permissions } from '../../ui/permissions/permissions';
import { SelectAccountPopup } from '../../visits/account-picker/select-account.popup';
import { SelectShipToPopup } from '../orders/select-ship-to.popup';
import { filterRules, NO_ORDER_FILTERS, type OrderFilters } from './order-filters';

/** Narrows the list of orders. Its pickers offer only what has orders. */
@Component({
  selector: 'order-list-filter',
  imports: [
    DateFieldComponent,
    FooterAnswersComponent,
    IonContent,
    IonIcon,
    IonItem,
    IonLabel,
    IonList,
    PopupHeaderComponent,
    TranslatePipe,
  ],
  templateUrl: './order-list-filter.popup.html',
})
export class OrderListFilterPopup {
  readonly accounts = input<Account[]>([]);
  readonly deliveryAddress = input<Address | null>(null);
  readonly submissionDate = input('');
  readonly reply = reply<OrderFilters>();
  readonly may = permissions('use_ship_to_accounts_tarvik_sfa_app');
  readonly chosen = linkedSignal<OrderFilters>(() => ({
    accounts: this.accounts(),
    deliveryAddress: this.deliveryAddress(),
    submissionDate: this.submissionDate(),
  }));
  readonly maxDate = localToday();
  readonly icons = { add: addCircleOutline, remove: removeCircleOutline };

  private readonly addressService = inject(AddressService);
  private readonly orderService = inject(DirectOrderService);
  private readonly overlays = inject(Overlays);

  change(filters: Partial<OrderFilters>): void {
    this.chosen.update(chosen => ({ ...chosen, ...filters }));
  }

  removeAccount({ id }: Account): void {
    this.change({ accounts: this.chosen().accounts.filter(account => account.id !== id) });
  }

  async openSelectAccounts(): Promise<void> {
    const ids = await this.findInOrders('account_id', { ...this.chosen(), accounts: [] });
    const answer = await this.overlays.open(SelectAccountPopup, {
      selectedAccounts: this.chosen().accounts.map(({ id }) => id),
      extraQuery: { query: among('id', ids) },
      selectMultiple: true,
      filterOut: 'shipTo',
    });
    if (answer?.accounts) this.change({ accounts: answer.accounts });
  }

  async openAddressModal(): Promise<void> {
    const addressIds = await this.findAddresses();
    const deliveryAddress = (await this.overlays.open(SelectShipToPopup, { addressIds }))?.address;
    if (deliveryAddress) this.change({ deliveryAddress });
  }

  reset(): Promise<void> {
    return this.reply.answer(NO_ORDER_FILTERS);
  }

  /** Where orders of that day went, or those of the accounts could go; else where any went. */
  private async findAddresses(): Promise<number[]> {
    const { accounts, submissionDate } = this.chosen();
    if (submissionDate || !accounts.length) {
      return this.findInOrders('delivery_address_id', { ...NO_ORDER_FILTERS, submissionDate });
    }
    const find = ({ id, sap_id }: Account) =>
      this.addressService.getShipToAddressIds({ accountId: id!, sapId: sap_id });
    return (await Promise.all(accounts.map(find))).flat();
  }

  /** What the orders that meet the filters name in the column. */
  private async findInOrders(column: 'account_id' | 'delivery_address_id', filters: OrderFilters): Promise<number[]> {
    const query = { ...allOf(live(), ...filterRules(filters)), selection: [column], groupBy: column };
    return (await this.orderService.findLocalWhereP(query)).flatMap(order => order[column] ?? []);
  }
}
