/*
 * Drives SearchListBase against an engine with an opened database, so paging, counting and
 * searching run through real queries. Each test gets its own engine and list from setUp, stores
 * rows through the same service the list reads, and then acts as the user or a finished sync
 * would: entering the page, scrolling, searching or publishing view:update. Loads often run
 * unawaited, so tests wait on the list's signals before they compare. Expected sizes rest on the
 * default page of 20 rows.
 */
import { Injectable, inject } from '@angular/core';
import { ModalController } from '@ionic/angular';
import { SyncType } from '../../background/sync-info';
import { SyncService } from '../../background/sync.service';
import { Events } from '../../core/events';
import { Account, Contact } from '../../data/entities/accounts';
import { Pricelist } from '../../data/entities/orders';
import { LocalModelService } from '../../data/local-model.service';
import { ValidityModelService } from '../../sync/validity-model.service';
import { anAccount } from '../../testing/builders';
import { createEngine } from '../../testing/engine';
import { UtilityService } from '../feedback/utility.service';
import { SearchListBase } from './search-list-base';

/**
 * Provided in root, so a test and its list share one instance: a spy set on it sees the list's own
 * reads.
 */
@Injectable({ providedIn: 'root' })
class AccountRows extends LocalModelService<Account> {
  readonly modelType = Account;
  readonly tableAlias = 'account';
}

@Injectable({ providedIn: 'root' })
class PricelistRows extends ValidityModelService<Pricelist> {
  readonly modelType = Pricelist;
  readonly tableAlias = 'pricelist';
  readonly modelApiPath = 'pricelists';
}

class AccountList extends SearchListBase<Account> {
  /**
   * Public and writable here, unlike in the base class, so that a test can switch it on before the
   * list is entered.
   */
  override followsSyncs = false;
  readonly dataSetService = inject(AccountRows);
  override whereQuery = { condition: 'AND' as const, rules: [], orderBy: { sort: 'name' } };
}

async function setUp<L>(type: new () => L) {
  const screen = [ModalController, UtilityService].map(provide => ({ provide, useValue: {} }));
  const engine = await createEngine({}, screen);
  await engine.openDatabase('ann');
  const accounts = engine.get(AccountRows);
  // The list calls inject() in its field initialisers, which Angular allows only in an injection
  // context; a plain new outside of run would throw.
  return { ...engine, accounts, list: engine.run(() => new type()) };
}

/**
 * The padding makes the order by name equal the order by number, so the row at index 30 is Store
 * 030.
 */
const named = (count: number) =>
  Array.from({ length: count }, (_, index) => anAccount({ name: `Store ${String(index).padStart(3, '0')}` }));

const searchFor = (value: string) => ({ target: { value } }) as unknown as Event;

test.each([
  [0, [0]],
  [20, [20]],
  [40, [20, 40]],
  [45, [20, 40, 45]],
])('%i rows show as %j and nothing is read after the last', async (count, sizes) => {
  const { list, accounts } = await setUp(AccountList);
  if (count) await accounts.upsertLocalP(named(count));
  const reads = vi.spyOn(accounts, 'findLocalWhereP');
  const shown: number[] = [];
  list.ionViewWillEnter();
  for (;;) {
    await vi.waitUntil(() => !list.isLoading());
    shown.push(list.dataSet().length);
    if (!list.hasMore()) break;
    // isLoading turns true before this call first waits, so the wait at the top of the loop cannot
    // pass on the previous page.
    void list.loadMoreData();
  }
  expect(shown).toEqual(sizes);
  expect(reads).toHaveBeenCalledTimes(sizes.length);
  expect(new Set(list.dataSet().map(({ uuid }) => uuid)).size).toBe(count);
});

test('a list opened before the first sync has ended fills itself, and then stays as it is', async () => {
  const { list, accounts, get } = await setUp(AccountList);
  list.ionViewWillEnter();
  await vi.waitUntil(() => list.total() === 0);
  // The first event finds no rows and reloads. The second finds one row, a read that was not cut
  // short and followsSyncs off, so the further rows stay unseen.
  for (const count of [1, 2]) {
    await accounts.upsertLocalP(named(count));
    get(Events).publish('view:update');
    await vi.waitUntil(() => !list.isLoading());
    expect(list.dataSet()).toHaveLength(1);
  }
});

