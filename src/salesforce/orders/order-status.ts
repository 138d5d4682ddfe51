import { addSeconds, utcNow } from '../../core/dates';
import { type DirectOrder, DirectOrderStatus } from '../../data/entities/orders';
import { ApprovalStatus } from '../../data/entities/visits';
import { LOOKS, type ShownState } from '../../ui/state/shown-state';

type StatusColumns = Pick<DirectOrder, 'status_id' | 'approval_status_id' | 'sent_cancellation_at'>;

type ListedColumns = StatusColumns & { approval_status_i18n_key?: string | null };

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

/** How the list of orders tells their approval. */
export function listedOrderState(order: ListedColumns): ShownState {
  const { status_id, approval_status_id: approval, sent_cancellation_at, approval_status_i18n_key } = order;
  const text = approval_status_i18n_key ?? '';
  const isInCancellation = approval === ApprovalStatus.IN_CANCELATION;
  if (status_id === DirectOrderStatus.CANCELLED && sent_cancellation_at && !isInCancellation) {
    return { ...LOOKS.stopped, text: `${LABEL}.canceled` };
  }
  if (sent_cancellation_at && isInCancellation) return { ...LOOKS.waiting, text };
  if (approval === ApprovalStatus.APPROVED) return { ...LOOKS.done, text };
  if (sent_cancellation_at && approval === ApprovalStatus.REJECTED) return { ...LOOKS.done, text: `${LABEL}.approved` };
  if (approval === ApprovalStatus.OPEN) return { ...LOOKS.draft, text: `${LABEL}.draft` };
  return approval === ApprovalStatus.IN_APPROVAL ? { ...LOOKS.waiting, text } : { text };
}

const ofHandling: Record<number, Omit<ShownState, 'text'>> = {
  [DirectOrderStatus.OPEN]: LOOKS.draft,
  [DirectOrderStatus.COMPLETED]: LOOKS.done,
  [DirectOrderStatus.ORDERPROCESSING]: LOOKS.waiting,
  [DirectOrderStatus.CANCELLED]: LOOKS.stopped,
};

/** How the account's page tells what the back office does with an order. */
export function handledOrderState(
  order: Pick<DirectOrder, 'status_id'> & { status_i18n_key?: string | null },
): ShownState {
  const isDraft = order.status_id === DirectOrderStatus.OPEN;
  return { ...ofHandling[order.status_id ?? 0], text: isDraft ? `${LABEL}.draft` : (order.status_i18n_key ?? '') };
}

/** Orders that go out by e-mail can be taken back for a day. */
export function canCancelOrder(
  order: Pick<DirectOrder, 'approval_status_id' | 'submitted_at' | 'request_cancellation' | 'sent_cancellation_at'>,
): boolean {
  if (order.approval_status_id !== ApprovalStatus.APPROVED || !order.submitted_at) return false;
  if (order.request_cancellation || order.sent_cancellation_at) return false;
  return utcNow() <= addSeconds(order.submitted_at, SECONDS_OF_DAY);
}
