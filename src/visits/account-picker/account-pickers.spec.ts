/*
 * Runs both account pickers against a real local database filled with a few rows, so that filters,
 * joins and sorting are tested together. The setUp function signs in one user, stores the rows and
 * returns helpers that set the filters, reload a list and read its names. Each test builds its own
 * engine, so rows stored by one do not reach another. Inputs are replaced by plain functions
 * through Object.assign, which works because the pickers read an input by calling it.
 */
import { ModalController } from '@ionic/angular';
import dayjs from 'dayjs';
import { DATETIME_FORMAT } from '../../core/dates';
import { USER_KEY } from '../../core/signed-in-user';
import { Account, Address, ShipToAccountType, User } from '../../data/entities/accounts';
import { DirectOrder } from '../../data/entities/orders';
import { CampaignTarget } from '../../data/entities/surveys';
import { CalendarEvent, Visit, VisitStatus } from '../../data/entities/visits';
import { KeyValueStorage } from '../../platform/key-value-storage';
import { storeRows } from '../../services/testing';
import { createEngine } from '../../testing/engine';
import { UtilityService } from '../../ui/feedback/utility.service';
import { type AccountFilterOptions, NO_FILTERS, ShowAccountsOption, TimeSinceLastOrderOption } from './account-filter';
import { AddVisitPlanAccountComponent } from './add-visit-plan-account.component';
import { SelectAccountPopup } from './select-account.popup';

const ME = 7;
/**
 * Defaults to a live account owned by the signed-in user; the second spread comes last so that a
 * test can override any field.
 */
const account = (id: number, name: string, more: Partial<Account> = {}) => ({
  ...{ uuid: `a${id}`, id, name, owner_id: ME, deleted_at: null, engagement_target: 2, type_id: 1, is_prospect: 0 },
  ...more,
});

async function setUp() {
  const modals = { dismiss: vi.fn(), create: vi.fn() };
  const engine = await createEngine({}, [
    { provide: ModalController, useValue: modals },
    { provide: UtilityService, useValue: {} },
  ]);
  await engine.openDatabase('ann');
  // The scope rules compare owner_id with this id, so the signed-in user must be stored before a
  // list is loaded.
  await engine.get(KeyValueStorage).set(USER_KEY, { username: 'ann', id: ME });
  // Names mix upper and lower case to show that sorting ignores it. Delta belongs to somebody else
  // and Gone is deleted, which leaves three accounts in the default scope.
  await storeRows(engine, Account, [
    account(1, 'beta'),
    account(2, 'Alpha', { ocf_account_type_3_id: ShipToAccountType.SHIP_TO }),
    account(3, 'Gamma', { route: 'North' }),
    account(4, 'Delta', { owner_id: 8 }),
    account(5, 'Gone', { deleted_at: '2024-01-01 00:00:00' }),
  ]);
  // User 8 reports to the signed-in user, which makes Delta a team account.
  await storeRows(engine, User, [{ uuid: 'u8', id: 8, manager_id: ME, deleted_at: null }]);
  await storeRows(engine, Address, [
    { uuid: 'd1', id: 1, account_id: 1, main_address: 1, city: 'Hanoi', deleted_at: null } as Partial<Address>,
  ]);
  const target = (uuid: string, campaign_id: number) => ({ uuid, campaign_id, targetable_id: 2, deleted_at: null });
  // Both targets point to Alpha, so the join yields that account twice when both campaigns are
  // chosen.
  await storeRows(engine, CampaignTarget, [target('t1', 1), target('t2', 2)]);
  const names = (list: SelectAccountPopup | AddVisitPlanAccountComponent) => list.dataSet().map(({ name }) => name);
  const filtered = async (
    list: SelectAccountPopup | AddVisitPlanAccountComponent,
    options: Partial<AccountFilterOptions>,
  ) => {
    // The options are set directly, without the popup. The reload is needed because the ids behind
    // the rules are looked up again there.
    list.filterOptions.set({ ...NO_FILTERS, ...options });
    await list.reload();
    return names(list);
  };
  return { ...engine, modals, names, filtered };
}

test('criteria widen each other, the scope narrows', async () => {
  const { run, names, filtered } = await setUp();
  const list = run(() => new SelectAccountPopup());
  await list.reload();
  expect(names(list)).toEqual(['Alpha', 'beta', 'Gamma']);
  const campaigns = [1, 2].map(id => ({ id, name: '' }));
  // The city matches only beta and the campaigns only Alpha. Both are listed, because meeting one
  // criterion is enough.
  expect(await filtered(list, { city: 'hano', campaigns })).toEqual(['Alpha', 'beta']);
  // Alpha has two joined rows but counts once, thanks to the grouping by id.
  expect(list.total()).toBe(2);
  expect(await filtered(list, { route: 'nor' })).toEqual(['Gamma']);
  expect(await filtered(list, { showAccounts: ShowAccountsOption.TEAM_ACCOUNTS })).toEqual(['Delta']);
  // No team member rows are stored: an empty list of ids must match nothing rather than drop the
  // rule.
  expect(await filtered(list, { showAccounts: ShowAccountsOption.TEAMMEMBER_ACCOUNTS })).toEqual([]);
  // With no user chosen this popup sets no owner rule, so all four accounts that are not deleted
  // appear.
  expect(await filtered(list, { showAccounts: ShowAccountsOption.USER })).toHaveLength(4);
  // Alpha is the one account with the ship-to type, so it alone drops out.
  Object.assign(list, { filterOut: () => 'shipTo' });
  expect(await filtered(list, {})).toEqual(['beta', 'Gamma']);
});

