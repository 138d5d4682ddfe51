import { DatabaseService } from '../../data/database.service';
import { CalendarEvent, Visit, VisitPlan } from '../../data/entities/visits';
import { openScreen } from '../../testing/screen';
import { QuentaNewVisitPlanPopup } from './quenta-new-visit-plan.popup';
import { plansOf, visitsOf } from './testing';

beforeEach(() => void vi.useFakeTimers({ toFake: ['Date'], now: new Date(2024, 1, 20, 12) }));
afterEach(() => void vi.useRealTimers());

const february = { name: 'February', month: 2, year: 2024, start_date: '2024-02-01', end_date: '2024-02-29' };

async function chooseFebruary() {
  const screen = await openScreen(QuentaNewVisitPlanPopup, {
    rows: [
      plansOf(february),
      ...visitsOf('plan', [1, '2024-02-01'], [2, '2024-02-02'], [3, '2024-02-02'], [9, '2024-02-02']),
    ],
  });
  expect(screen.text()).toContain('Mar 2024');
  screen.page.previousVPasTemplate.set(true);
  await screen.settle();
  expect(screen.page.canCreate()).toBe(false);
  await screen.fill('Previous Visit Plans', screen.page.visitPlanList()[0]);
  return screen;
}

test('a month gets the visits of an earlier one, weekday by weekday', async () => {
  const screen = await chooseFebruary();
  await screen.tap('Create');
  const [plan] = await screen.read(VisitPlan, { month: 3 });
  expect(plan).toMatchObject({ name: 'Mar 2024', start_date: '2024-03-01', end_date: '2024-03-31', owner_id: 7 });
  const visits = await screen.read(Visit, { visit_plan_uuid: plan.uuid });
  expect(visits.map(({ account_id, sort_order }) => [account_id, sort_order])).toEqual([
    [2, 0],
    [3, 1],
  ]);
  expect(await screen.read(CalendarEvent, { eventable_uuid: visits[0].uuid })).toMatchObject([
    { start: '2024-03-01 00:00:00', is_all_day_event: 1 },
  ]);
  expect(await screen.jobs()).toMatchObject([{ eventParams: { table: 'visit_plans', uuid: plan.uuid } }]);
  expect(screen.visited).toEqual([`/sfa-quenta/visit-planning/${plan.uuid}`]);
});

test('visits are stored together with their plan or not at all', async () => {
  const screen = await chooseFebruary();
  const refuse = 'BEFORE INSERT ON visit_plans BEGIN SELECT RAISE(ABORT, "full"); END';
  await screen.get(DatabaseService).getConnection().query(`CREATE TRIGGER full ${refuse}`);
  await screen.tap('Create');
  expect(await screen.read(Visit)).toHaveLength(4);
  expect(await screen.jobs()).toEqual([]);
});

test('without a free month nothing can be made', async () => {
  const months = ['2024-02-01', '2024-03-01', '2024-04-01'];
  const plans = months.map((start_date, at) => ({ ...february, uuid: `${at}`, start_date }));
  const screen = await openScreen(QuentaNewVisitPlanPopup, { rows: [plansOf(...plans)] });
  expect(screen.text()).toContain('more than 3 months in advance');
  expect(screen.page.canCreate()).toBe(false);
});
