/*
 * Checks which standard lists a user gets, when they are downloaded, and how their values are
 * looked up afterwards. The engine starts with one set of ordinary lists and one of case lists on
 * the test backend, and the business area given to start() decides whether the case lists are
 * asked for at all. The synchronising tests then compare the stored items, the requests received
 * and the stored date.
 */
import { firstValueFrom } from 'rxjs';
import { demoData } from '../../../backend/testing';
import { User } from '../../data/entities/accounts';
import { toEntity } from '../../data/entity-copy';
import { KeyValueStorage } from '../../platform/key-value-storage';
import { startSignedIn } from '../testing';
import { StdListService } from './std-list.service';
import { wantedLists } from './wanted-lists';

/**
 * The key belongs to the user 'ann', and must match the one that the service builds from her
 * username.
 */
const DATE_KEY = 'ann.synchronisation.std_list_item.date';

const start = async (business_area = 'DECO') => {
  // A JSON Logic rule that holds when createPermissions equals the given value.
  const rule = (value: string) => JSON.stringify({ '==': [{ var: 'createPermissions' }, value] });
  const item = (id: string, conditions: string | null, parent_stdlist_item_id: string | null = null) => ({
    id,
    name: `Item ${id}`,
    parent_stdlist_item_id,
    conditions,
  });
  const data = demoData(
    {},
    {
      stdLists: [
        { name: 'SelectionVisitsStatus', options: { 350002: 'In Progress', 350001: 'Planned' } },
        { name: 'SelectionDirectOrderStatus', options: { 1: 'New' } },
      ],
      caseLists: [
        {
          name: 'case_symptom_level_1',
          items: [
            item('a', rule('RuVidedizi')),
            item('b', rule('Other')),
            item('c', 'null'),
            item('e', '{'),
            item('f', '{"nothing":[]}'),
          ],
        },
        { name: 'case_symptom_level_2', items: [item('d', null, 'b')] },
      ],
    },
  );
  // This has to be set before sign-in, as the service reads the business area from the stored
  // user.
  data.resources['users'][0]['business_area'] = business_area;
  const engine = await startSignedIn(data);
  await engine.openDatabase('ann');
  const lists = engine.get(StdListService);
  return { ...engine, lists, storage: engine.get(KeyValueStorage) };
};

test('lists follow from permissions and business area', () => {
  const user = (values: object) => toEntity(User, { roles: { data: [] }, ...values });
  const everybodys = wantedLists(user({}));
  expect(everybodys).toEqual(expect.arrayContaining(['SelectionCountries', 'SelectionVisitsStatus']));
  expect(everybodys).not.toContain('SelectionStoreTypes');
  const lists = wantedLists(
    user({ permissions: { data: ['ordering_tarvik_sfa_app', 'visit_plan_approval_tarvik_sfa_app'] } }),
  );
  // Both permissions bring this list, from two different groups, yet it may appear only once.
  expect(lists.filter(name => name === 'SelectionStoreTypes')).toHaveLength(1);
  const ofCoatings = wantedLists(user({ business_area: 'COATINGS' }));
  expect(ofCoatings).toEqual(expect.arrayContaining([...everybodys, 'SelectionMonths', 'SelectionOpportunityPhase']));
});

