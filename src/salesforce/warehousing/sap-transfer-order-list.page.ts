/*
 * Lists transfer orders by state, warehouse and search term, and opens the one that is tapped. The
 * filters are signals that getWhereQuery reads at the time of the query, so each change sets its
 * signal first and then reloads. A finished sync reloads as well, with the filters left as they
 * are. The warehouse is picked in a popup, whose answer comes back through the overlay.
 */
import { Component, inject, signal } from '@angular/core';
import { Router } from '@angular/router';
import { IonButton, IonButtons, IonContent, IonFooter, IonIcon, IonToolbar } from '@ionic/angular';
import { businessOutline, scanOutline } from 'ionicons/icons';
import { type SapTransferOrder, SapTransferOrderStatus } from '../../data/entities/orders';
import type { LocalRuleQuery, RuleGroup } from '../../data/sql/rule-query';
import { allOf, anyOf, is, live, where } from '../../data/sql/rules';
import { TransferOrderService } from '../../services/orders/transfer-order.service';
import { SearchListBase } from '../../ui/base/search-list-base';
import { CardComponent } from '../../ui/card/card.component';
import { PageColumnComponent } from '../../ui/card/page-column.component';
import { SalesHeaderComponent } from '../../ui/header/sales-header.component';
import { ListRowsComponent } from '../../ui/list/list-rows.component';
import { ListSearchComponent } from '../../ui/list/list-search.component';
import { DateFormatPipe } from '../../ui/pipes/date-format.pipe';
import { ALL_WAREHOUSES, SelectWarehousePopup } from './select-warehouse.popup';
import { targetQuantity } from '../../services/orders/target-quantity';

/** The goods to move between warehouses, and those that have been moved. */
@Component({
  selector: 'sap-transfer-order-list',
  imports: [
    CardComponent,
    DateFormatPipe,
    IonButton,
    IonButtons,
    IonContent,
    IonFooter,
    IonIcon,
    IonToolbar,
    ListRowsComponent,
    ListSearchComponent,
    PageColumnComponent,
    SalesHeaderComponent,
  ],
  templateUrl: './sap-transfer-order-list.page.html',
  styleUrl: './sap-transfer-order-list.page.css',
})
export class SapTransferOrderListPage extends SearchListBase<SapTransferOrder> {
  readonly filterOnUnprocessed = signal(true);
  readonly warehouseFiltering = signal('MHP');
  readonly sapTransferOrderStatus = SapTransferOrderStatus;
  readonly icons = { warehouse: businessOutline, scan: scanOutline };
  /**
   * Held as a field because a template can only call what its component has.
   */
  readonly targetQuantity = targetQuantity;
  override searchPropertyName = 'Tanum';

  protected override readonly followsSyncs = true;
  protected readonly dataSetService = inject(TransferOrderService);
  private readonly router = inject(Router);

  constructor() {
    // Pushed onto the list, not assigned, so that anything the base class has put there is kept.
    super();
    // Every download brings all items anew.
    this.subscribers.push(this.events.subscribe('sync:finished', () => void this.reload()));
  }

  /**
   * At the start this asks for live rows with status UNPROCESSED and Lgnum 'MHP', newest first.
   * Switching the state turns '=' into '!=', so every other status counts as processed, but rows
   * with a null status appear in neither list. For ALL_WAREHOUSES the warehouse rule is left out,
   * since no rule on Lgnum could stand for all.
   */
  override getWhereQuery(): LocalRuleQuery {
    const warehouse = this.warehouseFiltering();
    return {
      ...allOf(
        live(),
        where('status_id', this.filterOnUnprocessed() ? '=' : '!=', SapTransferOrderStatus.UNPROCESSED),
        ...(warehouse === ALL_WAREHOUSES ? [] : [is('Lgnum', warehouse)]),
      ),
      orderBy: { sort: 'created_at', order: 'DESC' },
    };
  }

  override getSearchTermQueryRules(): RuleGroup {
    // Finds the term anywhere in the number: ' 02 ' becomes '%02%' and matches 0022 but not 0011.
    return anyOf(where('Tanum', 'like', `%${this.searchTerm.trim()}%`));
  }

  async getTransferOrders(isToggled = false): Promise<void> {
    // Switches between open and processed items before the reload. Without the argument the list
    // is only read again.
    if (isToggled) this.filterOnUnprocessed.update(isOn => !isOn);
    await this.reload();
  }

  async openWarehouseFiltering(): Promise<void> {
    const inputs = { selectedWarehouse: this.warehouseFiltering() };
    // Closing the popup without a choice gives no answer, hence the optional access.
    const warehouse = (await this.overlays.open(SelectWarehousePopup, inputs))?.selectedWarehouse;
    // Neither a missing answer nor the warehouse already chosen is worth a new query.
    if (!warehouse || warehouse === this.warehouseFiltering()) return;
    // Has to come before the reload, which builds its query from this signal.
    this.warehouseFiltering.set(warehouse);
    await this.reload();
  }

  async toDetail({ uuid }: SapTransferOrder): Promise<void> {
    await this.router.navigate(['/warehousing/sap-transfer-order-detail', uuid]);
  }

  async startScan(): Promise<void> {
    await this.dataSetService.startScan();
  }
}
