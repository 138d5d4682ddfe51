/*
 * Shows one account with its orders, contacts and ship-to addresses, as far as permissions and
 * ownership allow. `load` reads the record through the base class first, because the lists take
 * their keys from `account()`, and starts the lists afterwards. Orders appear with their stored
 * prices and are then priced one after another, each new price being written into the rows already
 * on screen. A change of an order's approval status repeats that loading when the order is among
 * the rows.
 */
import { Component, computed, inject, signal } from '@angular/core';
import { ActivatedRoute, Router } from '@angular/router';
import { IonContent } from '@ionic/angular';
import { TranslatePipe } from '@ngx-translate/core';
import { cartOutline, documentOutline } from 'ionicons/icons';
import { firstValueFrom } from 'rxjs';
import { serializeError } from '../../core/serialize-error';
import type { Account, Address, Contact } from '../../data/entities/accounts';
import type { DirectOrder } from '../../data/entities/orders';
import type { StandardListItem } from '../../data/entities/system';
import { ApprovalStatus } from '../../data/entities/visits';
import { allOf, is, live } from '../../data/sql/rules';
import { AccountContactService } from '../../services/accounts/account-contact.service';
import { AccountService } from '../../services/accounts/account.service';
import { AddressService } from '../../services/accounts/address.service';
import type { WithJoined } from '../../services/common/joined-columns';
import { stdList } from '../../services/common/joins';
import { DirectOrderService } from '../../services/orders/direct-order.service';
import { PricelistService } from '../../services/products/pricelist.service';
import { CurrentUser } from '../../services/users/current-user';
import { ShownRecordBase } from '../../ui/base/shown-record-base';
import { LatestLoad } from '../../ui/base/latest-load';
import { FieldCardComponent } from '../../ui/card/field-card.component';
import { PageColumnComponent } from '../../ui/card/page-column.component';
import { RecordCardComponent } from '../../ui/card/record-card.component';
import { FooterButtonComponent } from '../../ui/header/footer-button.component';
import { SalesHeaderComponent } from '../../ui/header/sales-header.component';
import type { ListColumn } from '../../ui/list/list-source';
import { MemoryList } from '../../ui/list/memory-list';
import { NoticeComponent } from '../../ui/notice/notice.component';
import { permissions } from '../../ui/permissions/permissions';
import { OrderRowComponent } from '../order-list/order-row.component';
import { orderState } from '../orders/order-status';
import { StartOrderService } from '../start-order/start-order.service';
import { type AccountDetail, generalFields } from './account-fields';

/**
 * An order with its joined status, of which just the translation key is typed. `readOrders` casts
 * its result to this type, so the join there and this type have to change together.
 */
type AccountOrder = WithJoined<DirectOrder, 'status', Pick<StandardListItem, 'i18n_key'>>;

/**
 * Spread after `stdList(...)` in the joins, so that this column list wins over one the helper may
 * set.
 */
const nameOf = { columns: ['i18n_key'] };

/** One customer: what is known of him, his orders, his people and where his orders are delivered. */
@Component({
  selector: 'page-account-detail',
  imports: [
    FieldCardComponent,
    FooterButtonComponent,
    IonContent,
    NoticeComponent,
    OrderRowComponent,
    PageColumnComponent,
    RecordCardComponent,
    SalesHeaderComponent,
    TranslatePipe,
  ],
  templateUrl: './quenta-account-detail.page.html',
  styleUrl: './quenta-account-detail.page.css',
})
export class QuentaAccountDetailPage extends ShownRecordBase<Account, AccountDetail> {
  protected readonly dataSetService = inject(AccountService);
  protected readonly source = {
    path: 'uuid',
    joins: [
      { ...stdList('ocfaccounttype3', 'ocf_account_type_3_id'), ...nameOf },
      { ...stdList('store_type', 'store_type_id'), ...nameOf },
      { ...stdList('currency', 'currency_id'), ...nameOf },
    ],
  };

  readonly account = this.record;
  readonly isPriceListSynced = signal(false);
  readonly may = permissions('read_contacts', 'read_direct_orders');
  /**
   * An empty or missing part is dropped together with its dash: a record with a name but no
   * `sap_id` gives the bare name, and no record gives an empty string.
   */
  readonly title = computed(() => {
    const { name, sap_id } = this.account() ?? {};
    return [name, sap_id].filter(text => text).join(' - ');
  });
  /**
   * False until the record is there, and for prospects. `load` uses it too, so the orders of a
   * prospect are not read.
   */
  readonly canOrder = computed(() => this.may().read_direct_orders && !!this.account() && !this.account()!.is_prospect);

