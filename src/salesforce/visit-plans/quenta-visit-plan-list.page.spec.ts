/*
 * Drives the visit plan list page on a test screen and checks where each tap leads. Each test
 * opens its own screen through open, which lays plans, visits and one approval step in the store.
 * The tests then tap rows or buttons, answer the popups, and judge by the shown texts, the visited
 * routes, the stored rows and the queued jobs.
 */
import {
  Approval,
  ApprovalStepStatus,
  ApprovalType,
  VisitPlan,
  VisitPlanApprovalStatus,
} from '../../data/entities/visits';
import { ModelClassName } from '../../services/common/model-classes';
import { openScreen, rowsOf } from '../../testing/screen';
import { QuentaNewVisitPlanPopup } from './quenta-new-visit-plan.popup';
import { QuentaVisitPlanListPage } from './quenta-visit-plan-list.page';
import { letPlansCome, plansOf, visitsOf } from './testing';

const { DRAFT, REJECTED } = VisitPlanApprovalStatus;

/**
 * Plan 'x' belongs to owner 9 and the other two to owner 7, so two listed rows show that the owner
 * filter works. Both visits hang on 'plan', hence the counts 2 and 0. Passing null leaves the user
 * without a manager.
 */
const open = (manager_id: number | null = 8) =>
  openScreen(QuentaVisitPlanListPage, {
    user: { manager_id },
    rows: [
      plansOf(
        {},
        { uuid: 'no', id: 51, name: 'June 2999', month: 6, approval_status_id: REJECTED },
        { uuid: 'x', owner_id: 9 },
      ),
      ...visitsOf('plan', [1, '2999-05-03'], [2, '2999-05-03']),
      rowsOf(Approval, {
        ...{ uuid: 'step', approvable_type: ModelClassName.VISIT_PLAN, approvable_id: 51, comment: 'Too few' },
        ...{ type_id: ApprovalType.APPROVAL, status_id: ApprovalStepStatus.REJECTED },
      }),
    ],
  });

test('own plans open; a rejected one is adjusted on this device only, or deleted', async () => {
  const screen = await open();
  expect(screen.texts('app-plan-row')).toEqual([
    expect.stringMatching(/May 2999.*Visits: 2.*Draft/),
    expect.stringMatching(/June 2999.*Visits: 0.*Rejected/),
  ]);
  await screen.tap('May 2999');
  expect(screen.visited).toEqual(['/sfa-quenta/visit-planning/plan']);
  await screen.tap('June 2999');
  expect(screen.overlay().inputs).toEqual({ visitPlanId: 51 });
  await screen.overlay().dismiss({ action: 'adjust' });
  await screen.settle();
  expect(screen.visited.at(-1)).toBe('/sfa-quenta/visit-planning/no');
  // The status is a draft in the store, yet the job list is empty: adjusting queues no upload.
  expect([(await screen.read(VisitPlan, { uuid: 'no' }))[0].approval_status_id, await screen.jobs()]).toEqual([
    DRAFT,
    [],
  ]);

  // Adjusting has turned the plan into a draft, so it is made rejected again and the page entered
  // anew; otherwise the tap would open the plan instead of the popup.
  await screen.store(VisitPlan, { uuid: 'no', approval_status_id: REJECTED });
  await screen.enter();
  await screen.tap('June 2999');
  await screen.overlay().dismiss({ action: 'delete' });
  await screen.settle();
  expect(screen.texts('app-plan-row')).toHaveLength(1);
  expect(await screen.jobs()).toMatchObject([{ eventParams: { table: 'visit_plans', uuid: 'no' } }]);
});

test('only who has a manager can make a plan', async () => {
  const screen = await open(null);
  await screen.tap('New Visit Plan');
  expect(screen.toasts.at(-1)).toContain('Manager unspecified');
});

test('who has one is asked for the month once all his plans have come', async () => {
  const screen = await open();
  await screen.tap('New Visit Plan');
  // The first tap must give the toast and no popup, because no sync of the plans is on record yet.
  expect([screen.toasts, screen.overlays]).toEqual([['Not all of your data is here yet'], []]);
  await letPlansCome(screen);
  await screen.tap('New Visit Plan');
  expect(screen.overlay().component).toBe(QuentaNewVisitPlanPopup);
});
