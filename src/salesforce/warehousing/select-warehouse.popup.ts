/*
 * Lets the user tick one warehouse and answers with it only when Select is pressed. A tap on a row
 * changes just the popup's own choice, so closing it leaves the caller's filter alone. The rows
 * are the warehouses from TransferOrderService, with an entry for all of them on top.
 */
import { Component, inject, input, linkedSignal } from '@angular/core';
import { TransferOrderService } from '../../services/orders/transfer-order.service';
import { FooterButtonComponent } from '../../ui/header/footer-button.component';
import { MemoryList } from '../../ui/list/memory-list';
import { reply } from '../../ui/overlay/reply';
import { TickPickerComponent } from '../../ui/pickers/tick-picker.component';

/**
 * Serves as a row, as the default choice and as the value by which the list page knows to leave
 * out its warehouse rule.
 */
export const ALL_WAREHOUSES = 'All';

interface Warehouse {
  /**
   * Holds the warehouse code itself, such as 'MHP', or ALL_WAREHOUSES.
   */
  uuid: string;
}

/** Picks the warehouse whose items are listed. */
@Component({
  selector: 'select-warehouse-popup',
  imports: [FooterButtonComponent, TickPickerComponent],
  template: `
    <app-tick-picker
      [list]="list"
      title="Select Warehouse"
      searchText="Search..."
      emptyText="No warehouses found"
      rowText="uuid"
      [isTicked]="isTicked"
      (picked)="chosen.set($event.uuid)"
      (closed)="reply.close()"
    >
      <app-footer-button text="Select" (press)="reply.answer({ selectedWarehouse: chosen() })" />
    </app-tick-picker>
  `,
})
export class SelectWarehousePopup {
  readonly selectedWarehouse = input(ALL_WAREHOUSES);
  readonly reply = reply<{ selectedWarehouse: string }>();
  /**
   * Starts from the input and follows it if it changes, yet can be set by a tap in between.
   */
  readonly chosen = linkedSignal(() => this.selectedWarehouse());
  readonly isTicked = ({ uuid }: Warehouse): boolean => uuid === this.chosen();

  private readonly transferOrderService = inject(TransferOrderService);
  /**
   * The loader is a function, so the warehouses are read on reload and not when the popup is
   * created.
   */
  readonly list = new MemoryList<Warehouse>(
    async () => [ALL_WAREHOUSES, ...(await this.transferOrderService.getAllWarehouses())].map(uuid => ({ uuid })),
    ({ uuid }) => uuid,
  );

  ionViewWillEnter(): void {
    void this.list.reload();
  }
}
