import { Injectable, inject } from '@angular/core';
import { Events } from '../../core/events';
import { Feedback } from '../../core/feedback';
import type { DirectOrder } from '../../data/entities/orders';
import { ApprovalStatus } from '../../data/entities/visits';
import { ApprovalService } from '../../services/approvals/approval.service';
import { DirectOrderProductService } from '../../services/orders/direct-order-product.service';
import { DirectOrderService } from '../../services/orders/direct-order.service';
import { findOnServer } from '../../sync/find-on-server';
import type { JobOutcome } from '../../sync/job-queue/job-request';
import { all, equal } from '../../sync/remote-queries';
import type { Row } from '../../sync/remote-resource';
import { uploadAll } from '../../sync/upload-all';
import { SyncType } from '../sync-info';
import type { SingleEntitySyncOptions } from './single-entity-options';

interface DirectOrderOptions extends SingleEntitySyncOptions {
  syncProducts?: boolean;
}

const { OPEN, IN_APPROVAL, APPROVED, IN_CANCELATION } = ApprovalStatus;
/** The server rounds in its own way. */
const LEAST_DIFFERENCE = 0.1;
const SUBMITTED: number[] = [IN_APPROVAL, APPROVED, IN_CANCELATION];

@Injectable({ providedIn: 'root' })
export class DirectOrderUploadService {
  private readonly orderService = inject(DirectOrderService);
  private readonly lineService = inject(DirectOrderProductService);
  private readonly approvalService = inject(ApprovalService);
  private readonly events = inject(Events);
  private readonly feedback = inject(Feedback);

  async singleEntitySyncDirectOrder(order: DirectOrder, options: DirectOrderOptions = {}): Promise<JobOutcome | void> {
    const { uuid } = order;
    if (order.request_cancellation) return this.orderService.cancelOrder(order);
    const server = await this.readDraft(order);
    if (server && SUBMITTED.includes(server['approval_status_id'] as number)) {
      await this.takeOver(server);
      // The answer to a request of this device may only have been lost.
      if (!order.request_approval) {
        this.feedback.presentI18nToast('orderDetail.message.warning.orderNotOpen', 'warning');
      }
      return { refused: true };
    }
    const isChangedElsewhere = !!server && String(server['updated_at']) > (order.synced_at ?? '');
    // First of all: were its lines to fail, the next try would no longer know of the colleague.
    const isRecounted = isChangedElsewhere && !order.deleted_at && !order.request_approval;
    const counted = isRecounted ? await this.countAnew(uuid) : null;
    await this.orderService.singleEntitySync(counted ?? order, options);
    // Its lines have gone with it.
    if (order.deleted_at) return;
    if (order.request_approval) return this.requestApproval(order, isChangedElsewhere, options);
    // A colleague has deleted it, and its lines with it.
    if (server === null) return this.lineService.syncLocalAndRemote(order);
    if (options.syncProducts === false) return;
    const lines = await this.lineService.findLocalP({ direct_order_uuid: uuid });
    await uploadAll(lines, async line => void (await this.lineService.singleEntitySync(line)));
  }

  /**
   * Two people have changed lines of one draft: neither of their totals counts the changes of both. The colleague's lines
   * are stored with it, else submitting would put the old ones back under the new total.
   */
  private async countAnew(uuid: string): Promise<DirectOrder | null | undefined> {
    const rows = await this.lineService.findRemoteP({ query: all(equal('direct_order_uuid', 'integer', uuid)) });
    await this.lineService.storeFromServer(rows);
    await this.lineService.removeUnlistedBelow('direct_order_uuid', [uuid]);
    const lines = await this.lineService.findLocalP({ direct_order_uuid: uuid, deleted_at: null });
    const price = Number(lines.reduce((sum, { total_price }) => sum + total_price, 0).toFixed(2));
    const order = await this.orderService.findOneLocalP({ uuid });
    if (!order || Math.abs(Number(order.price) - price) < LEAST_DIFFERENCE) return order;
    return this.orderService.updateLocal(uuid, { price });
  }

  /**
   * The server's copy of a draft, null when it is gone. What was changed here must not reach one that was submitted
   * elsewhere.
   */
  private async readDraft({ id, uuid, approval_status_id }: DirectOrder): Promise<Row | null | undefined> {
    if (!id || approval_status_id !== OPEN) return undefined;
    return findOnServer(this.orderService, { uuid });
  }

  private async takeOver(order: Row): Promise<void> {
    const lines = await this.lineService.findRemoteP({ query: all(equal('direct_order_uuid', 'integer', order.uuid)) });
    const known = new Set(lines.map(({ uuid }) => uuid));
    const local = await this.lineService.findLocalP({ direct_order_uuid: order.uuid });
    await this.lineService.deleteLocalP(local.filter(({ uuid }) => !known.has(uuid)));
    await this.lineService.storeFromServer(lines, { guarded: false });
    await this.orderService.storeFromServer([{ ...order, request_approval: 0 }], { guarded: false });
    this.events.publish('order:approval-status-updated', { order_uuid: order.uuid });
  }

  /** A refused request stays: the order's next job asks again. */
  private async requestApproval(
    order: DirectOrder,
    isChangedElsewhere: boolean,
    options: DirectOrderOptions,
  ): Promise<JobOutcome> {
    await this.orderService.syncLocalAndRemote(order, options);
    await this.lineService.syncLocalAndRemote(order);
    const counted = isChangedElsewhere ? await this.countAnew(order.uuid) : null;
    if (counted) await this.orderService.singleEntitySync(counted);
    const refused = await this.approvalService.synchroniseDirectOrderApprovals({
      directOrderUuid: order.uuid,
      logSection: SyncType.SINGLE_ENTITY,
      options: { showUiFeedback: true },
    });
    return { refused: refused.length > 0 };
  }
}
