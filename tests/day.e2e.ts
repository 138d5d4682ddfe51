import type { Page } from 'playwright-core';
import type { Row } from '../backend/demo/types';
import { button, openApp, PHONE, readDatabase, type RunningApp, show, shown, signIn, synced, told } from './app';

const HERE = { latitude: 10.7769, longitude: 106.7009 };
const COMPLETED = 350003;
const CANCELED = 350004;
const NOTE = 'Shelf is tidy, new colour card';

let app: RunningApp;
afterEach(async () => {
  await show(app.page, 'day-end');
  await app.close();
});

async function answer(page: Page, name: string): Promise<void> {
  await page.locator('ion-alert').getByRole('button', { name }).click();
  await page.locator('ion-alert').waitFor({ state: 'detached' });
}

async function goHome(page: Page): Promise<void> {
  await button(page, 'Back').click();
  await page.locator('app-page-visit-detail').waitFor({ state: 'detached' });
}

/** Some names are parts of others. */
const visitRow = (page: Page, account: string) =>
  shown(page)
    .locator('app-visit-row')
    .filter({ has: page.getByText(account, { exact: true }) });

/** The heading gets the focus when the page has moved in: before, that would take it from a button pressed early. */
async function openVisit(page: Page, account: string): Promise<void> {
  await visitRow(page, account).click();
  await page.locator('app-page-visit-detail h1:focus', { hasText: account }).waitFor();
}

async function checkOut(page: Page, note: string): Promise<void> {
  await button(page, 'Check out').click();
  const form = page.getByRole('dialog', { name: 'Check out' });
  await form.locator('ion-select').click();
  await page.locator('ion-alert').getByRole('checkbox').first().click();
  await answer(page, 'OK');
  await form.getByRole('textbox').fill(note);
  // The second tap finds nothing left to do, nor to ask.
  await form.getByRole('button', { name: 'Check out' }).dblclick();
  await form.waitFor({ state: 'detached' });
  expect(await page.locator('ion-alert').count()).toBe(0);
  await told(page, 'Check out done');
}

test('a day without a network reaches the back end once it is there again', async () => {
  app = await openApp('sfa', PHONE, HERE);
  const { page, context, backend, errors } = app;
  await signIn(page, 'khoa');
  const rows = page.locator('app-visit-row');
  await synced(page);
  await rows.first().waitFor();
  await show(page, 'day-home');

  // On a device all code is installed; here it must have arrived, the first change of pages included.
  await openVisit(page, await rows.first().locator('.name').innerText());
  await goHome(page);
  await page.waitForLoadState('networkidle');
  const [visited, moved, canceled] = await rows.filter({ hasText: 'Planned' }).locator('.name').allInnerTexts();
  await context.setOffline(true);
  backend.switches.requests.length = 0;
  await openVisit(page, visited);
  await button(page, 'Check in').press('Enter');
  await told(page, 'Check in done');
  // Disabled during the work, the button has lost the focus.
  await button(page, 'Check out').and(page.locator(':focus')).waitFor();
  await show(page, 'day-checked-in');
  await checkOut(page, 'Shelf is tidy');
  await button(page, 'Reopen').click();
  await answer(page, 'OK');
  await checkOut(page, NOTE);
  await show(page, 'day-checked-out');
  await goHome(page);

  await openVisit(page, moved);
  await button(page, 'Reschedule').click();
  await page.locator('ion-modal').getByRole('button', { name: 'Save' }).click();
  await told(page, 'successfully re-scheduled');
  await goHome(page);

  await openVisit(page, canceled);
  await button(page, 'Cancel meeting').click();
  await show(page, 'day-cancel');
  await answer(page, 'OK');
  await button(page, 'Cancel meeting').waitFor({ state: 'detached' });
  expect(backend.switches.received('/api/*')).toEqual([]);

  // Closed and opened again while the back ends are still away.
  backend.switches.offline();
  await context.setOffline(false);
  await page.goto(backend.url);
  await visitRow(page, visited).getByText('Completed').waitFor();
  await show(page, 'day-reopened');
  await page.goto(`${backend.url}/sfa-quenta/agenda`);
  await button(page, 'Plan ad-hoc visit').click();
  await page.getByText('Select account').click();
  const account = page.locator('select-account-popup ion-item').first();
  const adHoc = await account.innerText();
  // Screen readers are left the dialog in front.
  await expect.poll(() => page.getByRole('dialog').count()).toBe(1);
  await account.click();
  await page.locator('select-account-popup').getByRole('button', { name: 'Select', exact: true }).click();
  await page.locator('select-account-popup').waitFor({ state: 'detached' });
  await page.locator('ion-modal').getByRole('button', { name: 'New visit' }).click();
  await told(page, 'Ad-hoc visit created');
  await show(page, 'day-agenda');

  // Closed first: an upload under way would otherwise still arrive, and again after the restart.
  await page.goto('about:blank');
  const known = new Set(backend.store.rows('visits').map(({ uuid }) => uuid));
  backend.switches.offline(false);
  backend.switches.requests.length = 0;
  await page.goto(backend.url);
  const today = new Date().toISOString().slice(0, 10);
  const accounts = new Map(backend.store.rows('accounts').map(({ id, name }) => [id, name]));
  const eventOf = (visit: Row) => backend.store.rows('calendar-events', `data LIKE '%${visit.uuid}%'`)[0];
  const visitAt = (name: string) =>
    backend.store
      .rows('visits')
      .find(
        visit =>
          known.has(visit.uuid) &&
          accounts.get(visit['account_id'] as number) === name &&
          String(eventOf(visit)?.['start']).startsWith(today),
      );

  await expect.poll(() => visitAt(canceled)?.['status_id']).toBe(CANCELED);
  expect(visitAt(visited)).toMatchObject({ status_id: COMPLETED, visit_notes: NOTE });
  await expect
    .poll(() =>
      backend.store
        .rows('visits')
        .filter(({ uuid }) => !known.has(uuid))
        .map(visit => accounts.get(visit['account_id'] as number)),
    )
    .toEqual([adHoc]);
  const moveTo = eventOf(visitAt(moved)!);
  expect(moveTo!['start']).toBe(`${today} 09:00:00`);

  // Each change once, in the order in which it was made.
  await synced(page);
  const created = backend.store.rows('visits').find(({ uuid }) => !known.has(uuid))!;
  const sent = backend.switches.received('/api/*').filter(({ method }) => method !== 'GET');
  expect(sent.map(({ method, path }) => `${method} ${path}`)).toEqual([
    `PATCH /api/visits/${visitAt(visited)!.uuid}`,
    `PATCH /api/calendar-events/${eventOf(visitAt(moved)!)!.uuid}`,
    `PATCH /api/visits/${visitAt(canceled)!.uuid}`,
    `PATCH /api/visits/${created.uuid}`,
    `PATCH /api/calendar-events/${eventOf(created)!.uuid}`,
  ]);
  expect(errors).toEqual([]);

  const database = await readDatabase(app, 'khoa');
  const due = 'synced_at IS NULL OR updated_at > synced_at OR deleted_at > synced_at';
  expect(database.prepare('SELECT status_id, id FROM visits WHERE visit_notes = ?').get(NOTE)).toMatchObject({
    status_id: COMPLETED,
    id: visitAt(visited)!.id,
  });
  expect(database.prepare(`SELECT uuid FROM visits WHERE ${due}`).all()).toEqual([]);
  expect(database.prepare('SELECT name FROM queued_jobs').all()).toEqual([]);
});
