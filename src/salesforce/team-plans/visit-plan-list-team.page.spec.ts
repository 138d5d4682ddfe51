/*
 * Runs the team's plan list on seeded users, plans, one approval step and one visit, with the date
 * held at 15 May 2024. The lists expected below hold if the signed-in manager has id 7, the
 * manager_id of Linh and Khoa. Each test opens a new screen, taps through it, dismisses the
 * overlay with an answer the real dialog could give, and then compares the list, the stored rows
 * and the queued uploads.
 */
import { User } from '../../data/entities/accounts';
import {
  Approval,
  ApprovalStepStatus,
  ApprovalType,
  Visit,
  VisitPlan,
  VisitPlanApprovalStatus,
  VisitStatus,
} from '../../data/entities/visits';
import { ModelClassName } from '../../services/common/model-classes';
import { openScreen, rowsOf } from '../../testing/screen';
import { VisitPlanListFilterComponent } from './visit-plan-list-filter.popup';
import { VisitPlanListTeamPage } from './visit-plan-list-team.page';
import { VisitPlanReviewComponent } from './visit-plan-review.modal';

const { APPROVED, IN_APPROVAL, REJECTED } = VisitPlanApprovalStatus;
const MAY_DECIDE = ['visit_plan_approval_tarvik_sfa_app'];

// Only Date is replaced, so timers keep running while the page works out its window of plans: from
// 15 February, included, to 15 August, excluded.
beforeEach(() => void vi.useFakeTimers({ now: Date.parse('2024-05-15T08:00:00Z'), toFake: ['Date'] }));
afterEach(() => void vi.useRealTimers());

/**
 * The id is ten times the owner's, so plan a gets 10, the number that the approval step and the
 * visit below point to. A further plan of the same owner has to bring its own id, as 11, 12, 13
 * and 21 do.
 */
const aPlan = (uuid: string, owner_id: number, values: Partial<VisitPlan> = {}): Partial<VisitPlan> => ({
  ...{ uuid, id: owner_id * 10, owner_id, name: `Plan ${uuid}`, approval_status_id: IN_APPROVAL },
  ...{ end_date: '2024-05-31', year: 2024, month: 5, synced_at: '2024-05-01 08:00:00' },
  ...values,
});

/**
 * The plans that must not show in any tab break one rule each: one is the manager's own, one
 * belongs to Far, whose manager is 1, one ends a day before the window and one on the day the
 * window closes. Only plan a has a step that waits.
 */
const open = (permissions = MAY_DECIDE) =>
  openScreen(VisitPlanListTeamPage, {
    permissions,
    rows: [
      rowsOf(
        User,
        { uuid: 'linh', id: 1, username: 'linh', fullname: 'Linh', firstname: 'Linh', lastname: 'Ng', manager_id: 7 },
        { uuid: 'khoa', id: 2, username: 'khoa', fullname: 'Khoa', manager_id: 7 },
        { uuid: 'far', id: 3, username: 'far', fullname: 'Far', manager_id: 1 },
      ),
      rowsOf(
        VisitPlan,
        aPlan('a', 1, { number_planned_visits: 40, number_engagement_strategy_visits: 50 }),
        aPlan('b', 2),
        aPlan('c', 2, { id: 21, approval_status_id: APPROVED, name: 'Plan c' }),
        aPlan('own', 7),
        aPlan('of a report of a report', 3),
        aPlan('oldest', 1, { id: 11, end_date: '2024-02-15', month: 2 }),
        aPlan('too old', 1, { id: 12, end_date: '2024-02-14' }),
        aPlan('too far', 1, { id: 13, end_date: '2024-08-15' }),
      ),
      rowsOf(Approval, {
        ...{ uuid: 'step', approvable_type: ModelClassName.VISIT_PLAN, approvable_id: 10 },
        ...{ type_id: ApprovalType.APPROVAL, status_id: ApprovalStepStatus.PENDING },
      }),
      rowsOf(Visit, { uuid: 'visit', id: 5, visit_plan_id: 10, visit_plan_uuid: 'a', status_id: VisitStatus.DRAFT }),
    ],
  });

/**
 * Cuts the five characters of "Plan " off, so "Plan oldest" becomes "oldest".
 */
