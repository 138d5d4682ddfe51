import { User } from '../data/entities/accounts';
import { AppName } from '../services/users/app-state.service';
import { stepsFor, type SyncStep } from './sync-step';
import { fullSyncGroups, specificationSyncSteps } from './sync-steps';

const CRM_PLANNING = ['visit_planning_management_brisco_app', 'visit_plan_approval_brisco_app'];
const CRM_ALL = [
  'specification_management_brisco_app',
  'activities_brisco_app',
  'ordering_tarvik_brisco_app',
  ...CRM_PLANNING,
];

const names = (steps: SyncStep[]) => steps.map(({ service }) => (service as { name: string }).name);

function stepsOf(edition: AppName, permissions: string[], { area = 'DECO', roles = [] as string[] } = {}) {
  const user = Object.assign(new User(), {
    business_area: area,
    permissions: { data: permissions },
    roles: { data: roles },
  });
  const steps = names(stepsFor(fullSyncGroups[edition], user));
  expect(steps.splice(0, 2)).toEqual(['ModelAccessCheck', 'StdListService']);
  return steps;
}

const count = (steps: string[], name: string) => steps.filter(step => step === name).length;

test.each([
  [[], 'COATINGS', 9],
  [['specification_management_brisco_app'], 'DECO', 19],
  [['activities_brisco_app'], 'DECO', 22],
  [['ordering_tarvik_brisco_app'], 'DECO', 7],
  [CRM_PLANNING.slice(0, 1), 'DECO', 0],
  [CRM_PLANNING, 'DECO', 18],
  [CRM_ALL, 'COATINGS', 98],
])('a CRM user with %s in %s runs %i steps', (permissions, area, number) => {
  expect(stepsOf(AppName.BRC, permissions, { area })).toHaveLength(number);
});

test('a service runs as often as it is listed', () => {
  const steps = stepsOf(AppName.BRC, CRM_ALL, { area: 'COATINGS', roles: ['CRM_APP_VISIT_PLAN'] });
  expect([count(steps, 'UserService'), count(steps, 'AccountService')]).toEqual([5, 3]);
});

test('only a manager of those who visit stores skips the check of their answers', () => {
  const options = { area: 'COATINGS', roles: ['CRM_APP_VISIT_PLAN'] };
  expect(stepsOf(AppName.BRC, CRM_ALL, options)).not.toContain('LoggerService');
  expect(count(stepsOf(AppName.BRC, CRM_ALL, { area: 'COATINGS' }), 'LoggerService')).toBe(1);
});

const PLANS = 'visit_planning_management_tarvik_sfa_app';
const APPROVAL = 'visit_plan_approval_tarvik_sfa_app';
const ORDERS = 'ordering_tarvik_sfa_app';
const RULES = 'order_use_pricing_rules_tarvik_sfa_app';

test.each([
  [[PLANS], 7 + 12],
  [[ORDERS], 7 + 13],
  [[ORDERS, RULES], 7 + 13 + 5],
  [[RULES, 'transfer_order_tarvik_sfa_app'], 1],
  [[PLANS, APPROVAL, ORDERS, RULES, 'transfer_order_tarvik_sfa_app'], 7 + 12 + 13 + 5 + 1],
])('a sales-force user with %s runs %i steps', (permissions, number) => {
  expect(stepsOf(AppName.SFA, permissions)).toHaveLength(number);
});

test('who approves plans gets the visits of his team, others their own', () => {
  expect(stepsOf(AppName.SFA, [PLANS])).toContain('MyVisitsService');
  const ofManager = stepsOf(AppName.SFA, [APPROVAL]);
  expect([count(ofManager, 'VisitService'), count(ofManager, 'MyVisitsService')]).toEqual([1, 0]);
});

test('the specification sync is the part of the full sync that only specifications need', () => {
  const steps = names(specificationSyncSteps);
  expect(steps).toHaveLength(15);
  expect(steps).not.toContain('UserService');
});
