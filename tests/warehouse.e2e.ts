import type { Row } from '../backend/demo/types';
import { openApp, readDatabase, type RunningApp, show, signIn, synced } from './app';

const PROCESSED = 10020002;
const PATH = '/api/sap-transfer-orders/*';

let app: RunningApp;
afterEach(async () => {
  await show(app.page, 'warehouse-end');
  await app.close();
});

test('warehouse users start with their transfer orders and confirm them online only', async () => {
  app = await openApp('sfa');
  const { page, context, backend, errors } = app;
  await signIn(page, 'warehouse');
  const list = page.locator('sap-transfer-order-list');
  const detail = page.locator('sap-transfer-order-detail');
  const rows = list.locator('app-list-rows ion-item');
  await synced(page);
  await rows.first().waitFor();
  await show(page, 'warehouse-list');

  await rows.first().click();
  await detail.getByRole('button', { name: 'Confirm' }).waitFor();
  await page.waitForLoadState('networkidle');
  const confirm = async () => {
    await detail.getByRole('button', { name: 'Confirm' }).click();
    await page.locator('spinner-popup').getByRole('button', { name: 'Confirm' }).click();
    await page.locator('spinner-popup').waitFor({ state: 'detached' });
  };
  await context.setOffline(true);
  await confirm();
  await page.locator('ion-toast', { hasText: 'No internet connection' }).getByRole('button', { name: 'OK' }).click();
  expect(backend.switches.received(PATH)).toEqual([]);

  await context.setOffline(false);
  await confirm();
  await page.locator('ion-toast', { hasText: 'Successfully processed!' }).waitFor();
  await detail.getByText('Confirmed at').waitFor();
  await show(page, 'warehouse-confirmed');
  const [{ path }] = backend.switches.received(PATH);
  const uuid = path.split('/').at(-1)!;
  const item: Row = backend.store.rows('sap-transfer-orders').find(row => row.uuid === uuid)!;
  expect(item['status_id']).toBe(PROCESSED);

  await page.locator('.ion-page:not(.ion-page-hidden)').getByRole('button', { name: 'Back' }).click();
  await detail.waitFor({ state: 'detached' });
  expect(
    await rows
      .filter({ hasText: String(item['Matnr']) })
      .filter({ hasText: String(item['Tanum']) })
      .count(),
  ).toBe(0);
  expect(errors).toEqual([]);

  const database = await readDatabase(app, 'warehouse');
  expect(database.prepare('SELECT status_id FROM sap_transfer_orders WHERE uuid = ?').get(uuid)).toMatchObject({
    status_id: PROCESSED,
  });
});
