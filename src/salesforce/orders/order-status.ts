import { addSeconds, utcNow } from '../../core/dates';
import { type DirectOrder, DirectOrderStatus } from '../../data/entities/orders';
import { ApprovalStatus } from '../../data/entities/visits';

type StatusColumns = Pick<DirectOrder, 'status_id' | 'approval_status_id' | 'sent_cancellation_at'>;

const LABEL = 'stdlistitems.selectiondirectorderstatus';
const SECONDS_OF_DAY = 86_400;

const ofApproval: Record<number, string> = {
  [ApprovalStatus.APPROVED]: `${LABEL}.approved`,
  [ApprovalStatus.OPEN]: `${LABEL}.draft`,
  [ApprovalStatus.IN_APPROVAL]: `${LABEL}.inApproval`,
  [ApprovalStatus.REJECTED]: `${LABEL}.rejected`,
  [ApprovalStatus.IN_CANCELATION]: `${LABEL}.incancellation`,
};

/** How the order's own page names its status; an order whose cancellation was refused counts as approved. */
export function orderStatusKey(order: StatusColumns): string | undefined {
  const { status_id, approval_status_id: approval, sent_cancellation_at } = order;
  const isCancelled = status_id === DirectOrderStatus.CANCELLED && sent_cancellation_at;
  if (isCancelled && approval !== ApprovalStatus.IN_CANCELATION) return `${LABEL}.canceled`;
  if (sent_cancellation_at && approval === ApprovalStatus.REJECTED) return `${LABEL}.approved`;
  return ofApproval[approval ?? 0];
}

/** Orders that go out by e-mail can be taken back for a day. */
export function canCancelOrder(
  order: Pick<DirectOrder, 'approval_status_id' | 'submitted_at' | 'request_cancellation' | 'sent_cancellation_at'>,
): boolean {
  if (order.approval_status_id !== ApprovalStatus.APPROVED || !order.submitted_at) return false;
  if (order.request_cancellation || order.sent_cancellation_at) return false;
  return utcNow() <= addSeconds(order.submitted_at, SECONDS_OF_DAY);
}
