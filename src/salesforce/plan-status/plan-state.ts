/*
 * Turns a visit plan's approval status and its request flag into an icon, a colour and a
 * translation key. Two tables keyed by status supply the parts.
 */
import { alertCircle, checkmarkCircle, hourglass, pencil } from 'ionicons/icons';
import { type VisitPlan, VisitPlanApprovalStatus } from '../../data/entities/visits';

export interface PlanState {
  icon: string;
  color: string;
  /** Translation key. */
  text: string;
}

const { DRAFT, IN_APPROVAL, APPROVED, REJECTED } = VisitPlanApprovalStatus;

const LOOKS: Record<number, Omit<PlanState, 'text'>> = {
  [DRAFT]: { icon: pencil, color: '#9d9787' },
  [IN_APPROVAL]: { icon: hourglass, color: '#f8b94b' },
  [APPROVED]: { icon: checkmarkCircle, color: '#019a58' },
  [REJECTED]: { icon: alertCircle, color: '#db1f48' },
};

/**
 * Also decides which statuses are known: one without an entry here gives no state at all.
 */
const TEXTS: Record<number, string> = {
  [DRAFT]: 'open',
  [IN_APPROVAL]: 'inapproval',
  [APPROVED]: 'approved',
  [REJECTED]: 'rejected',
};

/** How a plan's approval stands. A draft whose request is not sent yet looks like one that waits for the manager. */
export function planState({
  approval_status_id: status,
  request_approval,
}: Pick<VisitPlan, 'approval_status_id' | 'request_approval'>): PlanState | null {
  if (!status || !TEXTS[status]) return null;
  // A draft with `request_approval` 1 gets the hourglass and its colour, while the text is still
  // looked up by the draft status.
  const isWaiting = status === DRAFT && request_approval;
  return {
    ...LOOKS[isWaiting ? IN_APPROVAL : status],
    text: `stdlistitems.selectioncommonapprovalstatus.${TEXTS[status]}`,
  };
}
