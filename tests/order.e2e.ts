import type { Locator, Page } from 'playwright-core';
import type { Row } from '../backend/demo/types';
import { openApp, PHONE, press, type RunningApp, show, signIn, synced } from './app';

const HERE = { latitude: 10.7769, longitude: 106.7009 };
const APPROVED = 590003;
const CANCELLED = 6930004;
const REMARK = 'Unload at the back entrance';
const POLL = 180_000;

let app: RunningApp;
afterEach(async () => {
  await show(app.page, 'order-end');
  await app.close();
});

const shown = (page: Page) => page.locator('.ion-page:not(.ion-page-hidden)');
const button = (page: Page | Locator, name: string | RegExp) => page.getByRole('button', { name });
const told = (page: Page, text: string | RegExp) => page.locator('ion-toast', { hasText: text }).first().waitFor();
const lines = (page: Page) => shown(page).locator('app-order-line');

/** Whom he visits today differs from day to day: each of them gets an order that he has written before. */
function orderedBefore({ store, switches }: RunningApp['backend'], username: string): void {
  const owner = store.rows('users').find(user => user['username'] === username)!.id;
  const today = new Date().toISOString().slice(0, 10);
  const events = store.rows('calendar-events').filter(({ start }) => String(start).startsWith(today));
  const visited = new Set(events.map(event => event['eventable_uuid']));
  const visits = store.rows('visits').filter(({ uuid, owner_id }) => owner_id === owner && visited.has(uuid));
  const orders = store.rows('direct-orders').filter(({ owner_id }) => owner_id === owner);
  const rows = visits.map(({ account_id }, at) => ({ uuid: orders[at]!.uuid, account_id }));
  switches.put({ resource: 'direct-orders', rows });
}

/** From the menu, by its name: what was ordered there last, and the way to a new order. */
async function orderForAccount(page: Page, name: string): Promise<void> {
  await shown(page).locator('ion-menu-button').last().click();
  await page.locator('ion-menu').getByText('My Accounts').click();
  await shown(page).getByPlaceholder('Search account name').fill(name);
  await shown(page).locator('ion-item', { hasText: name }).first().click();
  const account = page.locator('page-account-detail');
  await account.locator('app-order-row').first().getByText('Total order value').waitFor();
  await show(page, 'order-account');
  await button(account, 'Create Order').click();
}

/** A product of another kind by each way of finding it. */
async function addProducts(page: Page): Promise<void> {
  await button(shown(page), 'Add Products').click();
  const dialog = page.locator('add-products');
  const product = dialog.locator('article');
  await button(dialog, 'Facades').click();
  await button(dialog, 'Waterproofing').click();
  // Which of the two is offered depends on the kind of store.
  await product
    .filter({ hasText: /Dry Wall Seal|Roof Shield/ })
    .first()
    .getByRole('button', { name: '+' })
    .click();
  await button(dialog, 'Clear').click();

  await button(dialog, 'Color...').click();
  const colors = page.locator('select-color');
  const color = await colors.locator('ion-item').first().innerText();
  await colors.locator('ion-item').first().click();
  await colors.waitFor({ state: 'detached' });
  await button(dialog, color).waitFor();
  const name = await product.last().getByRole('button').first().innerText();
  await dialog.getByPlaceholder('Product...').fill(name);
  await product.nth(1).waitFor({ state: 'detached' });
  await product.getByRole('button', { name: '+' }).dblclick();
  await show(page, 'order-products');
  await press(dialog, 'Add');
  await lines(page).filter({ hasText: color }).first().waitFor();
}

test('an order is taken in the shop without a network, approved later and taken back', async () => {
  app = await openApp('sfa', PHONE, HERE);
  const { page, context, backend, errors } = app;
  backend.switches.orderDesk(500);
  orderedBefore(backend, 'demo');
  await signIn(page, 'demo');
  await synced(page);
  // Its timers can be brought forward.
  await page.clock.install();
  await page.goto(backend.url);
  const visits = shown(page).locator('app-visit-row', { hasText: 'Planned' });
  // On a device all code is installed; here it must have arrived, the first change of pages included.
  await visits.first().click();
  await button(shown(page), 'Check in').waitFor();
  await button(shown(page), 'Back').click();
  await visits.first().waitFor();
  await page.waitForLoadState('networkidle');
  await context.setOffline(true);

  await visits.first().click();
  await button(shown(page), 'Check in').click();
  await told(page, 'Check in done');
  const known = new Set(backend.store.rows('direct-orders').map(({ uuid }) => uuid));
  await orderForAccount(page, await shown(page).locator('main h2').first().innerText());
  await shown(page).getByText('This order has no products yet.').waitFor();
  await addProducts(page);

  const first = lines(page).first();
  await button(first, 'Quantity +').click();
  await button(lines(page).locator('app-stepper').first(), 'Discount % +').click();
  await shown(page).getByText('Ship to', { exact: true }).click();
  await page.locator('select-ship-to ion-item').first().click();
  await press(page.locator('select-ship-to'), 'Select');
  await button(shown(page), 'Remarks').click();
  await page.locator('add-remarks').getByLabel('Delivery remarks').fill(REMARK);
  await press(page.locator('add-remarks'), 'Save');
  await show(page, 'order-filled');

  // Submitted at once after the last tap.
  await button(first, 'Quantity +').click();
  await button(shown(page), 'Submit Order').click();
  await page.locator('submit-order').waitFor();
  const total = await shown(page).locator('ion-footer .total dd').innerText();
  await show(page, 'order-submit');
  await press(page.locator('submit-order'), 'Submit');
  expect(backend.store.rows('direct-orders').filter(({ uuid }) => !known.has(uuid))).toEqual([]);

  await context.setOffline(false);
  await told(page, 'will need to be approved');
  const order = (): Row => backend.store.rows('direct-orders').find(({ uuid }) => !known.has(uuid))!;
  const products = backend.store.rows('direct-order-products').filter(row => row['direct_order_uuid'] === order().uuid);
  const price = products.reduce(
    (sum, row) =>
      sum + Number(row['quantity']) * Number(row['price']) * (1 - Number(row['total_discount_percentage']) / 100),
    0,
  );
  expect(products).toHaveLength(2);
  expect(order()).toMatchObject({ logistics_notes: REMARK, delivery_address_id: expect.any(Number) });
  expect(Number(order()['price'])).toBeCloseTo(price, 2);
  expect(total).toContain(price.toLocaleString('en-GB', { minimumFractionDigits: 2, maximumFractionDigits: 2 }));

  await expect.poll(() => order()['approval_status_id']).toBe(APPROVED);
  await page.clock.fastForward(POLL);
  await told(page, /Order \d+ .* has been approved/);

  await page.goto(`${backend.url}/sfa-quenta/order-detail/${order().uuid}`);
  await lines(page).first().waitFor();
  await show(page, 'order-approved');
  await button(shown(page), 'Cancel Order').click();
  await page.locator('cancel-order').getByLabel('Comment').fill('Ordered twice');
  await press(page.locator('cancel-order'), 'Confirm cancellation');
  await told(page, 'You requested to cancel the order');
  await expect.poll(() => order()['status_id']).toBe(CANCELLED);
  expect(order()['cancellation_reason']).toBe('Ordered twice');
  expect(errors).toEqual([]);
});