test('a list that follows syncs shows what one has brought, down to where the user reads', async () => {
  const { list, accounts, get } = await setUp(AccountList);
  list.followsSyncs = true;
  await accounts.upsertLocalP(named(60));
  list.ionViewWillEnter();
  await vi.waitUntil(() => !list.isLoading());
  await list.loadMoreData();
  // Row 30 lies on the second page, so a refresh of the first page alone would miss it. The new
  // name still sorts between Store 030 and Store 031, which keeps the index.
  await accounts.updateLocal(list.dataSet()[30]!.uuid, { name: 'Store 030 renamed' });
  get(Events).publish('view:update');
  await vi.waitUntil(() => list.dataSet()[30]!.name === 'Store 030 renamed');
  expect(list.dataSet()).toHaveLength(40);
});

test('a list that the user comes back to shows what has changed, down to where he was', async () => {
  const { list, accounts } = await setUp(AccountList);
  await accounts.upsertLocalP(named(60));
  list.ionViewWillEnter();
  await vi.waitUntil(() => !list.isLoading());
  await list.loadMoreData();
  await accounts.updateLocal(list.dataSet()[30]!.uuid, { name: 'Store 030 renamed' });
  // Entering with rows on show refreshes instead of reloading, even with followsSyncs off: 40 rows
  // show, so two pages are read before the list is replaced.
  list.ionViewWillEnter();
  await vi.waitUntil(() => !list.isLoading());
  await vi.waitFor(() => expect(list.dataSet()[30]?.name).toBe('Store 030 renamed'));
  expect(list.dataSet()).toHaveLength(40);
});

test.each(['before', 'after'])('a list that is scrolled just %s a sync ends shows the next rows', async order => {
  const { list, accounts, get } = await setUp(AccountList);
  list.followsSyncs = true;
  await accounts.upsertLocalP(named(60));
  list.ionViewWillEnter();
  await vi.waitUntil(() => !list.isLoading());
  // If the scroll comes first, the refresh finds it loading, wants 20 + 20 rows and overtakes it.
  // If the refresh comes first, the scroll only raises its wanted rows from 20 to 40.
  const steps = [() => void list.loadMoreData(), () => get(Events).publish('view:update')];
  for (const step of order === 'before' ? steps : steps.reverse()) step();
  await vi.waitUntil(() => !list.isLoading());
  await vi.waitFor(() => expect(list.dataSet()).toHaveLength(40));
});

test('a list read during a download is read anew when all rows have come', async () => {
  const { list, accounts, get } = await setUp(AccountList);
  // A reload that begins during a full sync marks the list as cut short. That mark alone makes the
  // later event reload it, since it already shows two rows and does not follow syncs.
  const info = vi.spyOn(get(SyncService), 'getSyncInfo').mockReturnValue({ is_syncing: true, type: SyncType.FULL });
  await accounts.upsertLocalP(named(2));
  list.ionViewWillEnter();
  await vi.waitUntil(() => list.total() === 2);
  info.mockRestore();
  await accounts.upsertLocalP(named(5));
  get(Events).publish('view:update');
  await vi.waitUntil(() => !list.isLoading());
  expect(list.dataSet()).toHaveLength(7);
});

test('a join that doubles the rows hides no record', async () => {
  const { list, accounts, get } = await setUp(AccountList);
  await accounts.upsertLocalP(named(30).map((account, index) => ({ ...account, id: index + 1 })));
  // Contacts c0 and c30 both belong to account 1, and so on: every account joins two rows. The
  // list counts distinct uuids towards the total, because counting rows could end it before the
  // last account.
  const contacts = Array.from({ length: 60 }, (_, index) => ({ uuid: `c${index}`, account_id: (index % 30) + 1 }));
  const stored = get(AccountRows).getEntityManager();
  for (const { uuid, account_id } of contacts) {
    await stored.insert(Contact, { uuid, account_id, first_name: '', last_name: '' } as Contact);
  }
  list.relations = [{ table: 'contacts', alias: 'contact', property: 'account_id', joinProperty: 'id' }];
  await list.reload();
  while (list.hasMore()) await list.loadMoreData();
  expect(new Set(list.dataSet().map(({ id }) => id)).size).toBe(30);
});

