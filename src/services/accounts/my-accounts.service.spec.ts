import { demoData } from '../../../backend/testing';
import { Feedback } from '../../core/feedback';
import { DatabaseService } from '../../data/database.service';
import { OwnerDelegation } from '../../data/entities/links';
import { DirectOrder } from '../../data/entities/orders';
import { CalendarEvent, Visit } from '../../data/entities/visits';
import { anAccount } from '../../testing/builders';
import { startSignedIn, storeRows } from '../testing';
import { MyAccountsService } from './my-accounts.service';

afterEach(() => vi.useRealTimers());

async function start(resources = {}) {
  const engine = await startSignedIn(demoData(resources), {}, [{ provide: Feedback, useValue: {} }]);
  await engine.openDatabase('ann');
  return { ...engine, service: engine.get(MyAccountsService) };
}

test('accounts bring their last order and completed visit along, but take no unsent change', async () => {
  const server = { owner_id: 1, account_id: 1, created_at: '2024-01-01 00:00:00', updated_at: '2024-01-02 00:00:00' };
  const visit = (id: number, status_id: number, more = {}) => ({ ...server, uuid: `v${id}`, id, status_id, ...more });
  const event = (id: number, start: string) => ({ ...server, uuid: `e${id}`, eventable_id: id, start, end: start });
  const visitType = 'TarvikPackages\\CrmModel\\Models\\Visit';
  const required = { pricelist_id: 1, campaign_id: 1, wholesaler_id: 1, status_id: 1, order_date: '2024-01-01' };
  const engine = await start({
    accounts: [
      { ...anAccount(), uuid: 'a1', id: 1, owner_id: 1 },
      { ...anAccount(), uuid: 'a2', id: 2, owner_id: 1 },
    ],
    visits: [visit(1, 350003), visit(2, 350001)],
    'calendar-events': [event(1, '2024-01-01 09:00:00'), event(2, '2024-01-05 09:00:00')].map((row, index) => ({
      ...row,
      eventable_type: visitType,
      eventable_uuid: `v${index + 1}`,
    })),
    'direct-orders': [{ ...server, ...required, uuid: 'o1', id: 1, cancellation_reason: 'server' }],
  });
  await storeRows(engine, DirectOrder, [
    { uuid: 'o1', id: 1, account_id: 1, cancellation_reason: 'typed offline', updated_at: '2024-02-01 00:00:00' },
  ]);
  const repository = engine.get(DatabaseService);
  await repository.getRepository(DirectOrder).update('o1', { synced_at: '2024-01-15 00:00:00' });
  await engine.service.synchroniseOneWayP();
  expect(await engine.service.countWhereP()).toBe(2);
  expect((await repository.getRepository(Visit).find()).map(({ uuid }) => uuid)).toEqual(['v1']);
  expect((await repository.getRepository(CalendarEvent).find()).map(({ uuid }) => uuid)).toEqual(['e1']);
  const [order] = await repository.getRepository(DirectOrder).find();
  expect(order.cancellation_reason).toBe('typed offline');
  await engine.backend.close();
});

test('the colleagues who hand over accounts today, each once', async () => {
  vi.useFakeTimers({ now: new Date('2024-03-20T12:00:00'), toFake: ['Date'] });
  const engine = await start();
  const delegation = (source_user_id: number, start_date: string, end_date: string, more = {}) => ({
    source_user_id,
    start_date,
    end_date,
    ...more,
  });
  await storeRows(engine, OwnerDelegation, [
    delegation(7, '2024-03-01', '2024-03-20'),
    delegation(7, '2024-03-20', '2024-04-01'),
    delegation(8, '2024-03-01', '2024-03-19'),
    delegation(9, '2024-03-21', '2024-04-01'),
    delegation(5, '2024-03-01', '2024-04-01', { deleted_at: '2024-03-02 00:00:00' }),
  ]);
  expect(await engine.service.getAllDelegatedAccounstOwnerIds()).toEqual([7]);
  await engine.backend.close();
});
