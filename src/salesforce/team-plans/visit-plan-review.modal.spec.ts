/*
 * Opens the review dialog on one seeded plan in a given approval status and checks which buttons
 * it offers and which answers it gives.
 */
import { User } from '../../data/entities/accounts';
import { VisitPlan, VisitPlanApprovalStatus } from '../../data/entities/visits';
import { openScreen, rowsOf } from '../../testing/screen';
import { VisitPlanReviewComponent } from './visit-plan-review.modal';

const { APPROVED, IN_APPROVAL } = VisitPlanApprovalStatus;

/**
 * The plan's owner is Linh, so the join turns the title into "May - Linh". No approval step is
 * seeded.
 */
const open = (approval_status_id: number) =>
  openScreen(VisitPlanReviewComponent, {
    inputs: { visitPlanUuid: 'plan' },
    rows: [
      rowsOf(User, { uuid: 'linh', id: 1, username: 'linh', fullname: 'Linh' }),
      rowsOf(VisitPlan, { uuid: 'plan', name: 'May', owner_id: 1, notes: 'Training in week 3', approval_status_id }),
    ],
  });

test('a plan is approved after a confirmation, or rejected with a reason', async () => {
  const screen = await open(IN_APPROVAL);
  expect(screen.text()).toMatch(/May - Linh.*Training in week 3/);
  await screen.tap('Approve');
  expect(screen.overlay().text).toBe('Approve visit plan May - Linh');
  await screen.overlay().press('Cancel');
  await screen.tap('Reject');
  await screen.overlay().dismiss();
  await screen.settle();
  // Neither a cancelled confirmation nor a popup closed without a reason may count as a decision.
  expect(screen.answers).toEqual([]);

  await screen.tap('Reject');
  await screen.overlay().dismiss({ reason: 'Too few' });
  await screen.tap('Approve');
  await screen.overlay().press('Confirm');
  await screen.settle();
  // With no step seeded, stepUuid is undefined in both answers, and toEqual passes over undefined
  // properties.
  expect(screen.answers).toEqual([
    { action: 'reject', comment: 'Too few' },
    { action: 'approve', comment: '' },
  ]);
});

test('a decided plan offers no decision', async () => {
  const screen = await open(APPROVED);
  // Cancel stays, so a decided plan can still be looked at and closed.
  expect(screen.texts('ion-footer ion-button')).toEqual(['Cancel']);
});
