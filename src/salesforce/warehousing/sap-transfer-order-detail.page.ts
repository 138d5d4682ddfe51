/*
 * Shows one transfer order, found by the uuid in the route, and lets the user confirm that it was
 * moved. Confirming opens a popup that gets the work as a function and runs it once the user
 * agrees. That work hands the order to TransferOrderService and then loads the record again, so
 * the page shows its new state.
 */
import { Component, computed, inject } from '@angular/core';
import { IonButton, IonContent, IonFooter, IonIcon } from '@ionic/angular';
import { TranslatePipe } from '@ngx-translate/core';
import { arrowForward, checkmarkCircle, documentOutline, scanOutline } from 'ionicons/icons';
import { type SapTransferOrder, SapTransferOrderStatus } from '../../data/entities/orders';
import { TransferOrderService } from '../../services/orders/transfer-order.service';
import { ShownRecordBase } from '../../ui/base/shown-record-base';
import { CardComponent } from '../../ui/card/card.component';
import { PageColumnComponent } from '../../ui/card/page-column.component';
import { ShownValueComponent } from '../../ui/form/shown-value.component';
import { SalesHeaderComponent } from '../../ui/header/sales-header.component';
import { NoticeComponent } from '../../ui/notice/notice.component';
import { DateFormatPipe } from '../../ui/pipes/date-format.pipe';
import { DefaultPipe } from '../../ui/pipes/default.pipe';
import { SpinnerPopup } from './spinner.popup';
import { targetQuantity } from '../../services/orders/target-quantity';

/** One item to move, from where to where, and its confirmation. */
@Component({
  selector: 'sap-transfer-order-detail',
  imports: [
    CardComponent,
    DateFormatPipe,
    DefaultPipe,
    IonButton,
    IonContent,
    IonFooter,
    IonIcon,
    NoticeComponent,
    PageColumnComponent,
    SalesHeaderComponent,
    ShownValueComponent,
    TranslatePipe,
  ],
  templateUrl: './sap-transfer-order-detail.page.html',
  styleUrl: './sap-transfer-order-detail.page.css',
})
export class SapTransferOrderDetailPage extends ShownRecordBase<SapTransferOrder> {
  protected readonly dataSetService = inject(TransferOrderService);
  /**
   * Must match the parameter name in the route, which ends in `:uuid`.
   */
  protected readonly source = { path: 'uuid' };

  readonly transferOrder = this.record;
  /**
   * Computed lazily, so nothing happens until it is read. The record has to be there by then, as
   * targetQuantity gets it without a check.
   */
  readonly quantity = computed(() => targetQuantity(this.transferOrder()!));
  readonly transferOrderStatus = SapTransferOrderStatus;
  readonly icons = { arrowForward, checkmarkCircle, documentOutline, scanOutline };

  async onConfirm(): Promise<void> {
    // The arrow function keeps `this` bound to the page and leaves the start to the popup. Closing
    // the popup doesn't stop work that has begun.
    await this.overlays.open(SpinnerPopup, { process: () => this.process() }, 'bottom-popup');
  }

  async startScan(): Promise<void> {
    await this.dataSetService.startScan();
  }

  private async process(): Promise<void> {
    const stored = await this.dataSetService.startProcessing(this.transferOrder()!);
    // Reported as successful only if startProcessing returns a truthy value. The reload below
    // follows in both cases.
    if (stored) await this.dataSetService.handleConfirmResponse({ successful: true });
    await this.load();
  }
}
