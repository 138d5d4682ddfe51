import { Events } from '../../core/events';
import { Account, AccountStatus, OcfAccountType3, User } from '../../data/entities/accounts';
import {
  Approval,
  ApprovalStepStatus,
  ApprovalType,
  CalendarEvent,
  Visit,
  VisitPlan,
  VisitPlanApprovalStatus,
  VisitPlanTemplate,
  VisitStatus,
} from '../../data/entities/visits';
import { KeyValueStorage } from '../../platform/key-value-storage';
import { ModelClassName } from '../../services/common/model-classes';
import { openScreen, type Rows, rowsOf } from '../../testing/screen';
import { SfaAddStoreComponent } from '../pickers/add-store.modal';
import { SfaVisitPlanDetailPage } from './sfa-visit-plan-detail.page';

const { DRAFT, IN_APPROVAL, APPROVED, REJECTED } = VisitPlanApprovalStatus;
const SYNCED = '2024-01-01 08:00:00';

const stores = rowsOf(
  Account,
  ...['Alpha', 'Beta', 'Gamma'].map((name, at) => ({
    ...{ uuid: name, id: at + 1, name, primary_address: at ? null : 'Dam 1' },
    ...{ ocf_account_type_3_id: OcfAccountType3.SSO, status_id: AccountStatus.ACTIVE },
  })),
);

// From a Wednesday to the Tuesday after.
const aPlan = (values: Partial<VisitPlan> = {}) =>
  rowsOf(VisitPlan, {
    ...{ uuid: 'plan', id: 50, name: 'March', owner_id: 7, approval_status_id: DRAFT, synced_at: SYNCED },
    ...{ start_date: '2999-03-06', end_date: '2999-03-12' },
    ...values,
  });

const visitsOn = (...visits: [account: number, day: string][]): Rows[] => [
  rowsOf(
    Visit,
    ...visits.map(([account_id], at) => ({
      ...{ uuid: `v${at}`, id: at + 1, account_id, visit_plan_uuid: 'plan', owner_id: 7, sort_order: at },
      ...{ status_id: VisitStatus.DRAFT, synced_at: SYNCED },
    })),
  ),
  rowsOf(
    CalendarEvent,
    ...visits.map(([, day], at) => ({
      ...{ uuid: `e${at}`, id: at + 1, eventable_uuid: `v${at}`, synced_at: SYNCED },
      ...{ start: `2999-03-${day} 12:00:00`, end: `2999-03-${day} 13:00:00` },
    })),
  ),
];

const open = (rows: Rows[], permissions: string[] = []) =>
  openScreen(SfaVisitPlanDetailPage, {
    edition: 'crm',
    permissions,
    params: { uuid: 'plan' },
    rows: [stores, ...rows],
  });

type Screen = Awaited<ReturnType<typeof open>>;
const names = (screen: Screen) => screen.texts('app-store-row .name').join(' ');

/** Stores and days of all visits that are not deleted. */
async function planned(screen: Screen): Promise<string[]> {
  const [visits, events] = await Promise.all([screen.read(Visit), screen.read(CalendarEvent)]);
  return visits
    .filter(({ deleted_at }) => !deleted_at)
    .map(visit => {
      const { start } = events.find(({ eventable_uuid }) => eventable_uuid === visit.uuid)!;
      return `${start!.slice(8, 10)}.${visit.sort_order} ${visit.account_id}`;
    })
    .sort();
}

test('stores are added to a day, ordered and removed; all goes up with the plan when the page is left', async () => {
  const screen = await open([aPlan(), ...visitsOn([1, '06'], [2, '06'], [1, '11'])]);
  expect(names(screen)).toBe('Alpha Beta');
  expect(screen.text()).toContain('Week 10');
  await screen.tap('Add stores');
  expect(screen.overlay()).toMatchObject({ component: SfaAddStoreComponent, inputs: { visitPlanStores: [1, 2] } });
  await screen.overlay().dismiss([{ id: 3, name: 'Gamma', primary_address: null }]);
  await screen.settle();
  expect(names(screen)).toBe('Alpha Beta Gamma');
  const [event] = await screen.read(CalendarEvent, { subject: 'Gamma' });
  expect(event).toMatchObject({ start: '2999-03-06 12:00:00', end: '2999-03-06 13:00:00', location: null });

  await screen.tap('Change the order');
  const list = screen.element.querySelector('ion-reorder-group')!;
  const detail = { from: 2, to: 0, complete: vi.fn() };
  list.dispatchEvent(new CustomEvent('ionReorderEnd', { detail }));
  await screen.settle();
  await screen.tap('Change the order');
  await screen.tap('Delete: Alpha');
  await screen.overlay().press('OK');
  await screen.settle();
  await screen.tap('Next week');
  expect(names(screen)).toBe('Alpha');
  await screen.tap('Previous week');
  expect(screen.page.selectedDate()).toBe('2999-03-10');
  expect(await planned(screen)).toEqual(['06.0 3', '06.2 2', '11.2 1']);

  await screen.leave();
  expect(await screen.jobs()).toMatchObject([{ eventParams: { table: 'visit_plans', uuid: 'plan' } }]);
});

