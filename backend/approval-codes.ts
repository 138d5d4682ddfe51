/**
 * Names the status and type ids that the approval flow and the dashboard compare with, so both use
 * the same numbers.
 */
export const ApprovalStatus = {
  open: 590001,
  inApproval: 590002,
  approved: 590003,
  rejected: 590004,
  inCancellation: 590005,
};
export const StepStatus = {
  none: 580001,
  open: 580002,
  pending: 580003,
  approved: 580004,
  rejected: 580005,
  recalled: 580006,
  reassigned: 580007,
};
export const SUBMISSION = 570001;
export const STEP_OF_APPROVAL = 570003;
export const ORDER_CANCELED = 6930004;
