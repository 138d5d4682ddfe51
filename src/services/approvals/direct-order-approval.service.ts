/*
 * Fetches the approval steps of direct orders and tells the user and the rest of the app when an
 * order has been decided. The sync of steps starts from the orders that the device holds as in
 * approval. The update goes through the given orders one by one: the order service asks the
 * server, a toast follows if wanted, then an event. A rejection needs one more request, for the
 * comment of the rejected step.
 */
import { Injectable } from '@angular/core';
import type { Observable } from 'rxjs';
import { utcNow } from '../../core/dates';
import { serializeError } from '../../core/serialize-error';
import { streamOf } from '../../core/streams';
import type { DirectOrder } from '../../data/entities/orders';
import { ApprovalStatus, ApprovalStepStatus } from '../../data/entities/visits';
import type { RemoteFindParams } from '../../data/remote-params';
import { all, changedSince, equal, isIn } from '../../sync/remote-queries';
import type { Row } from '../../sync/remote-resource';
import { included } from '../common/included';
import { ModelClassName } from '../common/model-classes';
import { ApprovalService } from './approval.service';

const SECTION = 'updating-orders-in-approval';

/**
 * Shared by the sync, the lookup by order ids and the search for a rejection. Without a since the
 * steps are asked for whatever their age, which the search for a rejection relies on.
 */
const stepsOfOrders = (ids: readonly unknown[], since?: string): RemoteFindParams => ({
  query: all(
    equal('approvable_type', 'string', ModelClassName.DIRECT_ORDER),
    isIn('approvable_id', 'integer', ids),
    changedSince(since),
  ),
  appends: ['in_approval_types', 'step_number', 'status_stdlist_value'],
});

/** Approval of orders: their steps, and the news of what was decided. */
@Injectable({ providedIn: 'root' })
export class DirectOrderApprovalService extends ApprovalService {
  override readonly modelStorageKey = 'direct-orders-approvals';
  /** Until then nobody asks for news. */
  private autoSyncLock: string | null = null;

  override async getRemoteParams(since: string): Promise<RemoteFindParams> {
    const orders = await this.findOrdersInApproval();
    // An order without an id cannot be matched by approvable_id, so it is left out. When no order
    // remains, the query gets an empty list.
    const ids = orders.map(({ id }) => id).filter(id => id);
    return stepsOfOrders(ids, since);
  }

  findApprovalsForDirectOrders(orderIds: number[], since?: string): Observable<Row[]> {
    return streamOf(this.findRemoteP(stepsOfOrders(orderIds, since)));
  }

  /**
   * Reads the device only, so an order counts as in approval until its new status has been stored
   * here.
   */
  findOrdersInApproval(): Promise<DirectOrder[]> {
    return this.directOrderService.findLocalP({ deleted_at: null, approval_status_id: ApprovalStatus.IN_APPROVAL });
  }

  async countInApprovalOrders(): Promise<boolean> {
    return (await this.findOrdersInApproval()).length > 0;
  }

  checkLockAutoSyncExpired(): boolean {
    return !this.autoSyncLock || this.autoSyncLock <= utcNow();
  }

  /** One order that can't be read must not keep the news of the others from the user. */
  async updateOrdersInAprroval({
    orderIds,
    uiFeedback = false,
  }: {
    orderIds: string[];
    uiFeedback?: boolean;
  }): Promise<void> {
    this.slog('debug', { number: orderIds.length }, 'Fething for orders with in approval status.', SECTION);
    // Fetched once for all orders and outside the try: a failure here ends the call before any
    // order is asked for.
    const { headers } = await this.getRequestOptionsHeaderObject();
    const failures: unknown[] = [];
    for (const uuid of orderIds) {
      if (!this.checkLockAutoSyncExpired()) break;
      try {
        const answer = await this.directOrderService.checkForOrderApprovalStatusRemotely(uuid, headers);
        // No answer means no news: an order that still waits gives neither toast nor event.
        if (!answer) continue;
        // Awaited before the event, so the toasts keep the order of orderIds even when a rejection
        // needs its extra request.
        if (uiFeedback) await this.announce(answer.data);
        this.events.publish('order:approval-status-updated', { order_uuid: uuid });
      } catch (error) {
        // The order service may settle the error by hiding the order. Other errors are kept while
        // the loop goes on.
        if (!(await this.directOrderService.hideIfGone(uuid, error))) failures.push(error);
      }
    }
    this.autoSyncLock = null;
    // Thrown after the loop, so the later orders have had their turn. If the first and third order
    // fail, the caller gets the error of the first.
    if (failures.length) throw failures[0];
  }

  /**
   * Whatever is not APPROVED is told as a rejection, so this must be called for decided orders
   * only.
   */
  private async announce(order: Row): Promise<void> {
    const [account] = included<{ name?: string }>(order, 'account');
    const params = { id: order['id'], accountName: account?.name };
    if (order['approval_status_id'] === ApprovalStatus.APPROVED) {
      this.tell('directOrders.messages.orderApproved', 'success', params);
    } else {
      const approvalRejection = await this.findRejection(order['id'] as number);
      this.tell('directOrders.messages.orderRejected', 'warning', { ...params, approvalRejection });
    }
  }

  /** The order is stored by now and not asked for again, so the news goes out also without its reason. */
  private async findRejection(orderId: number): Promise<string> {
    try {
      const steps = await this.findRemoteP(stepsOfOrders([orderId]));
      const rejected = steps.find(step => step['status_id'] === ApprovalStepStatus.REJECTED);
      // Takes the first rejected step in the order of the answer. Without such a step, or without
      // a comment on it, the reason is an empty string.
      return (rejected?.['comment'] as string) ?? '';
    } catch (error) {
      this.slog('warn', { error: serializeError(error) }, 'The reason of the rejection cannot be read.', SECTION);
      return '';
    }
  }
}
