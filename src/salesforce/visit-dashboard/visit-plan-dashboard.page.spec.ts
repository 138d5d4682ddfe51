/*
 * Opens the whole dashboard page with a stubbed download and reads its figures, rings and table as
 * text. Who is signed in decides what appears: `open` varies whether the user has a manager and
 * whether anybody reports to him. The later tests change the stored users or the stored time and
 * then send an event or enter the page again.
 */
import { Events } from '../../core/events';
import { Account, User } from '../../data/entities/accounts';
import { KeyValueStorage } from '../../platform/key-value-storage';
import { type VisitPlanDashboardRow, VisitPlanService } from '../../services/visits/visit-plan.service';
import { openScreen, rowsOf } from '../../testing/screen';
import { DashboardFilterPopup } from '../dashboard/whose-figures.popup';
import { VisitPlanDashboardPage } from './visit-plan-dashboard.page';

/**
 * Visits differ by user, while each plan has goals of 40 and 80, so both measures can be worked
 * out by hand.
 */
const aRow = (user_id: number, visits: number): VisitPlanDashboardRow => ({
  user_id,
  number_completed_visits_today: 1,
  number_completed_visits_month: visits,
  number_completed_prospect_visits_month: 0,
  number_unvisited_accounts: 0,
  number_completed_visits_month_with_engagement_strategy: visits,
  number_completed_visits_current_visit_plan: visits,
  current_visit_plan: { owner_id: user_id, number_engagement_strategy_visits: 40, number_total_visits: 80 },
});

/**
 * User 7 is the signed-in one, to whom 1 and 2 report.
 */
const getDashboardData = vi.fn(async () => [aRow(7, 10), aRow(1, 20), aRow(2, 30)]);

beforeEach(() => {
  // Resets the call count, which the last test relies on, but keeps the implementation.
  getDashboardData.mockClear();
  vi.spyOn(VisitPlanService.prototype, 'getDashboardData').mockImplementation(getDashboardData);
});

/**
 * Null for `manager_id` makes the user the head of all teams; a manager but no reports makes him a
 * representative.
 */
const open = (manager_id: number | null, reports = true) =>
  openScreen(VisitPlanDashboardPage, {
    user: { manager_id },
    rows: [
      rowsOf(
        User,
        ...(reports ? ['Linh', 'Khoa'] : []).map((fullname, at) => ({
          ...{ uuid: fullname, id: at + 1, username: fullname, fullname, manager_id: 7 },
        })),
      ),
      rowsOf(Account, { uuid: 'prospect', id: 1, owner_id: 1, is_prospect: 1 }),
    ],
  });

type Screen = Awaited<ReturnType<typeof open>>;
const numbers = (screen: Screen) => screen.texts('app-figure-list dd').map(Number);

test('a manager sees his team, then one of its members', async () => {
  const screen = await open(99);
  expect(screen.text('app-whose-figures-bar')).toBe('Teams - Ann Lee Filters');
  // Visits are 10 + 20 + 30, today's are one for each of three people, and the single prospect
  // belongs to user 1.
  expect(numbers(screen)).toEqual([60, 3, 1, 0, 0]);
  // Three plans give goals of 3 × 40 = 120 and 3 × 80 = 240, of which 60 visits are 50 % and 25 %.
  expect(screen.texts('app-ring-card')).toEqual([
    'Adherence Engagement Strategy Actual MTD 50% Target 120 Executed 60',
    'Adherence Visit Plan Actual MTD 25% Target 240 Executed 60',
  ]);
  // Each row shows done, goal and the distance between them, as 10, 40 and 30.
  expect(screen.texts('tbody tr')).toEqual(['Ann Lee 10 40 30', 'Linh 20 40 20', 'Khoa 30 40 10']);

  await screen.tap('Adherence Engagement Strategy');
  await screen.tap('Filters');
  expect(screen.overlay()).toMatchObject({ component: DashboardFilterPopup, inputs: { selected: { type: 'team' } } });
  await screen.overlay().dismiss({ type: 'user', user: { id: 2, fullname: 'Khoa' } });
  await screen.settle();
  expect(numbers(screen)[0]).toBe(30);
  // There are bars for a team only, so the table goes when one person is chosen.
  expect(screen.texts('table')).toEqual([]);
});

test('the bars show the other measure', async () => {
  const screen = await open(null);
  expect(screen.text('app-whose-figures-bar')).toBe('Teams - All Filters');
  (screen.element.querySelector('.measure') as HTMLElement).click();
  await screen.settle();
  await screen.overlay().press('OK', 'Adherence Visit Plan');
  await screen.settle();
  // The head of all teams has no bar of his own here, since each bar belongs to one of his direct
  // reports.
  expect(screen.texts('tbody tr')).toEqual(['Linh 20 80 60', 'Khoa 30 80 50']);
});

test('a representative sees his own figures only', async () => {
  const screen = await open(99, false);
  expect([numbers(screen)[0], screen.text('app-whose-figures-bar'), screen.texts('table')]).toEqual([10, '', []]);
});

test('a manager who was faster than the first download gets his team when it has come', async () => {
  const screen = await open(99, false);
  // Stored after the page has read an empty team, so the user is a representative until the event
  // makes the page read again; then 10 + 20 visits count.
  await screen.store(User, { uuid: 'Linh', id: 1, username: 'linh', fullname: 'Linh', manager_id: 7 });
  screen.get(Events).publish('sync:finished');
  await screen.settle();
  expect(numbers(screen)[0]).toBe(30);
});

test('figures of the last two hours are not downloaded again; older ones stay when that fails', async () => {
  const screen = await open(99);
  await screen.enter();
  expect(getDashboardData).toHaveBeenCalledTimes(1);
  const storage = screen.get(KeyValueStorage);
  // Ages the stored figures far beyond two hours, so that the next entry has to download.
  await storage.set('ann.dashboard.latestSyncDate', '2024-01-01 08:00:00');
  getDashboardData.mockRejectedValueOnce(new Error('offline'));
  await screen.enter();
  expect(getDashboardData).toHaveBeenCalledTimes(2);
  expect(screen.text('.state')).toMatch(/years ago.*could not be downloaded/);
  // The rejected download leaves the stored rows in place.
  expect(numbers(screen)[0]).toBe(60);
  // The rejection was for one call, so this download succeeds and clears the failure.
  await screen.tap('Refresh');
  expect(screen.text('.state')).toBe('Last refreshed at: a few seconds ago');
  // The failure was reported as well as shown; `splice` also empties the list.
  expect(screen.errors.splice(0)).toHaveLength(1);
});