test('the wanted lists arrive, at most once a day', async () => {
  const { lists, storage, backend } = await start();
  const requests = () => backend.switches.received('/api/standard-list-options').length;
  await lists.synchroniseOneWayP();
  const items = await lists.findLocalStdListP('SelectionVisitsStatus');
  // Integer-like keys of an object are walked in ascending order, so 350001 comes first although
  // it is written second above.
  expect(items.map(({ id, uuid, value }) => [id, uuid, value])).toEqual([
    [350001, '350001', 'Planned'],
    [350002, '350002', 'In Progress'],
  ]);
  expect(items[1].i18n_key).toBe('stdlistitems.selectionvisitsstatus.inprogress');
  // The backend sends this list, but it is not among those wanted for ann, so it is dropped before
  // storing.
  expect(await lists.findLocalStdListP('SelectionDirectOrderStatus')).toEqual([]);
  expect(backend.switches.received('/sls/*')).toEqual([]);

  // Only Date is faked, so real timers keep running for the awaited work.
  vi.useFakeTimers({ now: Date.parse('2024-03-05T10:00:00Z'), toFake: ['Date'] });
  // This is 86399 seconds ago, one short of a day, so no second request is made.
  await storage.set(DATE_KEY, '2024-03-04 10:00:01');
  await lists.synchroniseOneWayP();
  expect(requests()).toBe(1);
  // Exactly 86400 seconds ago counts as due.
  await storage.set(DATE_KEY, '2024-03-04 10:00:00');
  await lists.synchroniseOneWayP();
  expect(requests()).toBe(2);
  expect(await storage.get(DATE_KEY)).toBe('2024-03-05 10:00:00');
  vi.useRealTimers();
  await backend.close();
});

test('users of the coatings business get the case items that they may create', async () => {
  const { lists, storage, backend } = await start('COATINGS');
  backend.switches.fault({ path: '/sls/api/v1/stdlists', status: 503 });
  await expect(lists.synchroniseOneWayP()).rejects.toMatchObject({ status: 503 });
  // The ordinary lists were stored before the failure, but the date is written last, so the next
  // call starts over instead of being skipped.
  expect(await storage.get(DATE_KEY)).toBeNull();

  await lists.synchroniseOneWayP();
  // Only 'a' has a rule that holds: 'b' asks for another value, 'c' has an empty rule, 'e' is
  // broken JSON and 'f' uses an unknown operator.
  expect((await lists.findLocalStdListP('SelectionCaseSymptomLevel1')).map(({ uuid }) => uuid)).toEqual(['a']);
  // Rules are applied to level 1 only, so 'd' stays without one, and it keeps its parent 'b'
  // although that item was left out.
  expect(await lists.findLocalStdListP('SelectionCaseSymptomLevel2')).toMatchObject([
    { uuid: 'd', id: null, value: 'Item d', parent_stdlist_item_uuid: 'b' },
  ]);
  await backend.close();
});

test('values for the ids of a record', async () => {
  const { lists, backend } = await start('COATINGS');
  await lists.synchroniseOneWayP();
  const attach = (record: object | null) =>
    firstValueFrom(lists.attachStdListItemValueTo(record, 'SelectionVisitsStatus', 'status_id', 'status'));
  expect(await attach({ status_id: 350001 })).toEqual({ status_id: 350001, status: 'Planned' });
  expect(await attach({ status_id: null })).toEqual({ status_id: null, status: null });
  expect(await attach(null)).toBeNull();
  // The items of the case lists have no id.
  expect(await lists.findStdListByIdP(null)).toBeNull();
  expect(await firstValueFrom(lists.findStdListByIds([]))).toEqual([]);

  await lists.upsertLocalP(lists.buildStandardListItem(5, '5', 'SelectionSpecificationTypes', 'Paint'));
  const values = (text: string) => firstValueFrom(lists.specificationsTypesIdsToValue(text));
  // An unknown id gives an empty text in its own place, so the values still line up with the ids:
  // 6 is missing, 5 is 'Paint'.
  expect(await values('[6,5]')).toEqual(['', 'Paint']);
  expect(await values('null')).toEqual([]);
  await backend.close();
});

test('a list that was asked for before shows what a download brings, and is the one of who is signed in', async () => {
  const { lists, openDatabase } = await start();
  const type = 'SelectionCountries';
  const values = async () => (await lists.findLocalStdListP(type)).map(({ value }) => value);
  await lists.upsertLocalP([lists.buildStandardListItem(1, '1', type, 'Holland')]);
  expect(await values()).toEqual(['Holland']);
  await lists.upsertLocalP([lists.buildStandardListItem(1, '1', type, 'Netherlands')]);
  // Without the reset after an upsert, the remembered 'Holland' would come back.
  expect(await values()).toEqual(['Netherlands']);
  // Opening another user's database must also drop what was remembered for ann.
  await openDatabase('ben');
  expect(await values()).toEqual([]);
});
