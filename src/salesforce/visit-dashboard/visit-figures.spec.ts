/*
 * Checks how people are grouped into bars and how rows, plans and accounts add up to figures for
 * them. The helpers build rows whose counts are fixed except for those that a test compares.
 */
import type { VisitPlanDashboardRow } from '../../services/visits/visit-plan.service';
import type { Person, WhoseFigures } from '../dashboard/whose-figures';
import { type AccountTargets, barsOf, type Measure, VisitFigures } from './visit-figures';

const person = (id: number, manager_id: number | null): Person => ({ id, fullname: `user ${id}`, manager_id });

const head = person(1, null);
/**
 * A chain four levels deep: 2 and 3 report to 1, 21 to 2, and 211 to 21. A bar reaches one level
 * below its head, so 211 is in none.
 */
const people = [person(2, 1), person(3, 1), person(21, 2), person(211, 21)];
/**
 * An id of 0 is falsy, as null is, and so selects all teams.
 */
const all = person(0, null);

test.each<[string, WhoseFigures['type'], Person, number[][]]>([
  ['all teams, each with its head and his reports', 'team', all, [[2, 21], [3]]],
  ['one team, by member', 'team', people[0]!, [[2], [21]]],
  ['one user', 'user', people[0]!, [[2]]],
])('%s', (_, type, user, members) => {
  expect(barsOf({ type, user }, head, people).map(bar => bar.members)).toEqual(members);
});

const aRow = (user_id: number, done: number, goal?: number): VisitPlanDashboardRow => ({
  user_id,
  number_completed_visits_today: 1,
  number_completed_visits_month: 10,
  number_completed_prospect_visits_month: 2,
  number_unvisited_accounts: 3,
  number_completed_visits_month_with_engagement_strategy: done,
  number_completed_visits_current_visit_plan: done,
  current_visit_plan:
    goal === undefined
      ? null
      : { owner_id: user_id, number_engagement_strategy_visits: goal, number_total_visits: goal },
});

/**
 * One bar holds users 2 and 3; user 9 in the tests below is the outsider.
 */
const figuresOf = (rows: VisitPlanDashboardRow[], accounts: AccountTargets = new Map()) =>
  new VisitFigures([{ name: 'both', members: [2, 3] }], rows, accounts);

// 199 of 200 is 99.5 %, which rounds to 100 but is held at 99 as the goal is not reached. 1 of 8
// is 12.5 and rounds up to 13; 0 of 0 counts as reached.
test.each([
  [0, 0, 100],
  [30, 20, 100],
  [199, 200, 99],
  [1, 300, 0],
  [1, 8, 13],
])('%i visits of %i are %i %%', (done, goal, percentage) => {
  expect(figuresOf([aRow(2, done, goal)]).adherence('visitPlan')).toEqual({ done, goal, percentage });
});

test('only the chosen people count', () => {
  const accounts = new Map([2, 3, 9].map(id => [id, { prospects: 4, target: 5 }]));
  // User 3 has no plan, so the goal of 9 is that of user 2 alone, while both add to the 6 done.
  const figures = figuresOf([aRow(2, 5, 9), aRow(3, 1), aRow(9, 7, 7)], accounts);
  expect([figures.sum('number_completed_visits_month'), figures.prospects]).toEqual([20, 8]);
  expect(figures.adherence('engagement')).toMatchObject({ done: 6, goal: 9 });
  expect(figuresOf([aRow(9, 7, 7)]).hasPlan).toBe(false);
});

test.each<[Measure, object]>([
  // The accounts of who has no plan say how many visits they want; a plan that is not there has none.
  ['engagement', { done: 13, goal: 13, toDo: 4 }],
  ['visitPlan', { done: 10, goal: 8, toDo: 2 }],
])('a bar of %s adds up its members, who differ from their goals in either direction', (measure, expected) => {
  const accounts = new Map([[3, { prospects: 0, target: 5 }]]);
  expect(figuresOf([aRow(2, 10, 8), aRow(3, 3)], accounts).team(measure)).toEqual([{ name: 'both', ...expected }]);
});
