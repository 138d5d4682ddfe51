/*
 * Plays the approval of orders and reports through a demo app and its server, from the first
 * upload to decision, refusal, cancellation and removal. The background jobs do the work;
 * `switches` changes rows on the server or makes a request fail, and the tests compare the row on
 * the device, the writes sent and the messages shown. Reading writes or messages also empties
 * them, so an expectation covers what happened since the last reading and the order of the calls
 * matters.
 */
import { Events } from '../../core/events';
import { type DirectOrder } from '../../data/entities/orders';
import { SpecificationAttachmentType } from '../../data/entities/tasks';
import { ApprovalStatus } from '../../data/entities/visits';
import { AccountService } from '../../services/accounts/account.service';
import { DirectOrderApprovalService } from '../../services/approvals/direct-order-approval.service';
import { DirectOrderProductService } from '../../services/orders/direct-order-product.service';
import { DirectOrderService } from '../../services/orders/direct-order.service';
import { SpecificationReportService } from '../../services/specifications/reports/specification-report.service';
import { startDemo } from '../testing';

vi.setConfig({ testTimeout: 60_000 });

const { OPEN, IN_APPROVAL, APPROVED, REJECTED, IN_CANCELATION } = ApprovalStatus;

/** A representative with an order of two lines that has never left his device. */
async function startOrdering() {
  const rep = await startDemo('sfa', 'khoa');
  await rep.sync.synchroniseP();
  const orders = rep.get(DirectOrderService);
  const [account] = await rep.get(AccountService).findLocalP();
  const { uuid } = await orders.createOrder({ account });
  const line = { direct_order_uuid: uuid, quantity: 3, price: 10, pricing_rule_discount_percentage: 0 };
  const discounts = { user_discount_percentage: 0, total_discount_percentage: 0 };
  const lines = [1, 2].map(product_id => ({ ...line, ...discounts, product_id }));
  await rep.get(DirectOrderProductService).upsertLocalP(lines);
  rep.writes();
  const read = async () => (await orders.findOneLocalP({ uuid }))!;
  // The job is given just the table and the uuid, so the flags have to be in the local row before
  // it starts. Its outcome is handed back, such as `{ refused: true }`.
  const upload = async (flags: Partial<DirectOrder> = {}) => {
    await orders.updateLocal(uuid, flags);
    return rep.jobs.singleEntitySync({ table: 'direct_orders', uuid });
  };
  // Changes the row on the server alone; the device keeps its old status until a job or a
  // synchronisation asks.
  const decide = (approval_status_id: number) =>
    rep.switches.put({ resource: 'direct-orders', rows: [{ uuid, approval_status_id }] });
  return { rep, uuid, read, upload, decide, told: () => rep.feedback.shown.splice(0) };
}

test('an order is asked for with its lines, approved, and cancelled', async () => {
  const { rep, uuid, read, upload, decide, told } = await startOrdering();
  // The flag is a request, not a state: once the server has taken it, the status is `IN_APPROVAL`
  // and the flag is back at 0, so the next upload does not ask again.
  expect(await upload({ request_approval: 1 })).toEqual({ refused: false });
  expect(await read()).toMatchObject({ approval_status_id: IN_APPROVAL, request_approval: 0 });
  expect(told()).toEqual(['orderDetail.message.info.orderSumbitedForApproval']);
  // The lines were made with the uuid of their order and no id. On the server they must carry the
  // id that the order has after its upload.
  const ofOrder = rep.switches.rows('direct-order-products').filter(row => row['direct_order_uuid'] === uuid);
  expect(ofOrder).toMatchObject([{ direct_order_id: (await read()).id }, { direct_order_id: (await read()).id }]);

  // Nothing is decided yet, so this round stays silent; the same call after `decide` brings the
  // new status and one message.
  await rep.jobs.checkForApprovalDirectOrders({ uiFeedback: true });
  expect(told()).toEqual([]);
  decide(APPROVED);
  await rep.jobs.checkForApprovalDirectOrders({ uiFeedback: true });
  expect(await read()).toMatchObject({ approval_status_id: APPROVED });
  expect(told()).toEqual(['directOrders.messages.orderApproved']);

  await upload({ request_cancellation: 1, cancellation_reason: 'Wrong colour' });
  expect(await read()).toMatchObject({ approval_status_id: IN_CANCELATION, request_cancellation: 0 });
  rep.writes();
  await rep.sync.synchroniseP();
  expect((await read()).needsSync()).toBe(false);
});

