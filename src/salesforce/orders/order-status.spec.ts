/*
 * Checks which state an order shows and whether it can still be cancelled, using plain objects
 * with just the columns that decide. The state cases compare the look and the last part of the
 * text key, and the cancellation cases run against a faked clock.
 */
import { DirectOrderStatus } from '../../data/entities/orders';
import { ApprovalStatus } from '../../data/entities/visits';
import { LOOKS } from '../../ui/state/shown-state';
import { canCancelOrder, orderState } from './order-status';

const { OPEN, CANCELLED, ORDERPROCESSING } = DirectOrderStatus;
const SENT = '2024-03-01 10:00:00';

// A rejection after a cancellation was asked for refers to the cancellation, so the order reads as
// approved; without that request the order itself is rejected. A null approval finds no entry and
// falls back to the joined key.
test.each([
  [OPEN, ApprovalStatus.OPEN, null, 'draft', 'draft'],
  [OPEN, ApprovalStatus.IN_APPROVAL, null, 'waiting', 'inApproval'],
  [CANCELLED, ApprovalStatus.APPROVED, SENT, 'stopped', 'canceled'],
  [CANCELLED, ApprovalStatus.IN_CANCELATION, SENT, 'waiting', 'incancellation'],
  [ORDERPROCESSING, ApprovalStatus.REJECTED, SENT, 'done', 'approved'],
  [OPEN, ApprovalStatus.REJECTED, null, undefined, 'rejected'],
  [ORDERPROCESSING, null, null, undefined, 'joined'],
] as const)('status %s, approval %s, cancellation asked %s look %s: %s', (status_id, approval, sent, look, name) => {
  const order = { status_id, approval_status_id: approval, sent_cancellation_at: sent, status_i18n_key: 'joined' };
  const { text, ...shown } = orderState(order);
  expect([shown, text.split('.').at(-1)]).toEqual([look ? LOOKS[look] : {}, name]);
});

test('an order that the server refused is marked until it is submitted again', () => {
  const refused = { status_id: OPEN, approval_status_id: ApprovalStatus.OPEN, sent_cancellation_at: null };
  const textOf = (request_approval: number) =>
    orderState({ ...refused, approval_refusal: 'Blocked', request_approval }).text;
  // The refusal text is there both times; only a new request for approval, the 1, brings the draft
  // back.
  expect([0, 1].map(textOf)).toEqual(['orderDetail.notAccepted', expect.stringContaining('draft')]);
});

// SENT plus 86400 seconds is 10:00:00 on the next day, and that second still counts. The last
// three rows lie within the day and each fail by one field.
test.each([
  ['2024-03-02T10:00:00Z', {}, true],
  ['2024-03-02T10:00:01Z', {}, false],
  ['2024-03-01T11:00:00Z', { request_cancellation: 1 }, false],
  ['2024-03-01T11:00:00Z', { sent_cancellation_at: SENT }, false],
  ['2024-03-01T11:00:00Z', { approval_status_id: ApprovalStatus.IN_APPROVAL }, false],
])('at %s an approved order with %j can be taken back: %s', (now, more, expected) => {
  vi.useFakeTimers({ now: new Date(now) });
  // Registered before the expectation, so the real clock returns even when the test fails.
  onTestFinished(() => void vi.useRealTimers());
  const approved = { approval_status_id: ApprovalStatus.APPROVED, submitted_at: SENT };
  expect(canCancelOrder({ ...approved, request_cancellation: 0, sent_cancellation_at: null, ...more })).toBe(expected);
});
