import { vi } from 'vitest';
import { environment } from '../core/environment';
import { anAccount } from '../testing/builders';
import { createEngine } from '../testing/engine';
import { type Account, type Address, accountModels } from './entities/accounts';
import { DatabaseService } from './database.service';
import { LocalModelService } from './local-model.service';

class AccountService extends LocalModelService<Account> {
  modelType = accountModels.Account;
  tableAlias = 'account';
}

class AddressService extends LocalModelService<Address> {
  modelType = accountModels.Address;
  tableAlias = 'address';
}

const MAIN_ADDRESS = { table: 'addresses', alias: 'address', property: 'account_id', joinProperty: 'id' };
const live = { property: 'deleted_at', operator: '=', value: null } as const;

async function setUp() {
  environment.apploggw.enabled = false;
  const engine = await createEngine();
  await engine.openDatabase('ann');
  return engine.run(() => ({ accounts: new AccountService(), addresses: new AddressService() }));
}

const at = (time: string) => vi.setSystemTime(new Date(`2024-03-05T${time}Z`));

beforeEach(() => void vi.useFakeTimers({ toFake: ['Date'] }));
afterEach(() => void vi.useRealTimers());

test('stores only the columns that a record has, and reads them with joined ones', async () => {
  const { accounts, addresses } = await setUp();
  at('10:00:00');
  const made = await accounts.upsertLocalP(anAccount({ id: 7, name: 'Van Dijk' }));
  expect(made).toMatchObject({
    table: 'accounts',
    created_at: '2024-03-05 10:00:00',
    updated_at: '2024-03-05 10:00:00',
  });
  await accounts.upsertLocalP([{ uuid: made.uuid, name: 'Van Dyck' }, anAccount({ id: 8, name: 'Aarts' })]);
  await addresses.upsertLocalP([
    { type_id: 1, account_id: 7, city: 'Delft' },
    { type_id: 1, account_id: 7, city: 'Breda' },
  ]);
  const query = { condition: 'AND', rules: [live], orderBy: { sort: 'name,address_city' } } as const;
  const rows = await accounts.findLocalWhereP({ ...query, rules: [live] }, [MAIN_ADDRESS]);
  expect(rows.map(row => [row.name, (row as never)['address_city']])).toEqual([
    ['Aarts', null],
    ['Van Dyck', 'Breda'],
    ['Van Dyck', 'Delft'],
  ]);
  expect(rows[1].id).toBe(7);
  const inDelft = {
    condition: 'AND' as const,
    rules: [{ property: 'address.city', operator: 'like' as const, value: '%e%' }],
  };
  expect(await accounts.countWhereP(inDelft, [MAIN_ADDRESS])).toBe(1);
  expect(await accounts.countWhereP()).toBe(2);
});

test('pages of records have each record once, with a joined row that matches', async () => {
  const { accounts, addresses } = await setUp();
  await accounts.upsertLocalP(['c', 'a', 'B', 'd'].map((name, id) => anAccount({ id: id + 1, name })));
  const cities: [account_id: number, city: string][] = [
    [1, 'Delft'],
    [1, 'Breda'],
    [2, 'Ede'],
    [2, 'Delft'],
    [3, 'Delft'],
    [4, 'Breda'],
  ];
  await addresses.upsertLocalP(cities.map(([account_id, city]) => ({ type_id: 1, account_id, city })));
  const query = {
    condition: 'AND' as const,
    rules: [live, { property: 'address.city', operator: '=' as const, value: 'Delft' }],
    orderBy: { sort: 'name', caseInsensitive: true },
    groupBy: 'id',
    limit: 2,
  };
  const page = async (offset: number, more = {}) =>
    (await accounts.findLocalWhereP({ ...query, offset, ...more }, [MAIN_ADDRESS])).map(
      row => `${row.name} ${(row as never)['address_city']}`,
    );
  expect(await page(0)).toEqual(['a Delft', 'B Delft']);
  expect(await page(2)).toEqual(['c Delft']);
  expect(await page(0, { orderBy: { sort: 'address_city,name' }, limit: 3 })).toHaveLength(3);
  await accounts.upsertLocalP(['e', 'f'].map(name => anAccount({ name })));
  expect(await page(4, { rules: [live] })).toEqual(['e null', 'f null']);
  expect(await page(2, { rules: [live], orderBy: { sort: 'name', order: 'DESC' } })).toHaveLength(2);
});

