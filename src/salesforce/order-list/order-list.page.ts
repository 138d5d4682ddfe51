/*
 * Lists the orders on the device under tabs, narrowed by filters the user picks in a popup. The
 * chosen tab and the filters are kept as state, and getWhereQuery turns both into rules each time
 * the base class loads the list. Handlers therefore change that state first and reload afterwards.
 * Before a query, prepareQuery counts the orders in cancellation, and the computed tabs follow
 * from that count and the user's permissions. Joined columns supply the account, address, status
 * and currency shown with an order.
 */
import { Component, computed, inject, signal } from '@angular/core';
import { Router } from '@angular/router';
import { IonContent, IonFooter } from '@ionic/angular';
import { TranslatePipe } from '@ngx-translate/core';
import { barChartOutline, cartOutline } from 'ionicons/icons';
import type { Account, Address } from '../../data/entities/accounts';
import type { DirectOrder } from '../../data/entities/orders';
import type { StandardListItem } from '../../data/entities/system';
import type { LeftJoinSpec, LocalRuleQuery } from '../../data/sql/rule-query';
import { allOf, is, live } from '../../data/sql/rules';
import type { WithJoined } from '../../services/common/joined-columns';
import { related, stdList } from '../../services/common/joins';
import { DirectOrderService } from '../../services/orders/direct-order.service';
import { SearchListBase } from '../../ui/base/search-list-base';
import { CardComponent } from '../../ui/card/card.component';
import { PageColumnComponent } from '../../ui/card/page-column.component';
import { FooterActionComponent } from '../../ui/header/footer-action.component';
import { SalesHeaderComponent } from '../../ui/header/sales-header.component';
import { TabBarComponent } from '../../ui/header/tab-bar.component';
import { ListFilters } from '../../ui/list/list-filters';
import { ListRowsComponent } from '../../ui/list/list-rows.component';
import { permissions } from '../../ui/permissions/permissions';
import { NewOrderModal } from '../accounts/new-order.modal';
import { orderState } from '../orders/order-status';
import { filterRules, NO_ORDER_FILTERS, type OrderFilters } from './order-filters';
import { OrderListFilterPopup } from './order-list-filter.popup';
import { OrderRowComponent } from './order-row.component';
import { orderTabs, TAB, tabRules } from './order-tabs';
import { FilterButtonComponent } from '../../ui/list/filter-button.component';

/**
 * The shape of a row once JOINS has been applied. The two are written separately, so a column
 * added to or taken from one has to be changed in the other as well.
 */
type ListedOrder = WithJoined<DirectOrder, 'account', Pick<Account, 'name' | 'sap_id' | 'external_id'>> &
  WithJoined<object, 'address', Pick<Address, 'street' | 'housenumber' | 'city'>> &
  WithJoined<object, 'status' | 'currency', Pick<StandardListItem, 'i18n_key'>>;

/**
 * These are left joins, so an order without an account or delivery address still appears, with
 * those columns empty. The currency is reached through the account alias, so its join has to stay
 * after the one that defines that alias.
 */
const JOINS: LeftJoinSpec[] = [
  { ...related('accounts', 'account', 'account_id'), columns: ['name', 'sap_id', 'external_id'] },
  { ...stdList('status', 'status_id'), columns: ['i18n_key'] },
  { ...related('addresses', 'address', 'delivery_address_id'), columns: ['street', 'housenumber', 'city'] },
  { ...stdList('currency', 'account.currency_id'), columns: ['i18n_key'] },
];

