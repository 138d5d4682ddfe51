import { DirectOrderStatus } from '../../data/entities/orders';
import { ApprovalStatus } from '../../data/entities/visits';
import { LOOKS } from '../../ui/state/shown-state';
import { canCancelOrder, listedOrderState, orderStatusKey } from './order-status';

const { OPEN, CANCELLED, ORDERPROCESSING } = DirectOrderStatus;
const SENT = '2024-03-01 10:00:00';

test.each([
  [OPEN, ApprovalStatus.OPEN, null, 'draft'],
  [CANCELLED, ApprovalStatus.APPROVED, SENT, 'canceled'],
  [CANCELLED, ApprovalStatus.IN_CANCELATION, SENT, 'incancellation'],
  [ORDERPROCESSING, ApprovalStatus.REJECTED, SENT, 'approved'],
  [OPEN, ApprovalStatus.REJECTED, null, 'rejected'],
  [ORDERPROCESSING, null, null, undefined],
])('status %s, approval %s, cancellation asked %s: %s', (status_id, approval_status_id, sent_cancellation_at, name) => {
  const key = orderStatusKey({ status_id, approval_status_id, sent_cancellation_at });
  expect(key?.split('.').at(-1)).toBe(name);
});

test.each([
  [CANCELLED, ApprovalStatus.APPROVED, SENT, 'stopped', 'canceled'],
  [ORDERPROCESSING, ApprovalStatus.IN_CANCELATION, SENT, 'waiting', 'joined'],
  [ORDERPROCESSING, ApprovalStatus.REJECTED, SENT, 'done', 'approved'],
  [OPEN, ApprovalStatus.REJECTED, null, undefined, 'joined'],
  [OPEN, ApprovalStatus.OPEN, null, 'draft', 'draft'],
  [OPEN, ApprovalStatus.IN_APPROVAL, null, 'waiting', 'joined'],
] as const)(
  'in the list status %s, approval %s, cancellation asked %s look %s',
  (status_id, approval, sent, look, name) => {
    const order = { status_id, approval_status_id: approval, sent_cancellation_at: sent };
    const { text, ...shown } = listedOrderState({ ...order, approval_status_i18n_key: 'joined' });
    expect([shown, text.split('.').at(-1)]).toEqual([look ? LOOKS[look] : {}, name]);
  },
);

test.each([
  ['2024-03-02T10:00:00Z', {}, true],
  ['2024-03-02T10:00:01Z', {}, false],
  ['2024-03-01T11:00:00Z', { request_cancellation: 1 }, false],
  ['2024-03-01T11:00:00Z', { sent_cancellation_at: SENT }, false],
  ['2024-03-01T11:00:00Z', { approval_status_id: ApprovalStatus.IN_APPROVAL }, false],
])('at %s an approved order with %j can be taken back: %s', (now, more, expected) => {
  vi.useFakeTimers({ now: new Date(now) });
  onTestFinished(() => void vi.useRealTimers());
  const approved = { approval_status_id: ApprovalStatus.APPROVED, submitted_at: SENT };
  expect(canCancelOrder({ ...approved, request_cancellation: 0, sent_cancellation_at: null, ...more })).toBe(expected);
});