const names = (screen: Awaited<ReturnType<typeof open>>) => screen.texts('.name').map(text => text.slice(5));

test('a manager approves a plan: its visits are planned, and everything goes up', async () => {
  const screen = await open();
  // The oldest plan leads because month 2 sorts before month 5, and it is listed at all because an
  // end date on the lower bound still counts.
  expect(names(screen)).toEqual(['oldest', 'a', 'b']);
  expect(screen.texts('app-plan-row')[1]).toContain('Planned vs E. Strategy: 40 / 50');
  await screen.tap('Plan a');
  expect(screen.overlay()).toMatchObject({ component: VisitPlanReviewComponent, inputs: { visitPlanUuid: 'a' } });
  await screen.overlay().dismiss({ action: 'approve', comment: '' });
  await screen.settle();
  // The decision gave plan a another status, so the reload no longer finds it among the pending
  // ones.
  expect(names(screen)).toEqual(['oldest', 'b']);
  const [[step], [plan], [visit]] = [
    await screen.read(Approval),
    await screen.read(VisitPlan, { uuid: 'a' }),
    await screen.read(Visit),
  ];
  expect([step.status_id, plan.approval_status_id, visit.status_id]).toEqual([
    ApprovalStepStatus.APPROVED,
    APPROVED,
    VisitStatus.PLANNED,
  ]);
  // The order counts as well: the step goes up first, then its plan, then the visit.
  expect((await screen.jobs()).map(({ eventParams }) => eventParams?.['uuid'])).toEqual(['step', 'a', 'visit']);
  await screen.tap('Approved');
  expect(names(screen)).toEqual(['a', 'c']);
});

test('a rejection carries its reason', async () => {
  const screen = await open();
  await screen.tap('Plan a');
  await screen.overlay().dismiss({ action: 'reject', comment: 'Too few' });
  await screen.settle();
  // The reason is kept as the comment of the approval step.
  expect(await screen.read(Approval)).toMatchObject([{ comment: 'Too few', status_id: ApprovalStepStatus.REJECTED }]);
  await screen.tap('Rejected');
  expect(names(screen)).toEqual(['a']);
  expect(await screen.read(VisitPlan, { approval_status_id: REJECTED })).toHaveLength(1);
});

test('without a step that waits nothing is decided, and the manager is told', async () => {
  const screen = await open();
  // Plan b has id 20, and the only seeded step belongs to plan 10.
  await screen.tap('Plan b');
  await screen.overlay().dismiss({ action: 'approve', comment: '' });
  await screen.settle();
  expect(screen.toasts).toHaveLength(1);
  expect(names(screen)).toContain('b');
  expect(await screen.jobs()).toEqual([]);
});

test('a version of the plan that the manager has not seen is not decided', async () => {
  const screen = await open();
  await screen.tap('Plan a');
  // The waiting step has the uuid "step". An answer that names another one was given on a
  // different state of the plan, so neither the list nor the job queue may change.
  await screen.overlay().dismiss({ action: 'approve', comment: '', stepUuid: 'the one before' });
  await screen.settle();
  expect(screen.toasts).toEqual([expect.stringContaining('not up to date')]);
  expect([names(screen), await screen.jobs()]).toEqual([['oldest', 'a', 'b'], []]);
});

test('the list is narrowed to one member', async () => {
  const screen = await open();
  await screen.tap('Filters');
  expect(screen.overlay()).toMatchObject({ component: VisitPlanListFilterComponent, inputs: { filterOnUser: {} } });
  // Linh owns the plans "oldest" and "a", while b drops out because its owner is 2.
  await screen.overlay().dismiss({ filterOnUser: { id: 1, uuid: 'linh', firstname: 'Linh', lastname: 'Ng' } });
  await screen.settle();
  expect(names(screen)).toEqual(['oldest', 'a']);
  expect(screen.text('app-filter-button')).toBe('Filters: Linh Ng');
});

test('who may not decide sees approved plans only', async () => {
  // Without the permission the tab that is chosen at the start, pending, has no effect, and c is
  // the one seeded plan in the window that is already approved.
  const screen = await open([]);
  expect(screen.texts('[role=tab]')).toEqual(['Approved']);
  expect(names(screen)).toEqual(['c']);
});