test('a refused order says why and waits for its user; one whose first answer was lost takes its way', async () => {
  const { rep, uuid, read, upload, decide, told } = await startOrdering();
  await upload();
  rep.switches.fault({ path: '*/request-approval', status: 422, body: { message: 'The account is blocked.' } });
  expect(await upload({ request_approval: 1 })).toEqual({ refused: true });
  const refused = { approval_status_id: OPEN, request_approval: 0, approval_refusal: 'The account is blocked.' };
  expect([await read(), told()]).toEqual([
    expect.objectContaining(refused),
    ['directOrders.messages.orderNotAccepted'],
  ]);
  // A refusal ends the request: the order is not due for upload, and a full synchronisation
  // neither asks again nor wipes the reason. A new attempt needs the flag to be set again.
  expect((await read()).needsSync()).toBe(false);
  await rep.sync.synchroniseP();
  expect(await read()).toMatchObject(refused);

  // The server has the order in approval while the device still holds `OPEN`, as after a request
  // whose answer got lost. Asking again then ends in `IN_APPROVAL` without a message.
  decide(IN_APPROVAL);
  await upload({ request_approval: 1, approval_refusal: null });
  expect(await read()).toMatchObject({ approval_status_id: IN_APPROVAL, request_approval: 0, approval_refusal: null });
  expect([told(), 'approval_refusal' in rep.switches.rows('direct-orders').find(row => row.uuid === uuid)!]).toEqual([
    [],
    false,
  ]);
});

test('an order that was submitted on another device is neither changed nor deleted, and open lists hear of it', async () => {
  const { rep, uuid, read, upload, decide, told } = await startOrdering();
  await upload();
  const news = vi.fn();
  rep.get(Events).subscribe('order:approval-status-updated', news);
  decide(APPROVED);
  rep.writes();
  const lines = rep.get(DirectOrderProductService);
  const quantities = async () => (await lines.findLocalP({ direct_order_uuid: uuid })).map(({ quantity }) => quantity);
  const [{ uuid: changed }] = await lines.findLocalP({ direct_order_uuid: uuid });
  // One line goes from 3 to 30, a third with 9 is added and the order gets a price of 300. None of
  // it may be sent: the user is warned, the lines read `[3, 3]` again and the price is back at 0.
  await lines.updateLocal(changed, { quantity: 30 });
  await lines.upsertLocalP({ direct_order_uuid: uuid, quantity: 9, price: 1, product_id: 3 });
  await upload({ price: 300 });
  expect([rep.writes(), told(), await quantities()]).toEqual([
    [],
    ['orderDetail.message.warning.orderNotOpen'],
    [3, 3],
  ]);
  expect(await read()).toMatchObject({ approval_status_id: APPROVED, price: 0 });
  expect(news).toHaveBeenCalledWith({ order_uuid: uuid });

  // Gives the device the outdated status again, so the deletion starts from an order it believes
  // open. The job must send no DELETE and bring back the order with both lines.
  await rep.get(DirectOrderService).updateLocal(uuid, { approval_status_id: OPEN });
  await rep.get(DirectOrderService).deleteP(await read());
  await rep.jobs.singleEntitySync({ table: 'direct_orders', uuid });
  expect([rep.writes(), await quantities()]).toEqual([[], [3, 3]]);
  expect(await read()).toMatchObject({ approval_status_id: APPROVED, deleted_at: null });
});

