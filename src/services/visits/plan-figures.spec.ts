import { countAccountsBelowTarget, countTargetVisits, isOnPlannedDay } from './plan-figures';

const visits = (...accounts: number[]) => accounts.map(account_id => ({ account_id }));
const accounts = (...targets: (number | null)[]) => targets.map((engagement_target, id) => ({ id, engagement_target }));

test.each([
  ['no visits', accounts(2, 1), visits(), 0, 0],
  ['no accounts', accounts(), visits(0, 1), 0, 0],
  ['visits beyond the target', accounts(3), visits(0, 0, 0, 0, 0), 3, 0],
  ['an account without visits', accounts(1, 2), visits(0), 1, 1],
  ['targets of nothing', accounts(0, null), visits(0, 1), 0, 0],
  ['visits to accounts of others', accounts(2), visits(0, 7, 7), 1, 1],
])('%s', (_case, targets, planned, served, below) => {
  expect(countTargetVisits(targets, planned)).toBe(served);
  expect(countAccountsBelowTarget(targets, planned)).toBe(below);
});

test.each([
  ['2024-03-05 08:00:00', '2024-03-04 12:00:00', false],
  ['2024-03-05 08:00:00', '2024-03-05 12:00:00', true],
  ['2024-03-05 08:00:00', null, false],
  [null, null, false],
])('checked in %s, planned %s', (checkin_datetime, calendar_event_original_start, expected) => {
  expect(isOnPlannedDay({ checkin_datetime, calendar_event_original_start })).toBe(expected);
});
