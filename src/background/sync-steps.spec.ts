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

/** One service that only the steps behind a permission run. */
const CRM_MARKS = {
  specifications: 'SpecificationService',
  activities: 'VisitService',
  orders: 'DirectOrderService',
  coatings: 'CaseService',
  'store visits': 'StoreVisitService',
  products: 'ProductService',
};

const marked = (marks: Record<string, string>, steps: string[]) =>
  Object.keys(marks).filter(area => steps.includes(marks[area]));

test.each([
  [[], 'COATINGS', ['coatings']],
  [['specification_management_brisco_app'], 'DECO', ['specifications']],
  [['activities_brisco_app'], 'DECO', ['activities']],
  [['ordering_tarvik_brisco_app'], 'DECO', ['orders']],
  [CRM_PLANNING.slice(0, 1), 'DECO', []],
  [CRM_PLANNING, 'DECO', ['store visits']],
  [CRM_ALL, 'COATINGS', Object.keys(CRM_MARKS)],
])('a CRM user with %s in %s synchronises %s', (permissions, area, areas) => {
  expect(marked(CRM_MARKS, stepsOf(AppName.BRC, permissions, { area }))).toEqual(areas);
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

const SFA_MARKS = {
  accounts: 'MyAccountsService',
  plans: 'VisitPlanService',
  orders: 'DirectOrderService',
  'pricing rules': 'PricingRuleService',
  'transfer orders': 'TransferOrderService',
};

test.each([
  [[PLANS], ['accounts', 'plans']],
  [[ORDERS], ['accounts', 'orders']],
  [
    [ORDERS, RULES],
    ['accounts', 'orders', 'pricing rules'],
  ],
  [[RULES, 'transfer_order_tarvik_sfa_app'], ['transfer orders']],
  [[PLANS, APPROVAL, ORDERS, RULES, 'transfer_order_tarvik_sfa_app'], Object.keys(SFA_MARKS)],
])('a sales-force user with %s synchronises %s', (permissions, areas) => {
  expect(marked(SFA_MARKS, stepsOf(AppName.SFA, permissions))).toEqual(areas);
});

test('who approves plans gets the visits of his team, others their own', () => {
  expect(stepsOf(AppName.SFA, [PLANS])).toContain('MyVisitsService');
  const ofManager = stepsOf(AppName.SFA, [APPROVAL]);
  expect(ofManager).toContain('VisitService');
  expect(ofManager).not.toContain('MyVisitsService');
});

test('no plan comes before its visits and their people, without which it could be submitted', () => {
  const steps = stepsOf(AppName.SFA, [PLANS]);
  const before = steps.slice(0, steps.indexOf('VisitPlanService'));
  expect(before).toEqual(expect.arrayContaining(['MyVisitsService', 'VisitAttendeeService']));
});

test('the specification sync is the part of the full sync that only specifications need', () => {
  const steps = names(specificationSyncSteps);
  const ofFullSync = stepsOf(AppName.BRC, ['specification_management_brisco_app']);
  expect(steps.filter(name => !ofFullSync.includes(name))).toEqual([]);
  expect(steps).not.toContain('UserService');
});
