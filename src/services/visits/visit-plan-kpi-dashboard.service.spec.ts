import { Account } from '../../data/entities/accounts';
import { CalendarEvent, Visit, VisitStatus } from '../../data/entities/visits';
import { createEngine } from '../../testing/engine';
import { storeRows } from '../testing';
import { DashboardMonth, VisitPlanKPIDashboardService } from './visit-plan-kpi-dashboard.service';

const { COMPLETED, PLANNED } = VisitStatus;

test('accounts nobody visits, and visits that serve the targets of the month', async () => {
  vi.useFakeTimers({ now: new Date(2024, 2, 20, 10), toFake: ['Date'] });
  const engine = await createEngine();
  await engine.openDatabase('ann');
  await storeRows(
    engine,
    Account,
    [1, 2, 3, 4].map(id => ({ uuid: `${id}`, id, owner_id: 9, is_prospect: 0, engagement_target: id === 1 ? 2 : 3 })),
  );
  const visits: [account_id: number, start: string, status_id: VisitStatus][] = [
    [1, '2024-03-01 10:00:00', COMPLETED],
    [1, '2024-03-02 10:00:00', COMPLETED],
    [1, '2024-03-03 10:00:00', COMPLETED],
    [2, '2024-03-21 10:00:00', PLANNED],
    [3, '2024-02-18 10:00:00', COMPLETED],
    [4, '2024-03-19 10:00:00', PLANNED],
  ];
  await storeRows(
    engine,
    Visit,
    visits.map(([account_id, , status_id], id) => ({ uuid: `${id}`, id: id + 1, owner_id: 9, account_id, status_id })),
  );
  await storeRows(
    engine,
    CalendarEvent,
    visits.map(([, start], id) => ({ uuid: `${id}`, eventable_id: id + 1, start })),
  );
  const figures = engine.get(VisitPlanKPIDashboardService);
  const userIds = [9];
  expect(await figures.getUnvisitAccountsNumber({ userIds })).toBe(2);
  expect(await figures.getUnvisitAccountsNumber()).toBe(0);
  expect(await figures.getAdherenceToTheEngagementStrategyData({ userIds })).toEqual({ executed: 2, target: 8 });
  const february = { userIds, month: DashboardMonth.FEV };
  expect(await figures.getAdherenceToTheEngagementStrategyData(february)).toEqual({ executed: 1, target: 3 });
  expect(await figures.getAdherenceToTheEngagementStrategyData()).toEqual({ executed: 0, target: 0 });
  vi.useRealTimers();
});