test('a new order stays on the screen when an upload ends as it is being stored', async () => {
  const screen = await open([aPlan(), ...visitsOn([1, '06'], [2, '06'], [3, '06'])]);
  await screen.tap('Change the order');
  const move = (from: number, to: number) => {
    const detail = { from, to, complete: vi.fn() };
    screen.element.querySelector('ion-reorder-group')!.dispatchEvent(new CustomEvent('ionReorderEnd', { detail }));
    screen.get(Events).publish('view:update');
  };
  move(2, 0);
  await screen.settle();
  expect(names(screen)).toBe('Gamma Alpha Beta');
  expect(await planned(screen)).toEqual(['06.0 3', '06.1 1', '06.2 2']);
});

test('name and days of a draft are kept as they are typed; a plan that was only looked at is not sent', async () => {
  const screen = await open([aPlan()]);
  await screen.leave();
  expect(await screen.jobs()).toEqual([]);
  await screen.enter();
  await screen.fill('Plan name', 'Spring');
  await screen.fill('Start date', '2999-03-20');
  expect(await screen.read(VisitPlan)).toMatchObject([
    { name: 'Spring', start_date: '2999-03-20', end_date: '2999-03-20' },
  ]);
  expect(screen.page.selectedDate()).toBe('2999-03-20');
});

test('a plan that was submitted elsewhere meanwhile stays as it is', async () => {
  const screen = await open([aPlan(), ...visitsOn([1, '06'])]);
  await screen.store(VisitPlan, { ...(aPlan().rows[0] as Partial<VisitPlan>), approval_status_id: IN_APPROVAL });
  await screen.tap('Delete: Alpha');
  await screen.overlay().press('OK');
  await screen.settle();
  expect(await planned(screen)).toEqual(['06.0 1']);
  expect(screen.toasts.at(-1)).toContain('not up to date');
  expect(screen.text()).not.toContain('Add stores');
});

test('a submitted plan asks its manager at once and closes', async () => {
  const screen = await open([aPlan(), ...visitsOn([1, '06'])]);
  await screen.tap('Submit for approval');
  await screen.overlay().press('OK');
  await screen.settle();
  expect(await screen.jobs()).toMatchObject([{ eventParams: { options: { syncApproval: true } } }]);
  expect(screen.text('app-plan-status')).toBe('In Approval');
  for (const gone of ['Submit for approval', 'Add stores', 'Load template']) expect(screen.text()).not.toContain(gone);
});

test('a plan whose days were changed is submitted with the visits that it shows', async () => {
  const screen = await open([aPlan(), ...visitsOn([1, '05'], [1, '06'], [2, '12'], [2, '13'])]);
  await screen.tap('Submit for approval');
  await screen.overlay().press('OK');
  await screen.settle();
  expect(await planned(screen)).toEqual(['06.1 1', '12.2 2']);
});

