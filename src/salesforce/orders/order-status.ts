import { addSeconds, utcNow } from '../../core/dates';
import { type DirectOrder, DirectOrderStatus } from '../../data/entities/orders';
import { ApprovalStatus } from '../../data/entities/visits';
import { LOOKS, type ShownState } from '../../ui/state/shown-state';

type StatusColumns = Pick<DirectOrder, 'status_id' | 'approval_status_id' | 'sent_cancellation_at'> &
  Partial<Pick<DirectOrder, 'approval_refusal' | 'request_approval'>> & { status_i18n_key?: string | null };

const LABEL = 'stdlistitems.selectiondirectorderstatus';
const SECONDS_OF_DAY = 86_400;

const ofApproval: Record<number, ShownState> = {
  [ApprovalStatus.APPROVED]: { ...LOOKS.done, text: `${LABEL}.approved` },
  [ApprovalStatus.OPEN]: { ...LOOKS.draft, text: `${LABEL}.draft` },
  [ApprovalStatus.IN_APPROVAL]: { ...LOOKS.waiting, text: `${LABEL}.inApproval` },
  [ApprovalStatus.REJECTED]: { text: `${LABEL}.rejected` },
  [ApprovalStatus.IN_CANCELATION]: { ...LOOKS.waiting, text: `${LABEL}.incancellation` },
};

/** The server has refused to take the order as it is; it waits for its user. */
export const isNotAccepted = ({ approval_status_id, approval_refusal, request_approval }: StatusColumns): boolean =>
  approval_status_id === ApprovalStatus.OPEN && !!approval_refusal && !request_approval;

/** How far an order is, the same wherever it is shown. One whose cancellation was refused counts as approved. */
export function orderState(order: StatusColumns): ShownState {
  const { status_id, approval_status_id: approval, sent_cancellation_at, status_i18n_key } = order;
  const isCancelled = status_id === DirectOrderStatus.CANCELLED && sent_cancellation_at;
  if (isNotAccepted(order)) return { ...LOOKS.stopped, text: 'orderDetail.notAccepted' };
  if (isCancelled && approval !== ApprovalStatus.IN_CANCELATION) return { ...LOOKS.stopped, text: `${LABEL}.canceled` };
  if (sent_cancellation_at && approval === ApprovalStatus.REJECTED) return ofApproval[ApprovalStatus.APPROVED];
  return ofApproval[approval ?? 0] ?? { text: status_i18n_key ?? '' };
}

/** Orders that go out by e-mail can be taken back for a day. */
export function canCancelOrder(
  order: Pick<DirectOrder, 'approval_status_id' | 'submitted_at' | 'request_cancellation' | 'sent_cancellation_at'>,
): boolean {
  if (order.approval_status_id !== ApprovalStatus.APPROVED || !order.submitted_at) return false;
  if (order.request_cancellation || order.sent_cancellation_at) return false;
  return utcNow() <= addSeconds(order.submitted_at, SECONDS_OF_DAY);
}