/** All orders on the device, the latest change first. */
@Component({
  selector: 'order-list',
  imports: [
    CardComponent,
    FilterButtonComponent,
    FooterActionComponent,
    IonContent,
    IonFooter,
    ListRowsComponent,
    OrderRowComponent,
    PageColumnComponent,
    SalesHeaderComponent,
    TabBarComponent,
    TranslatePipe,
  ],
  templateUrl: './order-list.page.html',
  styles: `
    app-filter-button {
      margin: var(--app-space-3) var(--app-space-4) var(--app-space-2);
    }

    p {
      display: flex;
      flex-wrap: wrap;
      gap: 0 var(--app-space-3);
      margin: 2px 0 0;
      color: var(--app-text-muted);
    }
  `,
})
export class OrderListPage extends SearchListBase<DirectOrder, ListedOrder> {
  /**
   * Holds one of the numbers in TAB. tabRules chooses the conditions of the query by it.
   */
  readonly tabValue = signal<number>(TAB.all);
  /**
   * The function gets the filters now in force and hands them to the popup, so the user goes on
   * from the earlier choice instead of starting empty.
   */
  readonly filters = new ListFilters<OrderFilters>(NO_ORDER_FILTERS, filters =>
    this.overlays.open(OrderListFilterPopup, filters),
  );
  readonly may = permissions(
    'order_integration_email_direct_orders',
    'order_integration_sap_direct_orders',
    'account_show_sap_id_tarvik_sfa_app',
    'account_show_external_id_tarvik_sfa_app',
  );
  /**
   * Set by prepareQuery. It starts as false, so the extra tab is absent until the first count is
   * done.
   */
  readonly hasCancellations = signal(false);
  /**
   * Recomputed when a permission or the count changes. Without either of the two integration
   * permissions the result is empty and the page has no tabs.
   */
  readonly tabs = computed(() =>
    orderTabs({
      isByEmail: this.may().order_integration_email_direct_orders,
      isBySap: this.may().order_integration_sap_direct_orders,
      hasCancellations: this.hasCancellations(),
    }),
  );
  readonly icons = { dashboard: barChartOutline, order: cartOutline };
  readonly stateOf = orderState;

  override relations = JOINS;
  protected override readonly followsSyncs = true;
  protected readonly dataSetService = inject(DirectOrderService);
  private readonly router = inject(Router);

  constructor() {
    super();
    // An approval can move an order to another tab: a draft that gets approved has to leave the
    // Draft list while it is open. The handler does not wait for the refresh, hence the void.
    this.subscribers.push(this.events.subscribe('order:approval-status-updated', () => void this.refresh()));
  }

  /**
   * The rules of the tab and of the filters are joined by "and" with live(), so a filter can only
   * narrow what the tab shows. With TAB.all and no filters only live() restricts the list.
   * Grouping by uuid keeps an order to one row whatever the joins yield.
   */
  override getWhereQuery(): LocalRuleQuery {
    // Needed because the approved tab stands for different orders when they go out by e-mail.
    const isByEmail = this.may().order_integration_email_direct_orders;
    return {
      ...allOf(live(), ...tabRules(this.tabValue(), isByEmail), ...filterRules(this.filters.values())),
      orderBy: { sort: 'updated_at', order: 'DESC' },
      groupBy: 'uuid',
    };
  }

  /**
   * Both the tab and the filters must be set before the reload, as the query is built from them.
   * The filters do not carry over: an account picked under Draft no longer applies once Submitted
   * is chosen.
   */
  async changeFilter(tab: number): Promise<void> {
    this.tabValue.set(tab);
    this.filters.clear();
    await this.reload();
  }

  /**
   * Waits until the popup is done, since the query needs the new filters. The outcome is not
   * looked at, so the list is also read again when nothing was changed.
   */
  async openOrderListFilters(): Promise<void> {
    await this.filters.change();
    await this.reload();
  }

  async newOrder(): Promise<void> {
    await this.overlays.open(NewOrderModal);
  }

  async toDashboard(): Promise<void> {
    await this.router.navigate(['/sfa-quenta/order-dashboard']);
  }

  /**
   * Uses the uuid and not the id, which can be empty: the row component allows for an order
   * without one.
   */
  async toDetail({ uuid }: DirectOrder): Promise<void> {
    await this.router.navigate(['/sfa-quenta/order-detail', uuid]);
  }

  protected override async prepareQuery(): Promise<void> {
    // Asks for the approval status alone, without the chosen tab or filters. Otherwise the tab of
    // cancellations would vanish as soon as the user narrowed the list to other orders.
    const count = await this.dataSetService.countWhereP(allOf(is('approval_status_id', TAB.inCancellation)));
    this.hasCancellations.set(count > 0);
  }
}
