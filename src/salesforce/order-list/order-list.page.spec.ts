/*
 * Runs the order list page and its filter popup against a small set of stored accounts, addresses
 * and orders, and reads the results off the screen. Each test opens its own screen. The
 * permissions passed to it decide which row of tabs appears, and so how the same orders are
 * divided. Later steps build on earlier ones within a test: a tab or filter stays chosen until the
 * next tap, and stored changes show after an event or a reload.
 */
import { Events } from '../../core/events';
import { Account, Address } from '../../data/entities/accounts';
import { DirectOrder, DirectOrderSendStatus, DirectOrderStatus } from '../../data/entities/orders';
import { ApprovalStatus } from '../../data/entities/visits';
import { openScreen, rowsOf } from '../../testing/screen';
import { OrderListFilterPopup } from './order-list-filter.popup';
import { OrderListPage } from './order-list.page';

const { OPEN, APPROVED, REJECTED, IN_CANCELATION } = ApprovalStatus;
const SENT_AT = '2024-03-02 10:00:00';
/**
 * The day in updated_at is the id, so a higher id is a later change and the list runs from 5 down
 * to 1. Ids must stay single digits to give a valid date. Fields in more are spread last and win
 * over the defaults.
 */
const order = (id: number, approval_status_id: number, more: Partial<DirectOrder> = {}) => ({
  ...{ uuid: `o${id}`, id, account_id: 1, approval_status_id, status_id: DirectOrderStatus.OPEN, price: 1234.5 },
  ...{ send_status_id: DirectOrderSendStatus.UNSENT, updated_at: `2024-03-0${id} 08:00:00` },
  ...more,
});

/**
 * Order 6 is deleted and must not turn up in any list. Orders 4 and 5 both have a cancellation
 * sent but differ in approval, which separates them under the e-mail tabs. Red shop has no orders.
 */
const rows = [
  rowsOf(Account, { uuid: 'a1', id: 1, name: 'Blue shop' }, { uuid: 'a2', id: 2, name: 'Red shop' }),
  rowsOf(Address, { uuid: 'd5', id: 5, address: 'Harbour 1' }),
  rowsOf(
    DirectOrder,
    order(1, OPEN),
    order(2, APPROVED, { delivery_address_id: 5, submitted_at: '2024-03-02 23:10:00' }),
    order(3, APPROVED, { send_status_id: DirectOrderSendStatus.SENT }),
    order(4, REJECTED, { sent_cancellation_at: SENT_AT }),
    order(5, APPROVED, { sent_cancellation_at: SENT_AT, status_id: DirectOrderStatus.CANCELLED }),
    order(6, OPEN, { deleted_at: SENT_AT }),
  ),
];

const open = async (...permissions: string[]) => {
  const screen = await openScreen(OrderListPage, { permissions, rows });
  // Reads the data set anew at each call, so it gives the ids in the order the page holds them at
  // that moment.
  const numbers = () => screen.page.dataSet().map(({ id }) => id);
  const tab = async (name: string) => {
    await screen.tap(name);
    return numbers();
  };
  const tabs = () => screen.texts('[role=tab]');
  // The helpers are added to the screen object itself, so a test can take them and the screen's
  // own methods from one place.
  return Object.assign(screen, { numbers, tab, tabs });
};

test('without a way to the back office all orders are in one list', async () => {
  const { tabs, numbers } = await open();
  expect([tabs(), numbers()]).toEqual([[], [5, 4, 3, 2, 1]]);
});

test('orders by e-mail count as submitted until they are cancelled', async () => {
  const { tabs, tab, page } = await open('order_integration_email_direct_orders');
  expect(tabs()).toEqual(['All', 'Draft', 'Submitted', 'Cancelled']);
  // Order 4 is rejected, yet counts as submitted because a cancellation was sent for it. Order 5
  // is approved with a cancellation sent and has the cancelled status, so it moves to the other
  // tab.
  expect([await tab('Submitted'), await tab('Cancelled')]).toEqual([[4, 3, 2], [5]]);
  // Cancelled was tapped last, so the first row is order 5.
  expect(page.stateOf(page.dataSet()[0]).text).toContain('canceled');
});

