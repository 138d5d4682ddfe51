import { demoData } from '../../../backend/testing';
import { USER_KEY } from '../../core/signed-in-user';
import { DatabaseService } from '../../data/database.service';
import { Account, Address, Contact, OcfAccountType3 } from '../../data/entities/accounts';
import { DirectOrder } from '../../data/entities/orders';
import { Visit } from '../../data/entities/visits';
import type { ModelClass } from '../../data/models';
import { KeyValueStorage } from '../../platform/key-value-storage';
import { anAccount } from '../../testing/builders';
import { startSignedIn, storeRows } from '../testing';
import { AccountService } from './account.service';

const DELETED = '2024-01-01 00:00:00';

async function start(accounts: Partial<Account>[], resources = {}) {
  const engine = await startSignedIn(demoData(resources));
  await engine.openDatabase('ann');
  await storeRows(engine, Account, accounts);
  return { ...engine, service: engine.get(AccountService) };
}

const ids = (rows: { id: number | null }[]) => rows.map(({ id }) => id);

afterEach(() => vi.useRealTimers());

test('plan figures count what is not deleted', async () => {
  const owned = { owner_id: 1, is_prospect: 0, engagement_target: 2 };
  const { service, get, backend } = await start([
    { id: 1, ...owned },
    { id: 2, ...owned },
    { id: 3, ...owned, is_prospect: 1, engagement_target: 1 },
    { id: 4, ...owned, engagement_target: 0 },
    { id: 5, ...owned, engagement_target: 1, deleted_at: DELETED },
    { id: 6, ...owned, owner_id: 2 },
  ]);
  const visit = (account_id: number, more = {}) => ({ account_id, visit_plan_uuid: 'p', ...more });
  await storeRows({ get }, Visit, [
    ...[1, 1, 2, 3, 5, 6].map(id => visit(id)),
    visit(2, { deleted_at: DELETED }),
    visit(4, { visit_plan_uuid: 'other' }),
  ]);
  expect(await service.getPlannedAccounts('p', 1)).toBe(3);
  expect(await service.getFullyPlannedAccounts('p', 1)).toBe(1);
  expect(await service.countUnplannedByVisitPlan({ uuid: 'p', owner_id: 1 })).toBe(1);
  expect([await service.getEngagementTarget(), await service.getEngagementTarget(3)]).toEqual([5, 0]);
  expect(await service.getProspectAmount()).toBe(1);
  await backend.close();
});

test('accounts by the age of their latest order', async () => {
  vi.useFakeTimers({ now: new Date('2024-03-20T10:00:00Z'), toFake: ['Date'] });
  const customer = { type_id: 90001, is_prospect: 0 };
  const orders: [account: number, placed: string, more?: object][] = [
    [1, '2024-03-11T18:00:00'],
    [2, '2024-03-12T10:00:00'],
    [3, '2024-02-01T10:00:00'],
    [3, '2024-03-19T10:00:00'],
    [4, '2024-02-01T10:00:00'],
    [4, '2024-03-19T10:00:00', { deleted_at: DELETED }],
    [5, '2024-02-01T10:00:00', { sent_cancellation_at: DELETED }],
    [6, '2024-02-01T10:00:00'],
    [7, '2024-02-01T10:00:00'],
    [8, '2024-03-19T10:00:00', { id: null }],
  ];
  const { service, get, backend } = await start([
    ...[1, 2, 3, 4, 5, 8, 9].map(id => ({ id, ...customer })),
    { id: 6, ...customer, type_id: 90003 },
    { id: 7, ...customer, is_prospect: 1 },
  ]);
  await storeRows(
    { get },
    DirectOrder,
    orders.map(([account_id, placed, more], index) => {
      const submitted_at = new Date(placed).toISOString().slice(0, 19).replace('T', ' ');
      return { id: index + 1, account_id, submitted_at, created_at: '2020-01-01 00:00:00', ...more };
    }),
  );
  expect(ids(await service.getAccountsWithNoOrdersLastWeek())).toEqual([1, 4]);
  expect(ids(await service.getAccountsWithNoOrdersLastMonth())).toEqual([4]);
  expect(ids(await service.getAccountsWithNoOrders()).sort()).toEqual([8, 9]);
  await backend.close();
});

test('stores are found by name and main address and come with their main contact', async () => {
  const shop = { ocf_account_type_3_id: OcfAccountType3.SSO, store_type_id: 12 };
  const { service, get, backend } = await start([
    { id: 1, ...shop, name: 'Verf & Co' },
    { id: 2, ...shop, name: 'De Kwast', store_type_id: 13 },
    { id: 3, name: 'Verf Groothandel' },
    { id: 4, ...shop, name: 'Verf Weg', deleted_at: DELETED, store_type_id: 14 },
  ]);
  await storeRows({ get }, Address, [
    { account_id: 2, main_address: 1, city: 'Verfdorp' },
    { account_id: 2, main_address: 0, city: 'Elders' },
  ]);
  await storeRows({ get }, Contact, [
    { account_id: 2, full_name: 'Jan', account_main_contact: 1 },
    { account_id: 2, full_name: 'Piet', account_main_contact: 0 },
  ]);
  const found = await service.findStores({ searchQuery: 'verf' });
  expect(ids(found).sort()).toEqual([1, 2]);
  expect(found).toContainEqual(expect.objectContaining({ contact_full_name: 'Jan', address_city: 'Verfdorp' }));
  const filterBy = { property: 'store_type_id', operator: '=', value: 12 } as const;
  expect(ids(await service.findStores({ filterBy }))).toEqual([1]);
  expect((await service.getAccountStoreTypes()).sort()).toEqual([12, 13]);
  await backend.close();
});

test('deleting accounts takes their addresses and contacts along, the deleted ones too', async () => {
  const { service, get, backend } = await start([{ id: 1 }, { id: 2 }, { id: 3 }]);
  await storeRows(
    { get },
    Address,
    [1, 1, 2, 3].map(account_id => ({ account_id })),
  );
  await storeRows({ get }, Contact, [{ account_id: 2, deleted_at: DELETED }, { account_id: 3 }]);
  await service.deleteLocalP((await service.findLocalP()).filter(({ id }) => id !== 3));
  const left = (type: ModelClass<{ account_id: number | null }>) => get(DatabaseService).getRepository(type).find();
  expect(ids(await service.findLocalP({}))).toEqual([3]);
  expect([...(await left(Address)), ...(await left(Contact))].map(({ account_id }) => account_id)).toEqual([3, 3]);
  await backend.close();
});

test('a user downloads his own active accounts with their main address, an approver those of others too', async () => {
  const account = (id: number, more = {}) => ({ ...anAccount(), uuid: `a${id}`, id, owner_id: 1, ...more });
  const { service, get, backend } = await start([], {
    accounts: [account(1), account(2, { status_id: 110019 }), account(3, { owner_id: 2 })],
    addresses: [{ uuid: 'b', account_id: 1, address: 'Dam 1', lat: '52.1', lon: '4.9' }],
  });
  await service.synchroniseOneWayP();
  expect(await service.findLocalP()).toMatchObject([{ id: 1, primary_address: 'Dam 1', primary_address_lon: '4.9' }]);
  const storage = get(KeyValueStorage);
  const user = await storage.get<object>(USER_KEY);
  await storage.set(USER_KEY, { ...user, permissions: { data: ['visit_plan_approval_tarvik_sfa_app'] } });
  expect((await service.getRemoteDataP('2016-01-01 00:00:00')).map(({ uuid }) => uuid)).toEqual(['a1', 'a3']);
  await backend.close();
});
