import { User } from '../data/entities/accounts';
import { AppName } from '../services/users/app-state.service';
import { stepsFor } from './sync-step';
import { fullSyncGroups } from './sync-steps';

const CRM_PLANNING = ['visit_planning_management_brisco_app', 'visit_plan_approval_brisco_app'];
const CRM_ALL = [
  'specification_management_brisco_app',
  'activities_brisco_app',
  'ordering_tarvik_brisco_app',
  ...CRM_PLANNING,
];

function countSteps(edition: AppName, permissions: string[], { area = 'DECO', roles = [] as string[] } = {}) {
  const user = Object.assign(new User(), {
    business_area: area,
    permissions: { data: permissions },
    roles: { data: roles },
  });
  const names = stepsFor(fullSyncGroups[edition], user).map(({ service }) => (service as { name: string }).name);
  expect(names.splice(0, 2)).toEqual(['ModelAccessCheck', 'StdListService']);
  return Object.fromEntries([...Map.groupBy(names, name => name)].map(([name, { length }]) => [name, length]));
}

test('the CRM edition runs a group for each permission, and a service as often as it is listed', () => {
  expect(countSteps(AppName.BRC, [])).toEqual({});
  expect(countSteps(AppName.BRC, CRM_PLANNING.slice(0, 1))).toEqual({});
  expect(countSteps(AppName.BRC, CRM_PLANNING)).toEqual({ UserService: 1 });
  expect(countSteps(AppName.BRC, CRM_ALL, { area: 'COATINGS', roles: ['CRM_APP_VISIT_PLAN'] })).toMatchObject({
    UserService: 5,
    AccountService: 3,
    TaskService: 1,
  });
});

test('only a manager of those who visit stores skips the check of their answers', () => {
  const options = { area: 'COATINGS', roles: ['CRM_APP_VISIT_PLAN'] };
  expect(countSteps(AppName.BRC, CRM_ALL, options)).not.toHaveProperty('LoggerService');
  expect(countSteps(AppName.BRC, CRM_ALL, { area: 'COATINGS' })).toHaveProperty('LoggerService', 1);
});

test.each<[string[], string[]]>([
  [['visit_plan_approval_tarvik_sfa_app'], ['UserService', 'MyAccountsService', 'TeammemberService']],
  [['ordering_tarvik_sfa_app'], ['UserService', 'MyAccountsService', 'ProductStoreTypeService']],
  [
    ['ordering_tarvik_sfa_app', 'order_use_pricing_rules_tarvik_sfa_app'],
    ['UserService', 'MyAccountsService', 'ProductStoreTypeService', 'ProductProductGroupService'],
  ],
  [['order_use_pricing_rules_tarvik_sfa_app', 'transfer_order_tarvik_sfa_app'], []],
])('the sales-force edition with %s', (permissions, expected) => {
  expect(Object.keys(countSteps(AppName.SFA, permissions))).toEqual(expected);
});
