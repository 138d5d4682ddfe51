import { type VisitPlan, VisitPlanApprovalStatus } from '../../data/entities/visits';
import { LOOKS, type ShownState } from '../../ui/state/shown-state';

const { DRAFT, IN_APPROVAL, APPROVED, REJECTED } = VisitPlanApprovalStatus;

const LOOK_OF: Record<number, Omit<ShownState, 'text'>> = {
  [DRAFT]: LOOKS.draft,
  [IN_APPROVAL]: LOOKS.waiting,
  [APPROVED]: LOOKS.done,
  [REJECTED]: LOOKS.stopped,
};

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
}: Pick<VisitPlan, 'approval_status_id' | 'request_approval'>): ShownState | null {
  if (!status || !TEXTS[status]) return null;
  const isWaiting = status === DRAFT && request_approval;
  return {
    ...LOOK_OF[isWaiting ? IN_APPROVAL : status],
    text: `stdlistitems.selectioncommonapprovalstatus.${TEXTS[status]}`,
  };
}