test('a page whose rows are all left out is followed by the next one', async () => {
  class LateStores extends AccountList {
    /**
     * Of 45 stores only 042 to 044 remain. The pages at offsets 0 and 20 come out empty and are
     * passed over within the same load; the third has 5 rows, fewer than 20, and ends the list.
     */
    protected override prepareRows = (rows: Account[]) => rows.filter(({ name }) => name >= 'Store 042');
  }
  const { list, accounts } = await setUp(LateStores);
  await accounts.upsertLocalP(named(45));
  await list.reload();
  expect([list.dataSet().length, list.hasMore()]).toEqual([3, false]);
});

test('a search overtakes the load that still runs, and keeps to the list', async () => {
  const { list, accounts } = await setUp(AccountList);
  const [first, second, third] = ['Amsterdam', 'Hamstead', 'Utrecht'].map(name => anAccount({ name }));
  await accounts.upsertLocalP([first, { ...second, industry_id: 2 }, { ...third, industry_id: 3 }]);
  // Amsterdam and Hamstead both match the search, but industry 2 keeps Hamstead out. Utrecht meets
  // the list's rules and not the search, so it would show if the search merely joined the OR.
  const rules = [1, 3].map(value => ({ property: 'industry_id', operator: '=' as const, value }));
  list.getWhereQuery = () => ({ condition: 'OR', rules });

  const { promise, resolve } = Promise.withResolvers<void>();
  // Bound before the spy replaces the method, so the delayed call still reaches the real read.
  const read = accounts.findLocalWhereP.bind(accounts);
  vi.spyOn(accounts, 'findLocalWhereP').mockImplementationOnce((...query) => promise.then(() => read(...query)));
  const slow = list.reload();
  // The held-back answer serves one call only. Waiting until the slow load has taken it keeps the
  // search from getting it instead.
  await vi.waitUntil(() => vi.mocked(accounts.findLocalWhereP).mock.calls.length);
  await list.onInputSearchTerm(searchFor('ams '));
  resolve();
  await slow;
  expect([list.dataSet().map(({ name }) => name), list.total()]).toEqual([['Amsterdam'], 1]);
});

test('a failed page is told, and read by the next attempt', async () => {
  const { list, accounts, errors } = await setUp(AccountList);
  await accounts.upsertLocalP(named(30));
  await list.reload();
  vi.spyOn(accounts, 'findLocalWhereP').mockRejectedValueOnce(new Error('disk'));
  const complete = vi.fn();
  // The page number moves on only after a successful read, so the next attempt asks for offset 20
  // again. The scroll event is completed despite the failure, or the scroller would go on waiting.
  await list.loadMoreData({ target: { complete } });
  expect([list.hasFailed(), list.dataSet().length, errors.length]).toEqual([true, 20, 1]);
  expect(complete).toHaveBeenCalledOnce();
  await list.loadMoreData();
  expect([list.hasFailed(), list.dataSet().length, list.hasMore()]).toEqual([false, 30, false]);
});

test('rows that are not valid today are not counted', async () => {
  class Pricelists extends SearchListBase<Pricelist> {
    readonly dataSetService = inject(PricelistRows);
  }
  const { list, get } = await setUp(Pricelists);
  const pricelist = (name: string, valid_to: string | null) => ({
    ...{ name, valid_from: '2020-01-01', valid_to },
    ...{ status_id: 1, country_id: 1, type_id: 1, currency_id: 1 },
  });
  await get(PricelistRows).upsertLocalP([pricelist('now', null), pricelist('old', '2021-01-01')]);
  await list.reload();
  // The count takes in the service's read rules as well; without them the expired price list would
  // make the total 2 beside a single row.
  expect([list.total(), list.dataSet().length]).toEqual([1, 1]);
});
