import type { Page } from 'playwright-core';
import { openApp, PHONE, readDatabase, type RunningApp, show, signIn } from './app';

const HERE = { latitude: 10.7769, longitude: 106.7009 };
const COMPLETED = 350003;
const CANCELED = 350004;

let app: RunningApp;
afterEach(() => app?.close());

const told = (page: Page, text: string) => page.locator('ion-toast', { hasText: text }).first().waitFor();
const button = (page: Page, name: string) => page.locator('.ion-page:not(.ion-page-hidden)').getByRole('button', { name });

async function openVisit(page: Page, account: string): Promise<void> {
  await page.locator('.ion-page:not(.ion-page-hidden) app-visit-row', { hasText: account }).click();
  await page.locator('app-page-visit-detail').getByRole('heading', { name: account }).last().waitFor();
}

async function checkOut(page: Page, note: string): Promise<void> {
  await button(page, 'Check out').click();
  const form = page.locator('ion-popover');
  await form.getByText('Select visit type').first().click();
  await page.locator('ion-alert').getByRole('checkbox').first().click();
  await page.locator('ion-alert').getByRole('button', { name: 'OK' }).click();
  await form.getByRole('textbox').fill(note);
  await form.getByRole('button', { name: 'Check out' }).click();
  await told(page, 'Check out done');
}

test('a day without a network reaches the back end once it is there again', async () => {
  app = await openApp('sfa', PHONE, HERE);
  const { page, context, backend, errors } = app;
  await signIn(page, 'khoa');
  const rows = page.locator('app-visit-row');
  await rows.first().waitFor({ timeout: 45_000 });
  await page.getByText('Synced').first().waitFor({ timeout: 45_000 });
  const names = await rows.locator('.name').allInnerTexts();
  await show(page, 'day-home');
  const [visited, moved, canceled] = names;

  // On a device all code is installed; here it must have arrived, the first change of pages included.
  await openVisit(page, visited);
  await page.goBack();
  await page.waitForLoadState('networkidle');
  await context.setOffline(true);
  backend.switches.requests.length = 0;
  await openVisit(page, visited);
  await button(page, 'Check in').click();
  await told(page, 'Check in done');
  await show(page, 'day-checked-in');
  await checkOut(page, 'Shelf is tidy');
  await button(page, 'Reopen').click();
  await checkOut(page, 'Shelf is tidy, new colour card');
  await show(page, 'day-checked-out');
  await page.goBack();

  await openVisit(page, moved);
  await button(page, 'Reschedule').click();
  await page.locator('ion-modal').getByRole('button', { name: 'Save' }).click();
  await told(page, 'successfully re-scheduled');
  await page.goBack();

  await openVisit(page, canceled);
  await button(page, 'Cancel meeting').click();
  await show(page, 'day-cancel');
  await page.locator('ion-alert').getByRole('button', { name: 'OK' }).click();
  expect(backend.switches.received('/api/*')).toEqual([]);

  // Closed and opened again while the back ends are still away.
  backend.switches.offline();
  await context.setOffline(false);
  await page.goto(backend.url);
  await rows.filter({ hasText: visited }).getByText('Completed').waitFor();
  await show(page, 'day-reopened');
  await page.goto(`${backend.url}/sfa-quenta/agenda`);
  await button(page, 'Plan ad-hoc visit').click();
  await page.getByText('Select account').click();
  const account = page.locator('ion-modal ion-item', { hasText: /\w/ });
  await account.last().click();
  await page.locator('ion-modal').getByRole('button', { name: 'New visit' }).click();
  await told(page, 'Ad-hoc visit created');
  await show(page, 'day-agenda');

  backend.switches.offline(false);
  await page.goto(backend.url);
  const visitsOf = (status: number) =>
    backend.store.rows('visits').filter(row => row['status_id'] === status && String(row.updated_at) > started);
  const started = new Date(Date.now() - 10 * 60_000).toISOString().slice(0, 19).replace('T', ' ');
  await expect.poll(() => visitsOf(COMPLETED).map(row => row['visit_notes']), { timeout: 45_000 }).toContain('Shelf is tidy, new colour card');
  await expect.poll(() => visitsOf(CANCELED).length, { timeout: 30_000 }).toBeGreaterThan(0);
  expect(errors).toEqual([]);

  const database = await readDatabase(app, 'khoa');
  const [row] = database.prepare('SELECT * FROM visits WHERE visit_notes = ?').all('Shelf is tidy, new colour card');
  expect(row).toMatchObject({ status_id: COMPLETED });
});