test.each([
  ['%đại lý%', ['ĐẠI LÝ 5*', 'Đại lý Sơn [A]']],
  ['ĐẠI LÝ%', ['ĐẠI LÝ 5*', 'Đại lý Sơn [A]']],
  ['%lý_SƠN [%', ['Đại lý Sơn [A]']],
  ['%lý%5*', ['ĐẠI LÝ 5*']],
  ['%đ*%', []],
  ['%dai LY%', ['Dai ly']],
])('a search for %s finds letters in either case', async (value, names) => {
  const { accounts } = await setUp();
  await accounts.upsertLocalP(['Đại lý Sơn [A]', 'ĐẠI LÝ 5*', 'Dai ly'].map(name => anAccount({ name })));
  const rules = [{ property: 'name', operator: 'like', value }] as const;
  const found = await accounts.findLocalWhereP({ condition: 'AND', rules: [...rules], orderBy: { sort: 'name' } });
  expect(found.map(({ name }) => name).sort()).toEqual([...names].sort());
});

test('an edit in the second of the last sync stays due, and a stale copy takes nothing back', async () => {
  const { accounts } = await setUp();
  at('10:00:05');
  const received = anAccount({ uuid: 'a', id: 3, updated_at: '2024-03-05 09:00:00', synced_at: '2024-03-05 10:00:05' });
  await accounts.upsertLocalP({ ...received, noRefreshUpdateAt: true });
  const stale = { uuid: 'a', id: null, synced_at: null, name: 'y' };
  await accounts.upsertLocalP(stale);
  const row = await accounts.findOneLocalP({ uuid: 'a' });
  expect(row).toMatchObject({ id: 3, name: 'y', synced_at: '2024-03-05 10:00:05', updated_at: '2024-03-05 10:00:06' });
  expect(row!.needsSync()).toBe(true);
  expect(stale).toEqual({ uuid: 'a', id: null, synced_at: null, name: 'y' });
});

test('deleting decides on what is stored, not on the copy in hand', async () => {
  const { accounts } = await setUp();
  at('10:00:00');
  const [sent, unsent] = await accounts.upsertLocalP([anAccount({ name: 'sent' }), anAccount({ name: 'unsent' })]);
  await accounts.upsertLocalP({ uuid: sent.uuid, id: 1, synced_at: '2024-03-05 10:00:00', noRefreshUpdateAt: true });
  await accounts.deleteP([sent, unsent]);
  const left = await accounts.findLocalP({});
  expect(left.map(({ name, deleted_at }) => [name, deleted_at])).toEqual([['sent', '2024-03-05 10:00:01']]);
});

test('parallel writes and a failing one do not lose each other', async () => {
  const { accounts } = await setUp();
  const writes = Array.from({ length: 50 }, (_, index) => accounts.upsertLocalP(anAccount({ uuid: `u${index}` })));
  const failing = accounts.getEntityManager().transaction(async manager => {
    await manager.query(`UPDATE accounts SET name = 'lost'`);
    throw new Error('refused');
  });
  await expect(failing).rejects.toThrow('refused');
  await Promise.all(writes);
  expect(
    await accounts.countWhereP({ condition: 'AND', rules: [{ property: 'name', operator: '!=', value: 'lost' }] }),
  ).toBe(50);
});

test('a database that is closed and opened again takes every write', async () => {
  const { get, openDatabase } = await createEngine();
  await openDatabase('ann');
  await get(DatabaseService).closeDatabaseP();
  const source = await openDatabase('ann');
  const insert = 'INSERT INTO china_cities (uuid) VALUES (?)';
  for (const uuid of ['one', 'two']) await source.transaction(manager => manager.query(insert, [uuid]));
  expect(await source.query('SELECT uuid FROM china_cities')).toEqual([{ uuid: 'one' }, { uuid: 'two' }]);
});
