import { Injectable, inject } from '@angular/core';
import type { DirectOrder } from '../../data/entities/orders';
import { ApprovalService } from '../../services/approvals/approval.service';
import { DirectOrderProductService } from '../../services/orders/direct-order-product.service';
import { DirectOrderService } from '../../services/orders/direct-order.service';
import type { JobOutcome } from '../../sync/job-queue/job-request';
import { uploadAll } from '../../sync/upload-all';
import { SyncType } from '../sync-info';
import type { SingleEntitySyncOptions } from './single-entity-options';

interface DirectOrderOptions extends SingleEntitySyncOptions {
  syncProducts?: boolean;
}

@Injectable({ providedIn: 'root' })
export class DirectOrderUploadService {
  private readonly orderService = inject(DirectOrderService);
  private readonly lineService = inject(DirectOrderProductService);
  private readonly approvalService = inject(ApprovalService);

  async singleEntitySyncDirectOrder(order: DirectOrder, options: DirectOrderOptions = {}): Promise<JobOutcome | void> {
    const { uuid } = order;
    if (order.request_cancellation) return this.orderService.cancelOrder(order);
    await this.orderService.singleEntitySync(order, options);
    // Its lines have gone with it.
    if (order.deleted_at) return;
    if (order.request_approval) return this.requestApproval(order, options);
    if (options.syncProducts === false) return;
    const lines = await this.lineService.findLocalP({ direct_order_uuid: uuid });
    await uploadAll(lines, async line => void (await this.lineService.singleEntitySync(line)));
  }

  /** A refused request stays: the order's next job asks again. */
  private async requestApproval(order: DirectOrder, options: DirectOrderOptions): Promise<JobOutcome> {
    await this.orderService.syncLocalAndRemote(order, options);
    await this.lineService.syncLocalAndRemote(order);
    const refused = await this.approvalService.synchroniseDirectOrderApprovals({
      directOrderUuid: order.uuid,
      logSection: SyncType.SINGLE_ENTITY,
      options: { showUiFeedback: true },
    });
    return { refused: refused.length > 0 };
  }
}