test('a deleted order goes with its lines, whatever was asked for it', async () => {
  const { rep, uuid, read, upload } = await startOrdering();
  await upload();
  rep.writes();
  // Request and deletion are both pending when the job starts. The deletion wins: the one write is
  // the DELETE of the order, with no request for approval and no DELETE per line.
  await rep.get(DirectOrderService).updateLocal(uuid, { request_approval: 1 });
  await rep.get(DirectOrderService).deleteP(await read());
  await rep.jobs.singleEntitySync({ table: 'direct_orders', uuid });
  expect(rep.writes()).toEqual([`DELETE direct-orders/${uuid}`]);
  expect(await rep.get(DirectOrderProductService).findLocalP({ direct_order_uuid: uuid })).toEqual([]);
});

test('nobody asks again for news of an order that is gone', async () => {
  const { rep, uuid, upload } = await startOrdering();
  await upload({ request_approval: 1 });
  const others = rep.get(DirectOrderApprovalService);
  // The demo data may hold other orders in approval, so the count is compared with its earlier
  // value and must fall by exactly one.
  const waiting = (await others.findOrdersInApproval()).length;
  rep.switches.remove({ resource: 'direct-orders', uuid });
  await rep.jobs.checkForApprovalDirectOrders({ uiFeedback: true });
  expect(await others.findOrdersInApproval()).toHaveLength(waiting - 1);
  rep.switches.requests.length = 0;
  await rep.jobs.checkForApprovalDirectOrders({ uiFeedback: true });
  expect(rep.switches.received(`/api/direct-orders/${uuid}`)).toEqual([]);
});

test('a report is submitted, and its decision is told once', async () => {
  const adviser = await startDemo('crm', 'adviser');
  await adviser.sync.synchroniseP();
  const reports = adviser.get(SpecificationReportService);
  const type_id = SpecificationAttachmentType.SPECIFICATION_REPORT;
  const [{ uuid: reportUuid }] = await reports.findLocalP({ type_id, approval_status_id: OPEN });
  const status = async () => (await reports.findOneLocalP({ uuid: reportUuid }))!.approval_status_id;
  const told = () => adviser.feedback.shown.splice(0);

  // A refusal is an outcome and leaves the status at `OPEN`; the lost answer further down rejects
  // instead, as the device cannot know whether the report arrived.
  adviser.switches.fault({ path: '*/request-approval', status: 422, body: { message: 'The project is closed.' } });
  expect(await adviser.jobs.submitReportToApproval({ reportUuid })).toEqual({ refused: true });
  expect([await status(), told()]).toEqual([OPEN, ['reports.message.info.reportNotAccepted']]);
  adviser.switches.fault({ path: '*/request-approval', loseAnswer: true });
  await expect(adviser.jobs.submitReportToApproval({ reportUuid })).rejects.toThrow();
  // The lost request did reach the server. Asking once more is refused, yet the device takes over
  // `IN_APPROVAL` and shows no message.
  expect(await adviser.jobs.submitReportToApproval({ reportUuid })).toEqual({ refused: true });
  expect([await status(), told()]).toEqual([IN_APPROVAL, []]);

  adviser.switches.put({ resource: 'attachments', rows: [{ uuid: reportUuid, approval_status_id: REJECTED }] });
  await adviser.jobs.checkForApprovalSpecificationReports({ uiFeedback: true });
  await adviser.jobs.checkForApprovalSpecificationReports({ uiFeedback: true });
  expect([await status(), told()]).toEqual([REJECTED, ['reports.message.info.reportRejected']]);
  // Puts the report back into approval on both sides, as the check after the removal needs one
  // that is waiting.
  adviser.switches.put({ resource: 'attachments', rows: [{ uuid: reportUuid, approval_status_id: IN_APPROVAL }] });
  await adviser.sync.synchroniseP();
  expect(await status()).toBe(IN_APPROVAL);
  adviser.switches.remove({ resource: 'attachments', uuid: reportUuid });
  await adviser.jobs.checkForApprovalSpecificationReports({ uiFeedback: true });
  expect(await reports.findLocalP({ uuid: reportUuid, deleted_at: null })).toEqual([]);
  // The report went because the server no longer had it, so the next synchronisation must not send
  // that deletion back.
  adviser.writes();
  await adviser.sync.synchroniseP();
  expect(adviser.writes()).toEqual([]);
});
