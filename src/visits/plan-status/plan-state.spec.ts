/*
 * Checks the icon and word for each approval state. A draft with request 1 gets the hourglass of a
 * waiting plan but keeps the word 'open'.
 */
import { alertCircle, checkmarkCircle, hourglass, pencil } from 'ionicons/icons';
import { planState } from './plan-state';

test.each([
  [590001, 0, pencil, 'open'],
  [590001, 1, hourglass, 'open'],
  [590002, 0, hourglass, 'inapproval'],
  [590003, 1, checkmarkCircle, 'approved'],
  [590004, 1, alertCircle, 'rejected'],
])('a plan in state %i with request %i', (approval_status_id, request_approval, icon, text) => {
  expect(planState({ approval_status_id, request_approval })).toMatchObject({
    icon,
    text: `stdlistitems.selectioncommonapprovalstatus.${text}`,
  });
});
