/*
 * Runs DirectOrderApprovalService against a test backend that holds four orders and one rejected
 * approval step. The device is first told that every order is in approval, so the statuses on the
 * server are news to it. One update then asks for all four while one of them answers 404. The test
 * compares the events, the toasts and the orders left in approval, and ends with a sync of the
 * steps.
 */
import { Events } from '../../core/events';
import { ApprovalStatus, ApprovalStepStatus } from '../../data/entities/visits';
import { TestFeedback } from '../../testing/feedback';
import { DirectOrderService } from '../orders/direct-order.service';
import { anOrder, startOrdering } from '../orders/testing';
import { ModelClassName } from '../common/model-classes';
import { DirectOrderApprovalService } from './direct-order-approval.service';

const { IN_APPROVAL, APPROVED, REJECTED } = ApprovalStatus;

/**
 * Turns a toast into one string of colour, key and params, so a single comparison covers wording,
 * content and order.
 */
class NotedFeedback extends TestFeedback {
  override presentI18nToast(key: string, color?: string, _closable?: boolean, _text?: string, params?: object): void {
    this.shown.push(`${color} ${key} ${JSON.stringify(params)}`);
  }
}

test('every decided order is announced, also when another one cannot be read', async () => {
  const states = { broken: APPROVED, waiting: IN_APPROVAL, rejected: REJECTED, approved: APPROVED };
  // The ids follow the order of the keys: broken 1, waiting 2, rejected 3, approved 4. The step
  // below therefore belongs to the rejected order through its approvable_id 3.
  const orders = Object.entries(states).map(([uuid, approval_status_id], index) =>
    anOrder({ uuid, id: index + 1, approval_status_id }),
  );
  const step = {
    uuid: 'step',
    id: 1,
    order: 1,
    approver_id: 2,
    type_id: 570003,
    status_id: ApprovalStepStatus.REJECTED,
    approvable_type: ModelClassName.DIRECT_ORDER,
    approvable_id: 3,
    comment: 'Too dear',
    created_at: '2024-03-01 08:00:00',
    updated_at: '2024-03-01 08:00:00',
  };
  const resources = {
    accounts: [{ uuid: 'account', id: 7, name: 'Van Dijk Verf' }],
    'direct-orders': orders,
    approvals: [step],
  };
  const { get, storeOrders, backend, feedback } = await startOrdering(resources, new NotedFeedback());
  await storeOrders(...orders.map(order => ({ ...order, approval_status_id: IN_APPROVAL })));
  const service = get(DirectOrderApprovalService);
  const changed: string[] = [];
  get(Events).subscribe('order:approval-status-updated', ({ order_uuid }) => changed.push(order_uuid));

  backend.switches.fault({ path: '*/direct-orders/broken', status: 404 });
  const asked = { orderIds: Object.keys(states), uiFeedback: true };
  await expect(service.updateOrdersInAprroval(asked)).rejects.toMatchObject({ status: 404 });
  expect(changed).toEqual(['rejected', 'approved']);
  expect(feedback.shown).toEqual([
    'warning directOrders.messages.orderRejected {"id":3,"accountName":"Van Dijk Verf","approvalRejection":"Too dear"}',
    'success directOrders.messages.orderApproved {"id":4,"accountName":"Van Dijk Verf"}',
  ]);

  const left = await get(DirectOrderService).findLocalP({ approval_status_id: IN_APPROVAL });
  // The 404 has not settled the broken order: it keeps its old status and is due again.
  expect(left.map(({ uuid }) => uuid).sort()).toEqual(['broken', 'waiting']);
  expect(await service.countInApprovalOrders()).toBe(true);
  await service.synchroniseOneWayP();
  // Only orders 1 and 2 are still in approval, so the step of order 3 is not asked for.
  expect(await service.findLocalP()).toEqual([]);
});