  /**
   * The readers of this list and the two below dereference `account()!`, so they must not run
   * before the record is there; `load` returns early without one.
   */
  readonly orders = new MemoryList<AccountOrder>(
    () => this.readOrders(),
    ({ id }) => String(id),
  );
  readonly contacts = new MemoryList<Contact>(
    () => firstValueFrom(this.contactService.findLocalAccountContacts(this.account()!.id)),
    ({ full_name }) => full_name ?? '',
  );
  readonly shipToAddresses = new MemoryList<Address>(
    () => this.addressService.getShipToAddresses({ accountId: this.account()!.id!, sapId: this.account()!.sap_id }),
    ({ address }) => address ?? '',
  );
  readonly generalFields = generalFields;
  readonly contactColumns: ListColumn<Contact>[] = [{ title: 'accountDetail.name', value: 'full_name' }];
  readonly addressColumns: ListColumn<Address>[] = [
    { title: 'accountDetail.street', value: 'street', width: 2 },
    { title: 'accountDetail.number', value: 'housenumber' },
    { title: 'accountDetail.postalCode', value: 'postalcode' },
    { title: 'accountDetail.city', value: 'city', width: 2 },
  ];
  readonly stateOf = orderState;
  readonly icons = { missing: documentOutline, order: cartOutline };

  private readonly addressService = inject(AddressService);
  private readonly contactService = inject(AccountContactService);
  private readonly orderService = inject(DirectOrderService);
  private readonly pricelistService = inject(PricelistService);
  private readonly startOrder = inject(StartOrderService);
  private readonly router = inject(Router);
  /**
   * The account list passes `filteredUser` as a matrix parameter, which Angular puts into this map
   * beside the path's own. When it is missing, `parseInt` gives NaN, `|| 0` makes that 0, and 0
   * counts as no colleague. With user 7 signed in, 8 makes `isBackupOwnerAccount` true and 7 makes
   * it false.
   */
  private readonly params = inject(ActivatedRoute).snapshot.paramMap;
  /**
   * Has to stand above `isBackupOwnerAccount`, as does `params`: field initializers run from top
   * to bottom, and that one reads both.
   */
  private readonly userId = inject(CurrentUser).user()?.id;
  /**
   * Lets a newer `loadOrders` stop an older one that is still working through its prices.
   */
  private readonly totals = new LatestLoad();
  /** A colleague's orders and people are his own affair, also while his accounts are handed over. */
  readonly isBackupOwnerAccount = ![0, this.userId].includes(
    Number.parseInt(this.params.get('filteredUser') ?? '') || 0,
  );

  constructor() {
    super();
    this.subscribers.push(
      this.events.subscribe('order:approval-status-updated', ({ order_uuid }) => {
        // Orders of other accounts are ignored, and so is an event that comes before there are
        // rows.
        if (this.orders.rows()?.some(({ uuid }) => uuid === order_uuid)) void this.loadOrders();
      }),
    );
  }

  override async load(): Promise<void> {
    // Must be awaited first: the checks and list readers below all depend on the record it loads.
    await super.load();
    this.isPriceListSynced.set(await this.pricelistService.checkIsSyncedP());
    if (!this.account()) return;
    // The lists are started without waiting, so a slow one holds up neither the others nor the end
    // of `load`.
    void this.shipToAddresses.reload();
    // The delivery addresses above are loaded for a colleague's account as well; his contacts and
    // orders are not.
    if (this.isBackupOwnerAccount) return;
    if (this.may().read_contacts) void this.contacts.reload();
    if (this.canOrder()) void this.loadOrders();
  }

  /** The orders show at once; the totals of those that can still change follow by today's prices. */
  async loadOrders(): Promise<void> {
    // Taken before the reload, so that a second call turns `isLatest()` false here even while the
    // rows are still being read.
    const isLatest = this.totals.begin();
    await this.orders.reload();
    // Walks the array as it stood after the reload. The updates below put a new array in its
    // place, which does not disturb this loop.
    for (const { uuid, account_id, approval_status_id } of this.orders.rows() ?? []) {
      // An approved order keeps the price it was stored with.
      if (approval_status_id === ApprovalStatus.APPROVED) continue;
      try {
        const price = await this.orderService.calculateTotalOrder(uuid, account_id);
        // A newer call now prices the rows itself, so this one ends altogether instead of writing
        // an outdated total over a fresh one.
        if (!isLatest()) return;
        // Builds a new array and a new object for the priced order, because a signal compares by
        // reference and would not report a price set in place. The order is found by `uuid`, not
        // by position, so a change in the rows during the wait does no harm.
        this.orders.rows.update(
          orders => orders?.map(order => (order.uuid === uuid ? { ...order, price } : order)) as AccountOrder[],
        );
      } catch (error) {
        // One failed total is logged and the loop goes on with the next order; the failed one
        // keeps the price it had.
        void this.logger.error(
          { section: 'account-detail', uuid, error: serializeError(error) },
          'No total of the order',
        );
      }
    }
  }

  async toDetail({ uuid }: DirectOrder): Promise<void> {
    await this.router.navigate(['/sfa-quenta/order-detail', uuid]);
  }

  async newOrder(): Promise<void> {
    await this.startOrder.start(this.account()!);
  }

  /**
   * Reads the live orders of this account, the most recently updated first. The conditions come
   * from `allOf` and are spread, so `orderBy` stands beside them in the same query object.
   */
  private async readOrders(): Promise<AccountOrder[]> {
    const query = {
      ...allOf(live(), is('account_id', this.account()!.id)),
      orderBy: { sort: 'updated_at', order: 'DESC' as const },
    };
    const orders = await this.orderService.findLocalWhereP(query, [{ ...stdList('status', 'status_id'), ...nameOf }]);
    return orders as AccountOrder[];
  }
}
