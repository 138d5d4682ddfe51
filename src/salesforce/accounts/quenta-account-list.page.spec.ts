/*
 * Opens the account list and the new-order modal on a fixed set of stored rows and checks which
 * accounts show, what a tap does and which order gets started. The rows are built around user 7,
 * whose list shows by default, and his colleague 8, whose accounts show through the filter. `open`
 * prepares a screen for the tests; they differ in permissions, filters and the delegation they
 * store later.
 */
import { Account, ShipToAccountType, User } from '../../data/entities/accounts';
import {
  AccountOwnerDelegation,
  AccountRelationship,
  OwnerDelegation,
  RelationshipType,
} from '../../data/entities/links';
import { DirectOrder, Pricelist, PricelistType } from '../../data/entities/orders';
import { PricelistService } from '../../services/products/pricelist.service';
import { openScreen, rowsOf } from '../../testing/screen';
import { type AccountFilterOptions, NO_FILTERS, ShowAccountsOption } from '../../visits/account-picker/account-filter';
import { NewOrderModal } from './new-order.modal';
import { QuentaAccountListPage } from './quenta-account-list.page';

const { SHIP_TO } = ShipToAccountType;
/**
 * The first test uses both permissions and gets three accounts. The others cut the list to its
 * first entry, and then the list page shows two.
 */
const MAY = ['ordering_tarvik_sfa_app', 'order_detail_header_ship_to_tarvik_sfa_app'];
/**
 * A customer of type 1 by default. `more` is spread last, so it can override these values, as the
 * depot and the prospect do.
 */
const account = (id: number, name: string, owner_id: number, more: Partial<Account> = {}) => ({
  ...{ uuid: `a${id}`, id, name, owner_id, is_prospect: 0, ocf_account_type_3_id: 1 },
  ...more,
});

/**
 * Account 2 is a place of delivery owned by 7, and the relationship ties it to account 3 of owner
 * 9; that is why 'Sold to' turns up in the list of 7 and the depot does not. Account 6 is linked
 * to delegation 1, which is not stored here, so nothing counts as handed over until a test adds
 * it.
 */
const rows = [
  rowsOf(
    Account,
    account(1, 'Own', 7, { general_phone: '+84 1' }),
    account(2, 'Own depot', 7, { ocf_account_type_3_id: SHIP_TO }),
    account(3, 'Sold to', 9),
    account(4, 'Prospect', 7, { is_prospect: 1, ocf_account_type_3_id: null }),
    account(5, 'Of Bo', 8),
    account(6, 'Of Bo, handed over', 8),
  ),
  rowsOf(User, { uuid: 'u8', id: 8, fullname: 'Bo' }),
  rowsOf(RelationshipType, { uuid: 't', id: 1, name: 'SH SHIP TO' }),
  rowsOf(AccountRelationship, { uuid: 'r', account_id: 3, rel_account_id: 2, relationship_type_id: 1 }),
  rowsOf(AccountOwnerDelegation, { uuid: 'd', owner_delegation_id: 1, account_id: 6 }),
  rowsOf(DirectOrder, { uuid: 'o', account_id: 1, submitted_at: '2024-03-01 10:00:00' }),
  rowsOf(Pricelist, { uuid: 'p', id: 1, type_id: PricelistType.SFA_APP }),
];
/**
 * With `all_accounts: 0` the handover covers the accounts linked to it, here account 6; with 1 it
 * covers what user 8 owns, accounts 5 and 6.
 */
const delegation = { uuid: 'o1', id: 1, source_user_id: 8, target_user_id: 7, all_accounts: 0 };
/**
 * Wide enough to include the day on which the tests run.
 */
const period = { start_date: '2000-01-01', end_date: '2999-01-01' };

const open = async <T extends QuentaAccountListPage | NewOrderModal>(page: new () => T, permissions = MAY) => {
  const screen = await openScreen<T>(page, { permissions, rows });
  // Set before `enter`, so that a question about the price list asked while the screen loads
  // already gets this answer.
  vi.spyOn(screen.get(PricelistService), 'checkIsSyncedP').mockResolvedValue(true);
  await screen.enter();
  const names = () => screen.page.dataSet().map(({ name }) => name);
  // Answers the opened overlay with `options` laid over `NO_FILTERS`, so no filter is left over
  // from an earlier call.
  const filtered = async (button: string, options: Partial<AccountFilterOptions>) => {
    await screen.tap(button);
    await screen.overlay().dismiss({ ...NO_FILTERS, ...options });
    await screen.settle();
    return names();
  };
  return Object.assign(screen, { names, filtered });
};

test('a customer stands in for his place of delivery; colleagues show what they have handed over', async () => {
  const { names, filtered, store } = await open(QuentaAccountListPage);
  expect(names()).toEqual(['Own', 'Prospect', 'Sold to']);
  const ofBo = { showAccounts: ShowAccountsOption.USER, user: { id: 8 } as User };
  expect(await filtered('Filters', ofBo)).toEqual(['Of Bo', 'Of Bo, handed over', 'Sold to']);
  await store(OwnerDelegation, { ...delegation, ...period });
  // 'Sold to' is gone as well: once a delegation exists, the related customers of user 8's filter
  // no longer show.
  expect(await filtered('Filters', ofBo)).toEqual(['Of Bo, handed over']);
  await store(OwnerDelegation, { ...delegation, ...period, all_accounts: 1 });
  expect(await filtered('Filters', ofBo)).toEqual(['Of Bo', 'Of Bo, handed over']);
  // A user without an id does not narrow the list: the result is the same as with no filter.
  const nobody = { showAccounts: ShowAccountsOption.USER, user: {} as User };
  expect(await filtered('Filters', nobody)).toEqual(['Own', 'Prospect', 'Sold to']);
});

test('accounts are called, ordered for and opened; prospects are not waited for', async () => {
  const screen = await open(QuentaAccountListPage, MAY.slice(0, 1));
  expect(screen.texts('.account')).toEqual([
    expect.stringContaining('Last Order Date: 2024-03-01'),
    expect.not.stringContaining('Last Order Date'),
  ]);
  await screen.tap('Call Own');
  // The stored number '+84 1' has a blank, which the link must not contain.
  expect(screen.links).toEqual(['tel:+841']);
  expect(screen.visited).toEqual([]);
  await screen.tap('Create Order Own');
  const orders = await screen.read(DirectOrder, { approval_status_id: 590001 });
  // The order 'o' comes from the stored rows and is passed over, which leaves the one that the tap
  // has created.
  expect(screen.visited).toEqual([`/sfa-quenta/order-detail/${orders.find(({ uuid }) => uuid !== 'o')!.uuid}`]);
  await screen.tap('Own');
  expect(screen.visited.at(-1)).toBe('/sfa-quenta/account-detail/a1');
});

test('an order is started for the account that was picked', async () => {
  const screen = await open(NewOrderModal, MAY.slice(0, 1));
  // The prospect, which the list page does show, is not offered here.
  expect(screen.names()).toEqual(['Own']);
  await screen.tap('Create');
  // Nothing has been picked yet, so the tap brings a message instead of an order.
  expect(screen.toasts.pop()).toContain('choose something first');
  screen.page.onItemSelect(screen.page.dataSet()[0]);
  await screen.settle();
  await screen.tap('Create');
  expect(screen.answers).toHaveLength(1);
  expect(screen.visited).toEqual([expect.stringContaining('/sfa-quenta/order-detail/')]);
});
