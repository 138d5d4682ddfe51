import { demoData } from '../../../backend/testing';
import type { User } from '../../data/entities/accounts';
import { startSignedIn } from '../testing';
import { AppStateService } from './app-state.service';
import { walkManagementTree } from './management-tree';
import { TeammemberService } from './teammember.service';
import { UserService } from './user.service';

const LOOP = 'loop';

/** Pairs of user and manager; the tree is read from user 1. */
test.each<[string, [number, number | null][], (number | string)[]]>([
  ['nobody below', [[1, null]], []],
  [
    'two levels',
    [
      [1, null],
      [2, 1],
      [3, 1],
      [4, 2],
    ],
    [2, 3, 4],
  ],
  [
    'his own manager',
    [
      [1, 1],
      [2, 1],
      [3, 2],
    ],
    [1, 2, LOOP],
  ],
  [
    'managers of each other',
    [
      [1, 2],
      [2, 1],
    ],
    [2, 1, LOOP],
  ],
])('management tree: %s', (_name, pairs, expected) => {
  const users = pairs.map(([id, manager_id]) => ({ id, manager_id }));
  const loops: string[] = [];
  const below = walkManagementTree(
    users[0],
    id => users.filter(({ manager_id }) => manager_id === id),
    () => loops.push(LOOP),
  );
  expect([...below.map(({ id }) => id), ...loops]).toEqual(expected);
});

const colleague = (id: number, values: object = {}) => ({
  uuid: `user-${id}`,
  id,
  username: `user${id}`,
  email: `${id}@example.com`,
  firstname: 'U',
  lastname: String(id),
  fullname: `U ${id}`,
  country_id: 152,
  manager_id: null,
  is_active: 1,
  left_varnhold: 0,
  roles: ['REP'],
  permissions: [],
  ...values,
});

const withColleagues = (...rows: ReturnType<typeof colleague>[]) => {
  const data = demoData({});
  data.resources['users'].push(...rows);
  return data;
};

test.each([
  ['sfa-1.0.0', [11, 12]],
  ['1.0.0', [11, 13]],
])('version %s downloads the colleagues of the country that count in its edition', async (version, expected) => {
  const data = withColleagues(
    colleague(11, { permissions: ['visit_plan_approval_brisco_app'] }),
    colleague(12, { is_active: 0 }),
    colleague(13, { left_varnhold: 1 }),
    colleague(14, { country_id: 21 }),
  );
  const { get, openDatabase, backend } = await startSignedIn(data, { version });
  await openDatabase('ann');
  await vi.waitFor(() => expect(get(AppStateService).state.appInfo).not.toBeNull());
  const users = get(UserService);
  await users.synchroniseOneWayP();
  const stored = await users.findLocalP();
  expect(stored.map(({ id }) => id)).toEqual(expected);
  expect(stored[0].assigned_roles).toBe('["REP"]');
  expect(await users.getApproverIds()).toEqual([11]);

  backend.switches.put({ resource: 'users', rows: [{ uuid: 'user-11', permissions: { data: [] } }] });
  await users.synchroniseOneWayP();
  expect(await users.getApproverIds()).toEqual([]);
  await backend.close();
});

test('reports, team managers and the accounts they work for', async () => {
  const teammembers = [1, 5, 6].map(id => ({
    uuid: `member-${id}`,
    teammember_id: id,
    teammember_type: 'TarvikPackages\\CrmModel\\Models\\User',
    targetable_id: 100 + id,
    targetable_type: 'TarvikPackages\\CrmModel\\Models\\Account',
  }));
  const { get, openDatabase, backend } = await startSignedIn(demoData({ teammembers }));
  await openDatabase('ann');
  const users = get(UserService);
  const rows = [
    colleague(1, { fullname: 'Zoe' }),
    colleague(5, { manager_id: 1, fullname: 'Bob' }),
    colleague(6, { manager_id: 5 }),
    colleague(7, { manager_id: 6, deleted_at: '2024-01-01 00:00:00' }),
  ];
  await users.upsertLocalP(rows.map(({ roles: _roles, permissions: _permissions, ...row }) => row) as Partial<User>[]);
  const ids = (list: { id: number | null }[]) => list.map(({ id }) => id);
  expect(ids(await users.getMinionList())).toEqual([5]);
  expect(await users.getUsersMinionIds({ id: 1, manager_id: null })).toEqual([5, 6]);
  // A deleted report still makes his manager a manager.
  expect((await users.getTeamManagerList({ id: 1, manager_id: null })).map(({ fullname }) => fullname)).toEqual([
    'Bob',
    'U 6',
    'Zoe',
  ]);
  expect(await users.getTeamManagerList({ id: 7, manager_id: 6 })).toEqual([]);

  const members = get(TeammemberService);
  await members.synchroniseOneWayP();
  expect((await members.findLocalAccountTeammembers()).map(row => row.targetable_id)).toEqual([101, 105]);
  expect((await members.findLocalAccountTeammembers(5)).map(row => row.targetable_id)).toEqual([105]);
  await backend.close();
});