test('orders to SAP are completed when they are sent; the tab of cancellations comes with the first', async () => {
  const { tabs, tab, store } = await open('order_integration_sap_direct_orders');
  // Order 5 stays under Approved here, since the SAP rules look at approval and sending but not at
  // the cancellation.
  expect([await tab('Approved'), await tab('Completed'), await tab('Rejected')]).toEqual([[5, 2], [3], [4]]);
  await store(DirectOrder, order(7, IN_CANCELATION, { sent_cancellation_at: SENT_AT }));
  // Choosing a tab loads the list again, and with it the count that decides whether the
  // cancellation tab is there.
  await tab('All');
  expect(tabs().at(-1)).toBe('In Cancellation');
});

test('filters narrow the list until another tab is chosen; an approval shows at once', async () => {
  const screen = await open('order_integration_sap_direct_orders');
  await screen.tap('Filters (0)');
  // Order 2 was submitted at 23:10 on this day, so the filter has to match by day and not by the
  // exact time.
  await screen.overlay().dismiss({ accounts: [], deliveryAddress: null, submissionDate: '2024-03-02' });
  await screen.settle();
  expect([screen.numbers(), screen.text()]).toEqual([[2], expect.stringContaining('Filters (1)')]);
  // Order 1 has no submission date. It can be listed only because choosing Draft has dropped the
  // date filter.
  expect(await screen.tab('Draft')).toEqual([1]);
  await screen.store(DirectOrder, order(1, APPROVED, { price: 99 }));
  screen.get(Events).publish('order:approval-status-updated', { order_uuid: 'o1' });
  await screen.settle();
  // The array is filled from left to right: numbers() still reads the Draft tab, which order 1 has
  // just left, before Approved is tapped.
  expect([screen.numbers(), await screen.tab('Approved')]).toEqual([[], [1, 5, 2]]);
  expect(screen.texts('app-order-row')[0]).toMatch(/Blue shop.*99\.00/);
  screen.element.querySelector<HTMLElement>('app-order-row')!.click();
  await screen.settle();
  expect(screen.visited).toEqual(['/sfa-quenta/order-detail/o1']);
});

test('the filter offers only what has orders, and hands back what was chosen', async () => {
  const screen = await openScreen(OrderListFilterPopup, { permissions: ['use_ship_to_accounts_tarvik_sfa_app'], rows });
  await screen.tap('Delivery Address');
  // Order 2 is the one order with a delivery address, so 5 is the only id offered.
  expect(screen.overlay().inputs).toEqual({ addressIds: [5] });
  await screen.overlay().dismiss({ address: { id: 5, address: 'Harbour 1' } });
  await screen.settle();
  await screen.tap('Accounts');
  // The orders all belong to account 1, so account 2 is left out of the choice.
  expect(screen.overlay().inputs).toMatchObject({ extraQuery: { query: { property: 'id', value: [1] } } });
  await screen.overlay().dismiss({ accounts: [{ uuid: 'a1', id: 1, name: 'Blue shop' }] });
  await screen.settle();
  // Tapping the chosen address takes it away again, which is why the first answer has the account
  // but a null address.
  await screen.tap('Harbour 1');
  await screen.tap('OK');
  await screen.tap('Clear');
  expect(screen.answers).toEqual([
    { accounts: [expect.objectContaining({ id: 1 })], deliveryAddress: null, submissionDate: '' },
    { accounts: [], deliveryAddress: null, submissionDate: '' },
  ]);
});

test('an open list follows what a sync brings and takes', async () => {
  const screen = await open();
  const { numbers, store, get } = screen;
  // Order 7 is new and order 5 comes back as deleted, so one event has to both add a row and
  // remove one.
  await store(DirectOrder, order(7, OPEN), order(5, OPEN, { deleted_at: SENT_AT }));
  get(Events).publish('view:update');
  await screen.settle();
  expect(numbers()).toEqual([7, 4, 3, 2, 1]);
});