test('a week becomes a template, and a template fills the days of a plan', async () => {
  const screen = await open([aPlan(), ...visitsOn([2, '07'], [1, '07'], [3, '12'])]);
  await screen.tap('Save week as template');
  await screen.overlay().dismiss({ values: { text: 'Round' } }, 'confirm');
  await screen.settle();
  const [template] = await screen.read(VisitPlanTemplate);
  expect([template.name, template.owner_id, template.working_days]).toEqual(['Round', 7, [4]]);
  expect(template.weekdays[3]).toEqual({ weekday: 4, account_ids: [2, 1] });

  const load = async (scope: string, ...days: [weekday: number, stores: number[]][]) => {
    await screen.tap('Load template');
    await screen.overlay().press('OK', scope);
    await screen.settle();
    await screen.overlay().dismiss(days.map(([weekday, account_ids]) => ({ weekday, account_ids })));
    await screen.settle();
  };
  const replace = async (count: number) => {
    expect(screen.overlay().text).toContain(`Planned visits in this period: ${count}.`);
    await screen.overlay().press('Load template');
    await screen.settle();
  };
  await load('To all weeks');
  await screen.overlay().press('Cancel');
  await screen.settle();
  expect(await planned(screen)).toHaveLength(3);
  await load('To all weeks', [1, [9]]);
  await replace(3);
  expect(screen.toasts.at(-1)).toContain('no longer exist');
  // Monday and Tuesday of the first week are not in the plan.
  await load('Current week', [1, [1]], [3, [3, 1]]);
  await replace(2);
  expect(await planned(screen)).toEqual(['06.0 3', '06.1 1', '12.2 3']);
  expect(names(screen)).toBe('Gamma Alpha');
  await load('To all weeks', [2, [2]]);
  await replace(3);
  expect(await planned(screen)).toEqual(['12.0 2']);
});

test('a week without stores becomes no template, and is filled without a question', async () => {
  const screen = await open([aPlan(), ...visitsOn([1, '12'])]);
  await screen.tap('Save week as template');
  expect([screen.toasts, screen.overlays]).toEqual([['This week has no stores to save.'], []]);
  await screen.tap('Load template');
  await screen.overlay().press('OK', 'Current week');
  await screen.settle();
  await screen.overlay().dismiss([{ weekday: 3, account_ids: [2] }]);
  await screen.settle();
  expect(await planned(screen)).toEqual(['06.0 2', '12.0 1']);
});

test('a plan whose name is emptied keeps the one it had', async () => {
  const screen = await open([aPlan()]);
  for (const name of ['M', '']) await screen.fill('Plan name', name);
  expect(await screen.read(VisitPlan)).toMatchObject([{ name: 'March' }]);
  const field = screen.field('Plan name')!;
  screen.get(Events).publish('view:update');
  await screen.settle();
  expect(field.value).toBe('');
  await screen.leave();
  field.dispatchEvent(new FocusEvent('focusout', { bubbles: true }));
  await screen.settle();
  expect(field.value).toBe('March');
  expect(await screen.jobs()).toHaveLength(1);
});

test('a plan that was moved on another device shows one of its days', async () => {
  const screen = await open([aPlan(), ...visitsOn([1, '20'])]);
  await screen.store(VisitPlan, { uuid: 'plan', start_date: '2999-03-20', end_date: '2999-03-21' });
  await screen.enter();
  expect(names(screen)).toBe('Alpha');
});

const step = (approver_id: number, values: Partial<Approval> = {}) =>
  rowsOf(Approval, {
    ...{ uuid: `s${approver_id}`, id: approver_id, approver_id, type_id: ApprovalType.APPROVAL, comment: '' },
    ...{ approvable_type: ModelClassName.VISIT_PLAN, approvable_id: 50, status_id: ApprovalStepStatus.PENDING },
    ...{ created_at: '2024-03-01 10:00:00', synced_at: SYNCED },
    ...values,
  });
const APPROVER = ['visit_plan_approval_brisco_app'];
const waiting = aPlan({ approval_status_id: IN_APPROVAL, owner_id: 8 });
const joris = rowsOf(User, { uuid: 'u8', id: 8, fullname: 'Joris' }, { uuid: 'u9', id: 9, fullname: 'Pieter' });

test('the approver rejects a plan; its owner reads why', async () => {
  const screen = await open([waiting, joris, step(7), ...visitsOn([1, '06'])], APPROVER);
  expect(screen.text('app-plan-approval')).toContain('Sales rep Joris Time submitted March 1, 2024');
  await screen.tap('Reject');
  expect(screen.overlay().text).toContain("can't be taken back");
  await screen.overlay().press('Cancel');
  await screen.settle();
  expect(await screen.read(Approval)).toMatchObject([{ status_id: ApprovalStepStatus.PENDING }]);
  await screen.tap('Reject');
  await screen.overlay().press('Reject');
  await screen.settle();
  expect(await screen.read(Approval)).toMatchObject([
    { status_id: ApprovalStepStatus.REJECTED, comment: 'Visit Plan rejected without comment.' },
  ]);
  expect(screen.text('app-plan-status')).toBe('Rejected');
  expect(screen.text()).toContain('Reason Visit Plan rejected without comment.');
  expect(screen.text()).not.toContain('Approve');
  const [first] = await screen.jobs();
  expect(first.eventParams).toMatchObject({ table: 'approvals', options: { showUiFeedback: false } });
});

