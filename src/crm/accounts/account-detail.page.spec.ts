import { Events } from '../../core/events';
import { Account } from '../../data/entities/accounts';
import { DirectOrder } from '../../data/entities/orders';
import { StandardListItem } from '../../data/entities/system';
import { AssortmentPlan, Task, UnitType } from '../../data/entities/tasks';
import { ModelClassName } from '../../services/common/model-classes';
import { openScreen, rowsOf } from '../../testing/screen';
import { AccountDetailPage } from './account-detail.page';
import { AssortmentPlanModalPage } from './assortment-plan-modal.page';

const PLANS = 'show_assortment_plans_details_on_account_detail_page_brisco_app';
const account = {
  uuid: 'a5',
  id: 5,
  name: 'Verf & Co',
  general_phone: '555 010',
  ytd_sales: 0,
  is_dormant: 0,
  industry_id: 61,
  visit_frequency_id: 71,
};

const open = (permissions: string[], given: object | null = account) =>
  openScreen(AccountDetailPage, {
    edition: 'crm',
    permissions,
    queryParams: { account: JSON.stringify(given) },
    rows: [
      rowsOf(Account, account),
      rowsOf(StandardListItem, { uuid: 's1', id: 61, value: 'Paint retail' }),
      rowsOf(
        DirectOrder,
        { uuid: 'o1', id: 42, account_id: 5, order_date: '2024-03-01' },
        { uuid: 'o2', account_id: 6 },
      ),
      rowsOf(Task, {
        ...{ uuid: 't1', subject: 'Bring samples', taskable_id: 5, taskable_type: ModelClassName.ACCOUNT },
        due_datetime: '2024-03-05 14:30:00',
      }),
      rowsOf(UnitType, { uuid: 'u1', id: 8, name: 'Primers' }),
      rowsOf(AssortmentPlan, {
        uuid: 'p1',
        id: 9,
        account_id: 5,
        unit_type_id: 8,
        year: 2024,
        synced_at: '2024-01-01',
      }),
    ],
  });

test('each user sees the fields and cards that he may see', async () => {
  const screen = await open([
    'read_accounts_field_name',
    'read_accounts_field_ytd_sales',
    'show_account_sales_details_on_account_details_page_brisco_app',
    'show_account_status_on_account_detail_page_brisco_app',
    'read_account_field_is_dormant_brisco_app',
  ]);
  expect(screen.texts('app-card')).toEqual(['General Name Verf & Co', 'Sales YTD Sales 0', 'Status Is Dormant No']);
});

test('times are those of the device, and numbers of lists have their text where there is one', async () => {
  vi.stubEnv('TZ', 'Europe/Amsterdam');
  try {
    const screen = await open([
      ...['read_accounts_field_industry_id', 'read_accounts_field_visit_frequency_id'],
      ...['show_tasks_on_account_detail_page_brisco_app', 'read_tasks'],
    ]);
    expect(screen.text()).toContain('2024-03-05 15:30');
    expect(screen.text()).toContain('Industry Paint retail');
    expect(screen.text()).toContain('Visit Frequency 71');
  } finally {
    vi.unstubAllEnvs();
  }
});

test('what belongs to the account is listed, opened and begun from its page', async () => {
  const screen = await open([
    ...['ordering_brisco_app', 'read_direct_orders', 'show_tasks_on_account_detail_page_brisco_app', 'read_tasks'],
    'show_cases_on_account_detail_page_brisco_app',
  ]);
  expect(screen.text()).toContain('Bring samples');
  expect(screen.text()).toContain('2024-03-05 14:30');
  expect(screen.text()).toContain('No cases available.');
  await screen.store(DirectOrder, { uuid: 'o3', id: 43, account_id: 5, order_date: '2024-03-02' });
  screen.get(Events).publish('direct-orders:changed');
  await screen.settle();
  await screen.tap('000000043');
  await screen.tap('Add: Direct Orders');
  const params = screen.visited.map(url => new URLSearchParams(url.split('?')[1]));
  expect(params.map(query => JSON.parse(query.get('account')!).id)).toEqual([5, 5]);
  expect(params.map(query => JSON.parse(query.get('directOrder')!)?.uuid)).toEqual(['o3', expect.any(String)]);
});

test('plans are deleted at once by those who may, and opened only by those who may change them', async () => {
  const screen = await open([PLANS, 'read_assortment_plans', 'delete_assortment_plans_brisco_app']);
  expect(screen.overlays).toEqual([]);
  await screen.tap('Delete: Primers');
  expect(screen.toasts).toEqual(['The Assortment Plan was successfully deleted.']);
  expect(screen.text()).toContain('No Assortment Plans found.');
  expect(await screen.read(AssortmentPlan)).toMatchObject([{ deleted_at: expect.any(String) }]);
});

test('the second of two quick taps does not delete the plan that moves up', async () => {
  const screen = await open([PLANS, 'read_assortment_plans', 'delete_assortment_plans_brisco_app']);
  await screen.store(AssortmentPlan, { uuid: 'p2', account_id: 5, unit_type_id: 8 });
  await screen.enter();
  await screen.tap('Delete: Primers');
  await screen.tap('Delete: Primers');
  expect((await screen.read(AssortmentPlan)).filter(plan => !plan.deleted_at)).toHaveLength(1);
});

test('a plan opens for a change', async () => {
  const screen = await open([PLANS, 'read_assortment_plans', 'update_assortment_plans']);
  await screen.tap('Primers');
  expect(screen.overlay()).toMatchObject({ component: AssortmentPlanModalPage, inputs: { assortmentPlan: { id: 9 } } });
});

test('without an account the page says so', async () => {
  expect((await open([], null)).text()).toContain('This record is not on the device');
});
