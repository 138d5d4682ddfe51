import { Events } from '../../core/events';
import { Account, User } from '../../data/entities/accounts';
import { DirectOrder, DirectOrderProduct, Product } from '../../data/entities/orders';
import { AssortmentPlan } from '../../data/entities/tasks';
import { ApprovalStatus } from '../../data/entities/visits';
import { openScreen, rowsOf } from '../../testing/screen';
import { DashboardFilterPopup } from '../dashboard/whose-figures.popup';
import { OrderDashboardPage } from './order-dashboard.page';

const SEES_SEGMENTS = ['ordering_dashboard_product_segment_value_tarvik_sfa_app'];

beforeEach(() => void vi.useFakeTimers({ now: Date.parse('2024-05-15T08:00:00Z'), toFake: ['Date'] }));
afterEach(() => void vi.useRealTimers());

const anOrder = (id: number, owner_id: number, submitted_at: string, price: number): Partial<DirectOrder> => ({
  ...{ uuid: `order ${id}`, id, owner_id, account_id: 1, submitted_at, price },
  approval_status_id: ApprovalStatus.APPROVED,
});

const open = (permissions: string[] = []) =>
  openScreen(OrderDashboardPage, {
    permissions,
    rows: [
      rowsOf(User, { uuid: 'linh', id: 1, username: 'linh', fullname: 'Linh', manager_id: 7 }),
      rowsOf(Account, { uuid: 'account', id: 1, owner_id: 7 }),
      rowsOf(AssortmentPlan, { uuid: 'plan', account_id: 1, month: 3500005, year: 2024, total_value: 2000 }),
      rowsOf(
        DirectOrder,
        anOrder(1, 7, '2024-05-15 07:00:00', 1000.4),
        anOrder(2, 7, '2024-05-01 00:00:00', 1500),
        anOrder(3, 1, '2024-05-15 07:30:00', 200),
        anOrder(4, 7, '2024-04-30 23:59:59', 5000),
      ),
      rowsOf(Product, { uuid: 'product', id: 1, segment_id: 410008 }),
      rowsOf(DirectOrderProduct, { uuid: 'line', direct_order_id: 1, product_id: 1, quantity: 9, price: 100 }),
    ],
  });

test('a manager sees the month of his team, then of today, then his own', async () => {
  const screen = await open(SEES_SEGMENTS);
  const [orders, average] = screen.texts('app-figure-list dd');
  expect([orders, average, screen.text('app-whose-figures-bar')]).toEqual(['3', '900', 'Team - Ann Lee Filters']);
  expect(screen.text('app-ring-card')).toBe(
    'Total order value Actual 135% Target Assortment Plan 2,000 Total order value 2,700',
  );
  expect(screen.texts('tbody tr')).toEqual(['PEP 900 33.33']);

  await screen.tap('Daily');
  expect(screen.texts('app-figure-list dd')[0]).toBe('2');
  await screen.tap('Filters');
  expect(screen.overlay()).toMatchObject({
    component: DashboardFilterPopup,
    inputs: { userList: [{ fullname: 'Ann Lee' }, { fullname: 'Linh' }] },
  });
  await screen.overlay().dismiss({ type: 'user', user: { id: 7, fullname: 'Ann Lee' } });
  await screen.settle();
  expect([screen.texts('app-figure-list dd')[0], screen.text('app-whose-figures-bar')]).toEqual([
    '1',
    'User - Ann Lee Filters',
  ]);
});

test('a download brings its orders into the figures; the chosen user stays', async () => {
  const screen = await open();
  await screen.tap('Filters');
  await screen.overlay().dismiss({ type: 'user', user: { id: 1, fullname: 'Linh' } });
  await screen.settle();
  await screen.store(DirectOrder, anOrder(5, 1, '2024-05-15 07:40:00', 300));
  screen.get(Events).publish('sync:finished');
  await screen.settle();
  expect(screen.texts('app-figure-list dd')[0]).toBe('2');
});

test('segments are for those who may see them', async () => {
  expect((await open()).texts('table')).toEqual([]);
});

test('bars and content keep their width once the figures are there', async () => {
  const screen = await open();
  const isWide = () => !!screen.element.querySelector('app-page-column.wide');
  expect(isWide()).toBe(true);
  screen.page.kpiData.set(undefined);
  await screen.settle();
  expect([isWide(), screen.text('ion-content')]).toEqual([true, 'Loading..']);
});
