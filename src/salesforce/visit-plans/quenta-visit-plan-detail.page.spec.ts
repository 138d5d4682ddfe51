import { Events } from '../../core/events';
import { Account } from '../../data/entities/accounts';
import { QueueJob } from '../../data/entities/system';
import { Visit, VisitPlan, VisitPlanApprovalStatus } from '../../data/entities/visits';
import { MyVisitsService } from '../../services/visits/my-visits.service';
import { openScreen } from '../../testing/screen';
import { QuentaVisitPlanDetailPage } from './quenta-visit-plan-detail.page';
import { letPlansCome, plansOf, SYNCED, visitsOf } from './testing';

const open = (plan: Partial<VisitPlan> = {}) =>
  openScreen(QuentaVisitPlanDetailPage, {
    params: { uuid: 'plan' },
    rows: [plansOf(plan), ...visitsOf('plan', [1, '2999-05-01'], [2, '2999-05-01'], [1, '2999-05-02'])],
  });

type Screen = Awaited<ReturnType<typeof open>>;
const names = (screen: Screen) => screen.texts('h3');
const tables = async (screen: Screen) => (await screen.jobs()).map(({ eventParams }) => eventParams!['table']);

test('chosen accounts get a visit on the shown day, and a visit can be taken out', async () => {
  const screen = await open();
  expect([names(screen), screen.text('.progress strong')]).toEqual([['Alpha', 'Beta'], '3/6']);
  await screen.tap('Add account');
  expect(screen.overlay().inputs).toMatchObject({ alreadyPlanned: [1, 2], selectedDate: '2999-05-01' });
  await screen.overlay().dismiss(await screen.read(Account, { id: 3 }));
  await screen.settle();
  expect(names(screen)).toEqual(['Alpha', 'Gamma', 'Beta']);
  screen.element.querySelectorAll<HTMLElement>('.controls ion-button')[2].click();
  await screen.settle();
  expect(screen.overlay().text).toContain('Beta');
  await screen.overlay().press('OK');
  await screen.settle();
  expect(names(screen)).toEqual(['Alpha', 'Gamma']);
  expect(await tables(screen)).toEqual(['visits', 'visits']);
});

test('a new order is stored at once with its upload, which starts when the page is left', async () => {
  const screen = await open();
  const complete = vi.fn();
  await screen.page.reorderVisits({ detail: { from: 0, to: 1, complete } } as never);
  await screen.settle();
  expect([names(screen), complete.mock.calls]).toEqual([['Beta', 'Alpha'], [[false]]]);
  expect(await screen.read(Visit, { uuid: 'v0' })).toMatchObject([{ sort_order: 1, id: 1 }]);
  expect(await tables(screen)).toEqual(['visit_plans']);
  const [held] = await screen.read(QueueJob);
  screen.destroy();
  await vi.waitFor(async () => {
    expect(await tables(screen)).toEqual(['visit_plans']);
    expect(await screen.read(QueueJob)).not.toMatchObject([{ uuid: held.uuid }]);
  });
});

test('accounts of a day that still loads are not offered again', async () => {
  const screen = await open();
  void screen.page.changeDay('2999-05-02');
  void screen.page.openAddStores();
  await vi.waitFor(() => expect(screen.overlay().inputs).toMatchObject({ alreadyPlanned: [1] }));
});

test('a submission takes figures and notes along', async () => {
  const screen = await open();
  await letPlansCome(screen);
  await screen.tap('Submit');
  const { figures } = screen.overlay().inputs;
  expect(figures).toEqual({
    ...{
      number_total_visits: 3,
      number_planned_visits: 3,
      number_engagement_strategy_visits: 6,
      total_days_planned: 2,
    },
    ...{ number_accounts: 3, number_planned_accounts: 2, number_fully_planned_accounts: 1 },
    ...{ number_prospect_accounts: 1, number_prospect_visits: 0 },
  });
  await screen.overlay().dismiss({ notes: 'Busy week' });
  await screen.settle();
  expect(await screen.read(VisitPlan)).toMatchObject([
    { request_approval: 1, notes: 'Busy week', ...(figures as object) },
  ]);
  const options = { syncVisits: false, syncApproval: true };
  expect(await screen.jobs()).toMatchObject([{ eventParams: { uuid: 'plan', options } }]);
});

test('a plan is not submitted before its visits have come: the server would drop them', async () => {
  const screen = await open();
  await letPlansCome(screen);
  await screen.get(MyVisitsService).removeLatestSyncDate();
  await screen.tap('Submit');
  expect([screen.toasts, screen.overlays]).toEqual([['Not all of your data is here yet'], []]);
});

test('a plan that waits can only be recalled, and stays as old as it is', async () => {
  const screen = await open({ approval_status_id: VisitPlanApprovalStatus.IN_APPROVAL });
  expect([screen.text().includes('Add a'), screen.text('.approval')]).toEqual([
    false,
    expect.stringContaining('01-01-2024'),
  ]);
  await screen.tap('Recall');
  await screen.overlay().press('OK');
  await screen.settle();
  expect(await screen.read(VisitPlan)).toMatchObject([{ recall_approval: 1, updated_at: SYNCED }]);
  const options = { updateView: true, syncVisits: false, syncApproval: true };
  expect(await screen.jobs()).toMatchObject([{ eventParams: { options } }]);
});

test('a plan that was decided since it was shown is neither deleted nor changed', async () => {
  const screen = await open();
  await screen.tap('Delete');
  await screen.store(VisitPlan, { uuid: 'plan', approval_status_id: VisitPlanApprovalStatus.APPROVED });
  await screen.overlay().press('OK');
  await screen.settle();
  expect(screen.toasts).toEqual([expect.stringContaining('not up to date')]);
  expect([await screen.jobs(), (await screen.read(VisitPlan))[0].deleted_at]).toEqual([[], null]);
  expect(screen.text()).toContain('Approved');
  expect(screen.text()).not.toContain('Submit');
});

test('the page follows a decision that an upload or a sync brings', async () => {
  const screen = await open({ approval_status_id: VisitPlanApprovalStatus.IN_APPROVAL });
  await screen.store(VisitPlan, { uuid: 'plan', approval_status_id: VisitPlanApprovalStatus.APPROVED });
  screen.get(Events).publish('view:update');
  await screen.settle();
  expect(screen.text()).not.toContain('Recall');
});

test('a plan that is not on the device says so', async () => {
  const screen = await openScreen(QuentaVisitPlanDetailPage, { params: { uuid: 'other' } });
  expect(screen.text()).toContain('not on the device');
});