test('one account or several are handed back', async () => {
  const { run, modals } = await setUp();
  const list = run(() => new SelectAccountPopup());
  Object.assign(list, { selectedAccounts: () => [3] });
  await list.reload();
  // The rows come sorted by name, so the first is Alpha with id 2 and the second beta with id 1.
  const [alpha, beta] = list.dataSet();
  // Nothing has been picked by hand yet, so the preselected account 3 is the answer.
  await list.add();
  list.onItemSelect(alpha);
  // With single choice the later pick replaces the earlier one, so beta is handed back.
  list.onItemSelect(beta);
  await list.add();
  await list.clear();
  await list.add();
  Object.assign(list, { selectMultiple: () => true });
  // With several allowed, a second pick of the same row takes it out again: beta goes in and out,
  // and Alpha remains.
  [beta, alpha, beta].forEach(row => list.onItemSelect(row));
  await list.add();
  const id = (value: number) => expect.objectContaining({ id: value });
  expect(modals.dismiss.mock.calls.map(([answer]) => answer)).toEqual([
    { account: id(3) },
    { account: id(1) },
    { account: null },
    { accounts: [id(2)] },
  ]);
});

test('every filter that is offered narrows both pickers', async () => {
  const { run, filtered, ...engine } = await setUp();
  // Two days ago lies well inside the last week, so beta counts as an account with a recent order.
  const recent = dayjs().subtract(2, 'day').utc().format(DATETIME_FORMAT);
  const order = { uuid: 'o1', id: 1, account_id: 1, submitted_at: recent, created_at: recent, deleted_at: null };
  await storeRows(engine, DirectOrder, [order]);
  const popup = run(() => new SelectAccountPopup());
  const ofPlan = run(() => new AddVisitPlanAccountComponent());
  // Required inputs throw when read before they have a value, so both are supplied before the
  // first reload.
  Object.assign(ofPlan, { visitPlanUuid: () => 'plan', selectedDate: () => '2024-05-20' });
  for (const list of [popup, ofPlan]) {
    expect(await filtered(list, { route: 'nor' })).toEqual(['Gamma']);
    const user = { id: 8 } as User;
    expect(await filtered(list, { showAccounts: ShowAccountsOption.USER, user })).toEqual(['Delta']);
    const timeSinceLastOrder = TimeSinceLastOrderOption.ONE_WEEK;
    // Beta is out because of its order. Delta has no order either, but the default scope still
    // limits the list to the user's own accounts.
    expect(await filtered(list, { timeSinceLastOrder })).toEqual(['Alpha', 'Gamma']);
  }
});

test('accounts for a plan day tell their visits and stay chosen through a search', async () => {
  const { run, names, ...engine } = await setUp();
  // A draft visit in the plan being edited, which spares Gamma a warning, against a completed one
  // of another plan that dates beta's last visit.
  const planned = { uuid: 'v1', account_id: 3, visit_plan_uuid: 'plan', status_id: VisitStatus.DRAFT };
  const done = {
    ...{ uuid: 'v2', account_id: 1, visit_plan_uuid: 'old', status_id: VisitStatus.COMPLETED },
    checkout_datetime: '2024-04-01 09:00:00',
  };
  await storeRows(
    engine,
    Visit,
    [planned, done].map(visit => ({ ...visit, deleted_at: null })),
  );
  // The event belongs to the completed visit through eventable_uuid and ends at the same time as
  // its checkout.
  await storeRows(engine, CalendarEvent, [{ uuid: 'e2', eventable_uuid: 'v2', end: '2024-04-01 09:00:00' }]);
  const list = run(() => new AddVisitPlanAccountComponent());
  const inputs = { visitPlanUuid: 'plan', selectedDate: '2024-05-20', alreadyPlanned: [2] };
  Object.assign(list, Object.fromEntries(Object.entries(inputs).map(([name, value]) => [name, () => value])));
  await list.reload();
  // Alpha is missing because it is already planned. From 1 April to 20 May are 49 days, more than
  // 30 but fewer than 60, so beta gets the normal warning and not the serious one.
  expect(list.dataSet()).toMatchObject([
    { name: 'beta', warning_normal: true, last_visit: '2024-04-01', engagement_data: [false, false] },
    { name: 'Gamma', warning_normal: false, warning_serious: false, engagement_data: [true, false] },
  ]);
  const [beta, gamma] = list.dataSet();
  // Beta is ticked and unticked again, which leaves Gamma as the only choice.
  [beta, gamma, beta].forEach(row => list.selectStore(row));
  await list.toggleWarning();
  expect(names(list)).toEqual(['beta']);
  // The second step shows serious warnings only, and no account has one.
  await list.toggleWarning();
  expect(names(list)).toEqual([]);
  // Gamma is no longer listed but remains chosen, since the choice is kept apart from the rows.
  expect(list.selectedStores()).toMatchObject([{ id: 3, isSelected: true }]);
});