test('of two managers who are asked, each decides his own step', async () => {
  const screen = await open([waiting, joris, step(9, { uuid: 'a colleague', id: 1 }), step(7)], APPROVER);
  await screen.tap('Approve');
  const [theirs, own] = [await screen.read(Approval, { id: 1 }), await screen.read(Approval, { id: 7 })].flat();
  expect([theirs.status_id, own.status_id]).toEqual([ApprovalStepStatus.PENDING, ApprovalStepStatus.APPROVED]);
});

test.each(['Reject', 'Forward'])('%s changes nothing once a colleague has decided', async action => {
  const screen = await open([waiting, joris, step(7)], APPROVER);
  await screen.tap(action);
  await screen.store(VisitPlan, { uuid: 'plan', approval_status_id: APPROVED });
  await screen.enter();
  if (action === 'Reject') await screen.overlay().press('Reject');
  else await screen.overlay().dismiss({ selectedUser: { uuid: 'u9', fullname: 'Pieter' } });
  await screen.settle();
  expect(await screen.read(VisitPlan)).toMatchObject([{ approval_status_id: APPROVED }]);
  expect(await screen.read(Approval)).toMatchObject([{ status_id: ApprovalStepStatus.PENDING }]);
  expect(screen.toasts.at(-1)).toContain('not up to date');
});

test('a step that is left over from an earlier approval asks nothing', async () => {
  const screen = await open([aPlan(), step(7)], APPROVER);
  expect(screen.text('app-plan-approval')).toBe('');
});

test('the owner of a rejected plan reads how to go on', async () => {
  const screen = await open([aPlan({ approval_status_id: REJECTED })]);
  expect(screen.text()).toContain('How to go on Save the weeks of this plan as templates');
});

test('who approves plans fills his own draft from a template, but submits nothing', async () => {
  const screen = await open([aPlan()], APPROVER);
  expect(screen.text('ion-footer')).toBe('Load template');
});

test('whoever a plan was forwarded to decides, nobody else', async () => {
  const screen = await open([waiting, joris, step(7)], APPROVER);
  await screen.fill('Approval remarks', 'Yours');
  await screen.tap('Forward');
  await screen.overlay().dismiss({ selectedUser: { uuid: 'u9', fullname: 'Pieter' } });
  await screen.settle();
  expect(await screen.read(Approval)).toMatchObject([
    { status_id: ApprovalStepStatus.REASSIGNED, reassign_user_uuid: 'u9', comment: 'Yours' },
  ]);
  await screen.store(Approval, ...(step(9).rows as Partial<Approval>[]));
  await screen.enter();
  expect(screen.text()).not.toContain('Approve');
});

test('a manager asks for what was recorded in a store, then looks at it', async () => {
  const rejected = aPlan({ approval_status_id: REJECTED });
  const screen = await open([rejected, ...visitsOn([1, '06'])], APPROVER);
  await screen.tap('Alpha');
  await screen.overlay().press('Request');
  await screen.settle();
  expect(await screen.jobs()).toMatchObject([{ event: 'requestVisitSalesRepData', eventParams: { visitId: 1 } }]);
  await screen.tap('Alpha');
  expect(screen.toasts.at(-1)).toContain('already requested');
  const storage = screen.get(KeyValueStorage);
  await storage.remove('1.sales-rep-data.request');
  await storage.set('1.sales-rep-data', '2024-03-01');
  await storage.set('1.sales-rep-data.under-way', true);
  await screen.tap('Alpha');
  expect(screen.visited).toEqual(['/sfa/visit-execution/visit-detail/v0']);
  // Since then the representative has photographed, asked and left.
  await screen.store(Visit, { uuid: 'v0', checkout_datetime: '2999-03-06 14:00:00' });
  await screen.enter();
  await screen.tap('Alpha');
  expect(screen.visited).toHaveLength(1);
  expect(screen.overlay().text).toContain('request');
});
