import { toEntity } from '../../data/entity-copy';
import { User } from '../../data/entities/accounts';
import { crmMenu, salesForceMenu, visibleItems } from './menu-items';

test.each([
  ['an approver', salesForceMenu, 'visit_plan_approval_tarvik_sfa_app', false, 'visit-plan-dashboard'],
  [
    'a planner',
    salesForceMenu,
    'visit_planning_management_tarvik_sfa_app',
    false,
    'visit-plan-dashboard visit-plan-list',
  ],
  ['a manager', salesForceMenu, '', true, 'visit-plan-list-team'],
  ['a store keeper', crmMenu, 'todo_list_tarvik_sfa_app', true, 'todo-list'],
])('%s sees only his pages', (_who, menu, permission, isManager, pages) => {
  const user = toEntity(User, { permissions: { data: [permission] } });
  const routes = visibleItems(menu, user, { isManager }).map(({ route }) => route.split('/').at(-1));
  expect(routes.join(' ')).toBe(` ${pages} settings`);
});
