import type { Locator, Page } from 'playwright-core';
import type { Row } from '../backend/demo/types';
import { button, openApp, type RunningApp, show, shown, signIn, told } from './app';

const IN_APPROVAL = 590002;
const DRAFT_VISIT = 350006;
const PENDING = 580003;
const NOTES = 'Two new dealers on the first day';

let app: RunningApp;
afterEach(async () => {
  await show(app.page, 'plans-end');
  await app.close();
});

const cards = (page: Page) => shown(page).locator('app-plan-visit-card');

async function press(dialog: Locator, name: string): Promise<void> {
  await dialog.getByRole('button', { name, exact: true }).click();
  await dialog.waitFor({ state: 'detached' });
}

async function choose(page: Page, option: Locator): Promise<void> {
  await option.click();
  await page.locator('ion-select-popover').waitFor({ state: 'detached' });
}

/** What the back end has of a plan: its visits, each with its event. */
function planned({ backend }: RunningApp, plan: Row) {
  const events = new Map(backend.store.rows('calendar-events').map(event => [event['eventable_uuid'], event]));
  return backend.store
    .rows('visits')
    .filter(visit => visit['visit_plan_uuid'] === plan.uuid)
    .map(visit => ({ visit, event: events.get(visit.uuid) }));
}

async function copyPlan(app: RunningApp): Promise<Row> {
  const { page, backend } = app;
  const known = new Set(backend.store.rows('visit-plans').map(({ uuid }) => uuid));
  await page.goto(`${backend.url}/sfa-quenta/visit-plan-list`);
  await shown(page).locator('app-plan-row').first().waitFor();
  await show(page, 'plans-list');
  await button(page, 'New Visit Plan').click();
  const popup = page.locator('ion-popover', { hasText: 'Select a period' });
  await popup.getByRole('checkbox').click();
  await popup.locator('ion-select').click();
  await choose(page, page.locator('ion-select-popover ion-item').first());
  await press(popup, 'Create');
  await cards(page).first().waitFor();
  await page.getByText('Synced').first().waitFor({ timeout: 45_000 });
  return backend.store.rows('visit-plans').find(({ uuid }) => !known.has(uuid))!;
}

/** Two accounts more on the first day; the first of them gets a time and a guest. */
async function fillFirstDay(page: Page): Promise<string> {
  const before = await cards(page).count();
  await button(page, 'Add account').click();
  const picker = page.locator('add-visit-plan-account');
  const names = picker.locator('app-plan-account-card .name');
  const account = await names.first().innerText();
  for (const row of [0, 1]) await names.nth(row).click();
  await show(page, 'plans-accounts');
  await picker.getByRole('button', { name: 'Add to plan' }).click();
  await expect.poll(() => cards(page).count()).toBe(before + 2);

  await cards(page).filter({ hasText: account }).getByRole('button', { name: 'Add attendees' }).click();
  const editor = page.locator('add-attendees-popup');
  await editor.locator('ion-select').first().click();
  await choose(page, page.locator('ion-select-popover ion-item').getByText('9:00', { exact: true }));
  await editor.getByText('Users', { exact: true }).click();
  const users = page.locator('select-users-popup');
  await users.locator('ion-checkbox').first().click();
  await users.getByRole('button', { name: 'Add', exact: true }).click();
  await users.waitFor({ state: 'detached' });
  await show(page, 'plans-attendees');
  await editor.getByRole('button', { name: 'Ok' }).click();
  await cards(page).filter({ hasText: account }).getByText('09:00 - 10:00').waitFor();
  return account;
}

async function submit(page: Page): Promise<void> {
  await button(page, 'Submit').click();
  const popup = page.locator('ion-modal', { hasText: 'Submit Visit Plan' });
  await popup.getByRole('textbox').fill(NOTES);
  await show(page, 'plans-submit');
  await press(popup, 'Submit');
  await told(page, 'sent to your manager');
}

test('the month of a representative and his manager', { timeout: 180_000 }, async () => {
  app = await openApp('sfa');
  const { page, context, backend, errors } = app;
  await signIn(page, 'khoa');
  await page.locator('app-visit-row').first().waitFor({ timeout: 45_000 });
  await page.getByText('Synced').first().waitFor({ timeout: 45_000 });

  const plan = await copyPlan(app);
  const copied = planned(app, plan).length;
  expect(copied).toBeGreaterThan(20);

  await page.waitForLoadState('networkidle');
  await context.setOffline(true);
  backend.switches.requests.length = 0;
  const account = await fillFirstDay(page);
  await show(page, 'plans-day');
  expect(backend.switches.received('/api/*')).toEqual([]);
  await context.setOffline(false);
  await expect.poll(() => planned(app, plan).length, { timeout: 45_000 }).toBe(copied + 2);
  await page.getByText('Synced').first().waitFor({ timeout: 45_000 });
  const first = planned(app, plan).find(
    ({ event }) => event!['subject'] === account && !String(event!['start']).endsWith('00:00:00'),
  )!;
  expect(first.visit['status_id']).toBe(DRAFT_VISIT);
  expect(first.event!['start']).toBe(`${plan['start_date']} 09:00:00`);
  expect(
    backend.store.rows('attendees').filter(({ targetable_uuid }) => targetable_uuid === first.visit.uuid),
  ).toHaveLength(1);

  await submit(page);
  const submitted = () => backend.store.get('visit-plans', plan.uuid)!;
  await expect.poll(() => submitted()['approval_status_id'], { timeout: 45_000 }).toBe(IN_APPROVAL);
  expect(submitted()).toMatchObject({ notes: NOTES, number_total_visits: copied + 2 });
  const manager = backend.store.rows('users').find(({ username }) => username === 'demo')!;
  const steps = backend.store.rows('approvals').filter(({ approvable_id }) => approvable_id === plan['id']);
  expect(steps).toContainEqual(expect.objectContaining({ status_id: PENDING, approver_id: manager['id'] }));
  await shown(page)
    .locator('app-plan-row', { hasText: String(plan['name']) })
    .getByText('In Approval')
    .waitFor();
  expect(errors).toEqual([]);
});
