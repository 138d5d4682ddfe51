import { Approval, ApprovalStatus, ApprovalStepStatus, VisitPlan } from '../../data/entities/visits';
import { USER_KEY } from '../../core/signed-in-user';
import { KeyValueStorage } from '../../platform/key-value-storage';
import { DirectOrderService } from '../orders/direct-order.service';
import { anOrder, startOrdering } from '../orders/testing';
import { ModelClassName } from '../common/model-classes';
import { VisitPlanService } from '../visits/visit-plan.service';
import { ApprovalService } from './approval.service';

const { OPEN, IN_APPROVAL, APPROVED, REJECTED } = ApprovalStatus;
const SENT = '2024-03-01 08:00:00';
const showUiFeedback = { options: { showUiFeedback: true } };

const aPlan = (values: object = {}) => ({
  uuid: 'plan',
  id: 50,
  name: 'March',
  owner_id: 1,
  approval_status_id: OPEN,
  request_approval: 0,
  recall_approval: 0,
  created_at: SENT,
  updated_at: SENT,
  ...values,
});

const aStep = (values: object = {}) => ({
  uuid: 'step',
  id: 1,
  type_id: 570003,
  status_id: ApprovalStepStatus.PENDING,
  order: 1,
  approver_id: 1,
  approvable_type: ModelClassName.VISIT_PLAN,
  approvable_id: 50,
  comment: '',
  created_at: SENT,
  updated_at: SENT,
  ...values,
});

async function start(resources?: Parameters<typeof startOrdering>[0]) {
  const engine = await startOrdering(resources);
  const plans = engine.get(VisitPlanService);
  return {
    ...engine,
    approvals: engine.get(ApprovalService),
    orders: engine.get(DirectOrderService),
    storePlans: (...rows: object[]) => engine.store(VisitPlan, rows),
    readPlan: async () => (await plans.findOneLocalP({ uuid: 'plan' }))!,
  };
}

test('a requested plan goes to the manager, a recalled one comes back', async () => {
  const { approvals, storePlans, readPlan, sent, feedback } = await start({ 'visit-plans': [aPlan()] });
  await storePlans(aPlan({ request_approval: 1 }), aPlan({ uuid: 'untouched', id: 51 }));
  expect(await approvals.synchroniseVisitPlanApprovals()).toEqual([]);
  expect(await readPlan()).toMatchObject({ approval_status_id: IN_APPROVAL, request_approval: 0 });
  expect((await readPlan()).needsSync()).toBe(false);

  await storePlans({ uuid: 'plan', request_approval: 1, recall_approval: 1 });
  await approvals.synchroniseVisitPlanApprovals({ visitPlanUuid: 'plan', ...showUiFeedback });
  expect(await readPlan()).toMatchObject({ approval_status_id: OPEN, recall_approval: 0 });
  expect(sent()).toEqual(['PUT visit-plans/plan/request-approval', 'PUT visit-plans/plan/recall-approval']);
  expect(feedback.shown).toEqual([]);
});

test('a recall that comes too late brings the decision and says so', async () => {
  const step = aStep({ status_id: ApprovalStepStatus.APPROVED });
  const decided = aPlan({ approval_status_id: APPROVED });
  const { approvals, storePlans, readPlan, feedback } = await start({ 'visit-plans': [decided], approvals: [step] });
  await storePlans(aPlan({ approval_status_id: IN_APPROVAL, recall_approval: 1 }));
  await approvals.synchroniseVisitPlanApprovals(showUiFeedback);
  expect(await readPlan()).toMatchObject({ approval_status_id: APPROVED, recall_approval: 0 });
  expect((await approvals.findLocalP()).map(({ uuid }) => uuid)).toEqual(['step']);
  expect(feedback.shown).toEqual(['visitPlanDetail.message.approvalNotRecalled']);
});

test('a refused request is answered and stays flagged; any other failure is passed on', async () => {
  const { approvals, storePlans, readPlan, backend } = await start({ 'visit-plans': [aPlan()] });
  await storePlans(aPlan({ request_approval: 1 }));
  backend.switches.fault({ path: '*/request-approval', status: 422 });
  expect(await approvals.synchroniseVisitPlanApprovals()).toEqual(['plan']);
  expect(await readPlan()).toMatchObject({ approval_status_id: OPEN, request_approval: 1 });
  backend.switches.fault({ path: '*/request-approval', status: 503 });
  await expect(approvals.synchroniseVisitPlanApprovals()).rejects.toMatchObject({ status: 503 });
});

