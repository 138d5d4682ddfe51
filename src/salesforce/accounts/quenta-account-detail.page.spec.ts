/*
 * Opens the account page on seeded rows and checks the order totals and which parts appear for
 * whose account. open() prepares one account with a contact and two orders, of which the first is
 * open and the second approved and completed. Each test passes only the parameters or account
 * columns that matter to it.
 */
import { Account, Contact } from '../../data/entities/accounts';
import { DirectOrder, DirectOrderStatus } from '../../data/entities/orders';
import { ApprovalStatus } from '../../data/entities/visits';
import { DirectOrderService } from '../../services/orders/direct-order.service';
import { openScreen, rowsOf } from '../../testing/screen';
import { QuentaAccountDetailPage } from './quenta-account-detail.page';

/**
 * The id sets the other values: order 2 gets the price 200 and a change date one day after order
 * 1. It must be a single digit, or the date would be malformed.
 */
const order = (id: number, approval_status_id: number, status_id: number) => ({
  ...{ uuid: `o${id}`, id, account_id: 1, approval_status_id, status_id, price: id * 100 },
  updated_at: `2024-03-0${id} 08:00:00`,
});
const { OPEN, COMPLETED } = DirectOrderStatus;

const open = (params: Record<string, string> = {}, account: Partial<Account> = {}) =>
  openScreen(QuentaAccountDetailPage, {
    permissions: ['read_contacts', 'read_direct_orders', 'read_accounts_field_route'],
    params: { uuid: 'a1', ...params },
    rows: [
      rowsOf(Account, { uuid: 'a1', id: 1, name: 'Blue shop', sap_id: '77', is_prospect: 0, ...account }),
      rowsOf(Contact, { uuid: 'c1', id: 1, account_id: 1, full_name: 'Minh Tran' }),
      rowsOf(DirectOrder, order(1, ApprovalStatus.OPEN, OPEN), order(2, ApprovalStatus.APPROVED, COMPLETED)),
    ],
  });

test("orders that can change show their total by today's prices; one that fails keeps the stored one", async () => {
  const screen = await open();
  expect(screen.text()).toMatch(/Blue shop - 77.*Route N\/A.*Minh Tran/);
  // Order 1 is stored with a price of 100 but shows 0.00, as its total is calculated anew and no
  // order items are seeded. Order 2 keeps its stored 200.00.
  expect(screen.texts('app-order-row')).toEqual([
    expect.stringMatching(/^2 .*200\.00/),
    expect.stringMatching(/^1 .*Draft.* 0\.00/),
  ]);
  vi.spyOn(screen.get(DirectOrderService), 'calculateTotalOrder').mockRejectedValue(new Error('no rules'));
  // The page was first entered with the real calculation; entering it again makes it calculate
  // with the one that fails.
  await screen.enter();
  expect(screen.texts('app-order-row')[1]).toMatch(/Draft.*100\.00/);
});

// The signed-in user has the id 7. A colleague's account hides contacts and the list of orders,
// and a prospect has nothing to do with orders.
test.each([
  ['a colleague', { filteredUser: '8' }, {}, ['Create Order']],
  ['the user himself', { filteredUser: '7' }, {}, ['Orders', 'Minh Tran', 'Create Order']],
  ['the user, as a prospect', {}, { is_prospect: 1 }, ['Minh Tran']],
])('an account of %s shows its part', async (_, params, account, shown) => {
  const screen = await open(params, account);
  // Comparing the whole filtered list also proves that the other texts are absent. The expected
  // ones must stand in the order of this array.
  expect(['Orders', 'Minh Tran', 'Create Order'].filter(text => screen.text().includes(text))).toEqual(shown);
});
