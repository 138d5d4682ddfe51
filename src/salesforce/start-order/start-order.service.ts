import { inject, Injectable } from '@angular/core';
import { NavController } from '@ionic/angular';
import type { Account } from '../../data/entities/accounts';
import { DirectOrderService } from '../../services/orders/direct-order.service';
import { JobQueueService } from '../../sync/job-queue/job-queue.service';

/** Starts an order of an account and opens it: `await startOrder.start(account)`. */
@Injectable({ providedIn: 'root' })
export class StartOrderService {
  private readonly orders = inject(DirectOrderService);
  private readonly jobQueue = inject(JobQueueService);
  private readonly navigation = inject(NavController);
  private isStarting = false;

  /**
   * Tells whether the order was made; a failure has been shown by then. A second tap while it is made does nothing.
   * Dialogs close themselves in `beforeOpening`, so that none stands above the order.
   */
  async start(account: Pick<Account, 'id'>, beforeOpening?: () => Promise<unknown>): Promise<boolean> {
    if (this.isStarting) return false;
    this.isStarting = true;
    try {
      const order = await this.orders.createOrder({ account });
      await this.jobQueue.dispatchSingleEntitySync(order);
      await beforeOpening?.();
      await this.navigation.navigateForward(['/sfa-quenta/order-detail', order.uuid]);
      return true;
    } catch (error) {
      await this.orders.handleErrorPricelist(error);
      return false;
    } finally {
      this.isStarting = false;
    }
  }
}