test('an edit made while the request runs stays', async () => {
  const { approvals, storePlans, readPlan, backend, get } = await start({ 'visit-plans': [aPlan()] });
  await storePlans(aPlan({ request_approval: 1 }));
  backend.switches.fault({ path: '*/request-approval', delay: 100 });
  const asking = approvals.synchroniseVisitPlanApprovals();
  await vi.waitFor(() => expect(backend.switches.requests.at(-1)?.path).toContain('request-approval'));
  await get(VisitPlanService).updateLocal('plan', { notes: 'edited' });
  await asking;
  const plan = await readPlan();
  expect(plan).toMatchObject({ notes: 'edited', approval_status_id: IN_APPROVAL, request_approval: 0 });
  expect(plan.needsSync()).toBe(true);
});

test.each([
  ['has a manager', 2, [], 'orderSumbitedForApproval'],
  ['decides himself', null, [], 'orderSubmited'],
  ['decides himself, orders go by mail', null, ['order_integration_email_direct_orders'], 'orderSubmitedEmail'],
])('an order of a user who %s', async (_name, manager_id, permissions, text) => {
  const { approvals, orders, storeOrders, feedback, backend, get } = await start({ 'direct-orders': [anOrder()] });
  const storage = get(KeyValueStorage);
  await storage.set(USER_KEY, { ...(await storage.get<object>(USER_KEY)), permissions: { data: permissions } });
  backend.switches.put({
    resource: 'users',
    rows: [{ ...backend.store.get('users', 'user-ann')!, manager_id }],
  });
  await storeOrders(anOrder({ request_approval: 1 }), anOrder({ uuid: 'recalled', id: 101, recall_approval: 1 }));
  expect(await approvals.synchroniseDirectOrderApprovals(showUiFeedback)).toEqual([]);
  expect(feedback.shown).toEqual([`orderDetail.message.info.${text}`]);
  const approval_status_id = manager_id ? IN_APPROVAL : APPROVED;
  expect(await orders.findOneLocalP({ uuid: 'order' })).toMatchObject({ approval_status_id, request_approval: 0 });
  expect(await orders.findOneLocalP({ uuid: 'recalled' })).toMatchObject({ recall_approval: 1 });
});

test('a decision that comes too late fails its own upload, not the sync of the table', async () => {
  const recalled = aStep({ status_id: ApprovalStepStatus.RECALLED });
  const { approvals, storePlans, sent } = await start({ approvals: [recalled], 'visit-plans': [aPlan()] });
  await storePlans(aPlan({ approval_status_id: IN_APPROVAL }));
  const decision = aStep({
    status_id: ApprovalStepStatus.APPROVED,
    updated_at: '2024-03-01 09:00:00',
    synced_at: SENT,
  });
  await approvals.upsertLocalP(decision as Partial<Approval>);
  const read = async () => (await approvals.findOneLocalP({ uuid: 'step' }))!;
  await expect(approvals.singleEntitySync(await read())).rejects.toMatchObject({ status: 422 });
  expect((await read()).needsSync()).toBe(true);
  await approvals.synchroniseP();
  expect(sent()).toEqual(['PATCH approvals/step', 'PATCH approvals/step']);
  expect((await read()).needsSync()).toBe(false);
});

test('who decided last on a plan, and nobody on a plan that the server does not know', async () => {
  const { approvals, storePlans, store } = await start();
  await storePlans(aPlan());
  await store(Approval, [
    aStep({ comment: 'first' }),
    aStep({ uuid: 'last', comment: 'last', updated_at: '2024-03-02 08:00:00' }),
    aStep({ uuid: 'of an order', approvable_type: ModelClassName.DIRECT_ORDER, updated_at: '2024-03-03 08:00:00' }),
    aStep({ uuid: 'of nothing', approvable_id: null }),
  ]);
  expect(await approvals.findLastVisitPlanStep(50)).toMatchObject({ comment: 'last', visit_plan_name: 'March' });
  expect(await approvals.findLastVisitPlanStep(50, ApprovalStepStatus.APPROVED)).toBeNull();
  expect(await approvals.findLastVisitPlanStep(null)).toBeNull();
});

test('a report is answered as the server has it', async () => {
  const report = { uuid: 'report', id: 9, owner_id: 1, type_id: 220040, approval_status_id: REJECTED };
  const { approvals } = await start({ attachments: [report] });
  const answer = await approvals.requestApprovalForAttachment({ reportUuid: 'report' });
  expect(answer).toMatchObject({ uuid: 'report', approval_status_id: IN_APPROVAL });
});
