/*
 * Checks the limits at which an account's last visit becomes a warning, and how planned visits are
 * drawn as boxes.
 */
import { type EngagementBox, engagementBoxes, planFigures, type PlanAccount, visitWarning } from './plan-account';

const visits = (last_end: string | null, planned = 0) => ({ visits: 1, last_end, last_checkout: null, planned });

// Seen from 20 May, 21 March is 60 calendar days back and serious, 22 March is 59 and normal. 20
// April is exactly 30 and gives no warning yet.
test.each([
  ['2024-03-21 23:00:00', 'serious'],
  ['2024-03-22 00:00:00', 'all'],
  ['2024-04-19 23:59:59', 'all'],
  ['2024-04-20 00:00:00', null],
  ['2024-06-01 08:00:00', null],
  [null, null],
])('the last visit ended %s: %s', (end, warning) => {
  expect(visitWarning(visits(end), '2024-05-20')).toBe(warning);
  // One planned visit silences the warning, however old the last visit is.
  expect(visitWarning(visits(end, 1), '2024-05-20')).toBeNull();
});

test('an account that nobody visited is urgent', () => {
  expect(planFigures({ engagement_target: 0 }, undefined, '2024-05-20')).toMatchObject({ warning_serious: true });
});

const ticked = (count?: number): EngagementBox => ({ isTicked: true, ...(count === undefined ? {} : { count }) });
const open = (count?: number): EngagementBox => ({ ...ticked(count), isTicked: false });

// A target of 3 gives one box per visit, never more than three ticked. Targets of 5 and 6 give
// counted boxes instead, and a box that would count zero is left out.
test.each([
  [3, 1, [ticked(), open(), open()]],
  [3, 4, [ticked(), ticked(), ticked()]],
  [6, 2, [ticked(2), open(4)]],
  [5, 5, [ticked(5)]],
  [5, 0, [open(5)]],
  [5, 7, [ticked(7), open(-2)]],
])('of %i visits %i are planned', (engagement_target, planned, boxes) => {
  const account = { engagement_target, ...planFigures({ engagement_target }, visits(null, planned), '2024-05-20') };
  expect(engagementBoxes(account as PlanAccount)).toEqual(boxes);
});
