/*
 * Opens the availability check for one visit to a store and follows the rows that the page makes,
 * toggles and stamps. The helper decides the starting point: no rows at all, rows already
 * answered, or a visit without a server id. The tests then compare what is on the screen with the
 * stored rows and the queued uploads.
 */
import { Events } from '../../../core/events';
import { Account, RegionOfSales } from '../../../data/entities/accounts';
import { AccountProductCluster } from '../../../data/entities/links';
import { ProductCluster } from '../../../data/entities/orders';
import { Visit } from '../../../data/entities/visits';
import { openScreen, rowsOf } from '../../../testing/screen';
import { AvailabilityCheckPage } from './availability-check.page';

const NAMES = ['Premium Interior', 'Premium Exterior', 'Wall Putty', 'Wood Enamel', 'Waterproofing'];
/**
 * Older than any stamp the page can set, so a row with a different checked_at must have been
 * stamped.
 */
const LONG_AGO = '2024-01-01T00:00:00.000Z';

/**
 * Row number n belongs to the nth name and to visit 9 unless it says otherwise. Called without
 * rows, it leaves the table empty and the page has to make them.
 */
const open = (visitId: number | null, ...rows: Partial<AccountProductCluster>[]) =>
  openScreen(AvailabilityCheckPage, {
    params: { uuid: 'v' },
    rows: [
      rowsOf(Account, { uuid: 'a', id: 3, region_of_sales_id: RegionOfSales.DELHI_AND_RAJASTHAN }),
      rowsOf(Visit, { uuid: 'v', id: visitId, account_id: 3 }),
      rowsOf(ProductCluster, ...NAMES.map((name, at) => ({ uuid: name, id: at + 1, name }))),
      rowsOf(
        AccountProductCluster,
        ...rows.map((row, at) => ({
          ...{ uuid: `r${at}`, product_cluster_id: at + 1, account_id: 3, visit_id: 9, checked_at: LONG_AGO },
          ...row,
        })),
      ),
    ],
  });

test('the first visit to the page lists what the store should have, once', async () => {
  const screen = await open(9);
  // Both entries ask for the rows at the same time; the second load waits for the first and finds
  // what it made.
  await Promise.all([screen.page.ionViewWillEnter(), screen.page.ionViewWillEnter()]);
  await screen.settle();
  expect(screen.texts('strong')).toEqual(NAMES);
  await screen.tap('Wall Putty');
  await screen.tap('Wood Enamel');
  // The second tap takes the first one back, so Wood Enamel ends at 0 while Wall Putty stays at 1.
  await screen.tap('Wood Enamel');
  const rows = await screen.read(AccountProductCluster);
  expect(rows.map(({ is_available }) => is_available)).toEqual([0, 0, 1, 0, 0]);
  // Five uploads for the new rows and one for each of the three taps.
  expect(await screen.jobs()).toHaveLength(5 + 3);
});

test('completing stamps what is available, and waits for all answers', async () => {
  const screen = await open(9, { is_available: 1 }, { is_available: 0 }, { is_available: null });
  const checked = async () => (await screen.read(AccountProductCluster)).map(row => row.checked_at !== LONG_AGO);
  await screen.tap('Complete Task');
  expect(screen.toasts).toEqual(['Please fill-in the mandatory fields']);
  // One open answer holds back the stamps of all rows, even of those already answered.
  expect(await checked()).toEqual([false, false, false]);
  // A first tap turns no answer into 0, not available. That is enough to complete the check, but
  // the row gets no stamp.
  await screen.tap('Wall Putty');
  await screen.tap('Complete Task');
  expect(await checked()).toEqual([true, false, false]);
});

test('two quick taps on a product leave it as it was', async () => {
  const screen = await open(9, { is_available: 0 });
  const [row] = screen.page.accountProductClusters();
  // Both calls get the same row object, which still says 0. The page must go by its current value,
  // so that the answer moves from 0 to 1 and back.
  await Promise.all([screen.page.toggleStatus(row!), screen.page.toggleStatus(row!)]);
  expect((await screen.read(AccountProductCluster))[0]!.is_available).toBe(0);
});

test("a visit that the server does not know yet never shows another one's products", async () => {
  // The stored row has no visit id either, so a search by the empty id could bring it up.
  const screen = await open(null, { visit_id: null, is_available: 1 });
  expect(screen.text()).toContain('once the visit has been synchronised');
  expect(await screen.jobs()).toEqual([]);
});

test('what a colleague finds meanwhile shows after the next sync', async () => {
  const screen = await open(9, { is_available: 0 });
  await screen.store(AccountProductCluster, { uuid: 'r0', product_cluster_id: 1, is_available: 1 });
  // The row was changed behind the page's back; this event makes the page read it again.
  screen.get(Events).publish('view:update');
  await screen.settle();
  expect(screen.texts('.about')).toEqual(['Premium Interior Available']);
});
