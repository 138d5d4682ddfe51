/*
 * Checks how a day's visits are split into the next one, the others and the counts of done and
 * total.
 */
import { VisitStatus } from '../../data/entities/visits';
import { arrangeDay } from './todays-visits';

const { PLANNED, IN_PROGRESS, COMPLETED, CANCELED } = VisitStatus;

const visit = (status_id: number, account_name: string | null) => ({ status_id, account_name });

// The total leaves out cancelled visits and those without an account: one completed and one
// cancelled give 1 of 1.
test.each([
  ['nothing planned', [], undefined, 0, 0],
  ['the first that is planned', [visit(COMPLETED, 'a'), visit(PLANNED, 'b'), visit(PLANNED, 'c')], 'b', 1, 3],
  ['a visit in progress goes before', [visit(PLANNED, 'a'), visit(IN_PROGRESS, 'b')], 'b', 0, 2],
  ['visits without an account cannot be carried out', [visit(PLANNED, null), visit(PLANNED, 'b')], 'b', 0, 1],
  ['cancelled visits do not count', [visit(COMPLETED, 'a'), visit(CANCELED, 'b')], undefined, 1, 1],
])('%s', (_, visits, next, done, total) => {
  const day = arrangeDay(visits);
  expect([day.next?.account_name, day.done, day.total]).toEqual([next, done, total]);
  // Compared by identity; the others still include visits that the total leaves out.
  expect(day.others).toEqual(visits.filter(visit => visit !== day.next));
});
