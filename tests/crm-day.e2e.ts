import type { Locator, Page } from 'playwright-core';
import type { Row } from '../backend/demo/types';
import {
  button,
  confirmWheels,
  type Device,
  menuItem,
  openApp,
  openDevice,
  openDialog,
  openFromMenu,
  PHONE,
  press,
  type RunningApp,
  show,
  shown,
  signIn,
  synced,
  synchronise,
  TABLET,
  told,
} from './app';

const HERE = { latitude: 52.3731, longitude: 4.8922 };
const [PLANNED, IN_PROGRESS, COMPLETED] = [350001, 350002, 350003];
const ORDER_SENT = 9980003;
const [IDENTIFICATION, VALIDATION, PROPOSAL] = [7210001, 7210002, 7210004];
const OPEN = 7230001;
const NOTE = 'Wants a quote for the façade';
const TASK = 'Send the façade quote';
const CASE = 'Dented cans in the last delivery';
const CHANGED = [
  'account-opportunity-phases',
  'attendees',
  'calendar-events',
  'cases',
  'direct-order-products',
  'direct-orders',
  'tasks',
  'visits',
] as const;

let app: RunningApp;
let office: Device | undefined;
afterEach(async () => {
  await show(app.page, 'crm-day-end');
  if (office) await show(office.page, 'crm-day-office-end');
  await office?.close();
  await app.close();
});

const card = (page: Page, title: string) =>
  shown(page)
    .locator('app-card')
    .filter({ has: page.getByRole('heading', { name: title, exact: true }) });
const figure = (page: Page, label: string) =>
  shown(page).locator('app-figure-list div', { hasText: label }).locator('dd');

async function openRow(page: Page, name: string): Promise<void> {
  await shown(page).getByPlaceholder('Search').fill(name);
  await shown(page).locator('.row', { hasText: name }).first().click();
}

/** What the dashboard must tell: the team's visits of plans, which stand at noon of their day. */
function countToday({ backend }: RunningApp, { id }: Row): number {
  const noon = `${new Date().toISOString().slice(0, 10)} 12:00:00`;
  const events = backend.store.rows('calendar-events').filter(({ start }) => start === noon);
  const uuids = new Set(events.map(({ eventable_uuid }) => eventable_uuid));
  const team = backend.store.rows('users').filter(user => user.id === id || user['manager_id'] === id);
  const owners = new Set(team.map(user => user.id));
  const counts = [PLANNED, IN_PROGRESS, COMPLETED] as unknown[];
  return backend.store
    .rows('visits')
    .filter(row => owners.has(row.owner_id!) && uuids.has(row.uuid) && counts.includes(row['status_id'])).length;
}

/** An account without a visit today that the user's manager has on his device too: those of the team's visits. */
function visitedBefore({ backend }: RunningApp, username: string): string {
  const user = backend.store.rows('users').find(row => row['username'] === username)!;
  const visits = backend.store.rows('visits').filter(({ owner_id }) => owner_id === user.id);
  const starts = new Map(
    backend.store.rows('calendar-events').map(row => [row['eventable_uuid'], String(row['start'])]),
  );
  const today = new Date().toISOString().slice(0, 10);
  const busy = new Set(visits.filter(({ uuid }) => starts.get(uuid)!.startsWith(today)).map(row => row['account_id']));
  const visit = visits.find(row => row['status_id'] === COMPLETED && !busy.has(row['account_id']))!;
  return String(backend.store.rows('accounts').find(({ id }) => id === visit['account_id'])!['name']);
}

/** Takes the first of what a field offers on a screen of its own, or what is named. */
async function pick(page: Page, form: Locator, field: string, picker: string, name?: string): Promise<void> {
  await form.locator('app-pick-field', { hasText: field }).click();
  const dialog = page.locator(picker);
  if (name) await dialog.getByPlaceholder('Search').fill(name);
  await dialog.locator('ion-item', { hasText: name }).first().click();
  await dialog.waitFor({ state: 'detached' });
}

/** A campaign asks for a visit; once it is planned the week has one more. */
async function planCampaignVisit(page: Page): Promise<void> {
  const target = await figure(page, 'Target visits this week').innerText();
  const activity = shown(page).locator('app-campaign-activities .row', { hasText: '(Plan Visit)' }).first();
  await activity.getByText('(Plan Visit)').click();
  const form = page.locator('modal-new-visit');
  await form.locator('app-select-field ion-select').click();
  await page.locator('ion-select-popover ion-item:not([aria-disabled])').nth(1).click();
  await page.locator('ion-select-popover').waitFor({ state: 'detached' });
  await press(form, 'Save');
  await figure(page, 'Target visits this week')
    .getByText(String(Number(target) + 1), { exact: true })
    .waitFor();
  await show(page, 'crm-day-dashboard');
}

/** Month and week are looked at, and a visit is planned in the last hour of today, which is free. */
async function planInCalendar(page: Page, account: string): Promise<void> {
  await openFromMenu(page, 'Activity Management');
  const calendar = shown(page).locator('app-visit-calendar');
  const view = (name: string) => shown(page).locator('ion-segment-button', { hasText: name }).click();
  await view('Month');
  await shown(page).locator('app-month-grid .busy').first().waitFor();
  await show(page, 'crm-day-month');
  await view('Week');
  await calendar.locator('.visit').first().waitFor();
  await show(page, 'crm-day-week');
  await view('Day');
  await expect.poll(() => calendar.getByRole('columnheader').count()).toBe(1);
  // The lanes of the hours lie below those of the days.
  await openDialog(page, () => calendar.locator('[data-time="17:00:00"]').last().click({ force: true }));
  const form = page.locator('modal-new-visit');
  await pick(page, form, 'Account', 'record-picker', account);
  await form.getByText(`${new Date().toISOString().slice(0, 10)} 17:00`).waitFor();
  await show(page, 'crm-day-new-visit');
  await press(form, 'Save');
  await calendar.locator('.visit', { hasText: account }).waitFor();
  await show(page, 'crm-day-calendar');
}

/** Whoever works with keys or a screen reader goes on there. */
const focused = (page: Page, text: string) =>
  shown(page).locator('ion-item, h1', { hasText: text }).and(page.locator(':focus, :focus-within')).waitFor();

async function checkOut(page: Page): Promise<void> {
  await button(page, 'Check-out').click();
  const form = page.locator('modal-visit-checkout');
  await form.getByRole('textbox').fill(NOTE);
  await press(form, 'Check-out');
  await shown(page).getByText('Completed', { exact: true }).first().waitFor();
}

/** Checked in and out, opened again and closed for good, with a colleague and something to do. */
async function visit(page: Page): Promise<void> {
  await button(page, 'Edit').press('Enter');
  await focused(page, 'Subject');
  await page.keyboard.press('Tab');
  await page.keyboard.press('Shift+Tab');
  await focused(page, 'Subject');
  await button(page, 'Save').press('Enter');
  await focused(page, 'Visit Detail');
  await button(page, 'Check-in').press('Enter');
  await shown(page).getByText('In progress').first().waitFor();
  await focused(page, 'Visit Detail');

  await button(page, 'Add: Attendees').click();
  const attendees = page.locator('modal-visit-attendee');
  await attendees.locator('ion-checkbox').first().click();
  await press(attendees, 'Save');
  await card(page, 'Attendees').locator('.row').first().waitFor();

  await openDialog(page, () => button(page, 'Add: Tasks').click());
  const task = page.locator('page-new-task');
  await task.getByLabel('Subject').fill(TASK);
  for (const field of ['Category', 'Priority']) {
    await pick(page, task, field, 'record-picker');
  }
  await confirmWheels(page, task, 'Due date and time');
  await show(page, 'crm-day-task');
  await press(task, 'Save');
  await card(page, 'Tasks').getByText(TASK).waitFor();

  await checkOut(page);
  await button(page, 'Reopen').click();
  await press(page.locator('ion-alert'), 'OK');
  await checkOut(page);
  await show(page, 'crm-day-visit');
}

async function takeOrder(page: Page): Promise<void> {
  await button(page, 'Add: Direct Orders').click();
  await button(page, 'Add: Products').click();
  const products = page.locator('page-products');
  for (const row of [0, 1]) await products.locator('ion-checkbox').nth(row).click();
  await press(products, 'Select (2)');
  await shown(page).locator('app-order-lines').getByRole('button', { name: 'Quantity +' }).first().click();
  await shown(page).locator('ion-toggle', { hasText: 'Send to Order Handling' }).click();
  await button(page, 'Save').click();
  await told(page, 'succesfully saved');
  await show(page, 'crm-day-order');
  await button(page, 'Account Details').click();
  await card(page, 'Direct Orders').locator('.row').first().waitFor();
}

async function complain(page: Page): Promise<void> {
  await button(page, 'Add: Cases').click();
  const form = page.locator('page-new-case');
  await form.getByLabel('Summary').fill(CASE);
  await form.getByLabel('Description').fill('Three of twelve');
  await show(page, 'crm-day-case');
  await press(form, 'Save');
  await card(page, 'Cases').getByText(CASE).waitFor();
}

/** Two phases on, lost and opened again. */
async function followOpportunity(page: Page, name: string): Promise<void> {
  await openFromMenu(page, 'Opportunities');
  await openRow(page, name);
  for (const phase of ['Validation', 'Proposal']) {
    const phases = shown(page).locator('app-phase-bar');
    await phases.getByRole('button', { name: phase }).click();
    await phases.locator('.current', { hasText: phase }).waitFor();
  }
  await openDialog(page, () => button(page, 'Close as Lost').click());
  const reason = page.locator('page-close-account-opportunity-modal');
  await pick(page, reason, 'Close Reason', 'record-picker');
  await press(reason, 'Close Opportunity');
  await told(page, 'Opportunity closed.');
  await show(page, 'crm-day-lost');
  await button(page, 'Reopen').click();
  await told(page, 'Opportunity reopened');
  await button(page, 'Close as Lost').waitFor();
}

test('a day of a representative and her key account manager', async () => {
  app = await openApp('crm', PHONE, HERE);
  const { page, context, backend, errors } = app;
  office = await openDevice(backend, TABLET);
  const desk = office;
  const devices = [page, desk.page];
  await Promise.all([signIn(page, 'fatima'), signIn(desk.page, 'demo')]);
  for (const device of devices) {
    await synced(device);
    await shown(device).locator('app-campaign-activities .row').first().waitFor();
  }
  const known = new Set(CHANGED.flatMap(resource => backend.store.rows(resource)).map(({ uuid }) => uuid));
  const added = (resource: (typeof CHANGED)[number]): Row[] =>
    backend.store.rows(resource).filter(({ uuid }) => !known.has(uuid));
  const manager = backend.store.rows('users').find(({ username }) => username === 'demo')!;
  const opportunity = backend.store
    .rows('account-opportunities')
    .find(row => row['owner_id'] === manager.id && row['phase_id'] === IDENTIFICATION && row['status_id'] === OPEN)!;

  const today = new Date().toISOString().slice(0, 10);
  const counted = countToday(app, manager);
  await shown(desk.page).getByText(`Target today: ${counted}`, { exact: true }).waitFor();
  await planCampaignVisit(desk.page);
  const name = visitedBefore(app, 'fatima');
  await planInCalendar(page, name);
  await shown(page).locator('.visit', { hasText: name }).last().click();
  await button(page, 'Check-in').waitFor();
  await openFromMenu(desk.page, 'Account Management');
  await openRow(desk.page, name);
  await card(desk.page, 'Direct Orders').waitFor();

  // On a device all code is installed; here it must have arrived.
  for (const device of devices) await device.waitForLoadState('networkidle');
  await Promise.all([context, desk.context].map(each => each.setOffline(true)));
  backend.switches.requests.length = 0;
  const atDesk = async () => {
    await takeOrder(desk.page);
    await complain(desk.page);
    await followOpportunity(desk.page, String(opportunity['name']));
  };
  await Promise.all([visit(page), atDesk()]);
  expect(backend.switches.received()).toEqual([]);

  await Promise.all([context, desk.context].map(each => each.setOffline(false)));
  await Promise.all(devices.map(synchronise));
  const account = backend.store.rows('accounts').find(row => row['name'] === name)!;
  const [planned, visited] = added('visits');
  expect(planned).toMatchObject({ owner_id: manager.id, primary_campaign_id: expect.any(Number) });
  expect(visited).toMatchObject({
    ...{ account_id: account.id, status_id: COMPLETED, visit_notes: NOTE },
    ...{ checkin_latitude: String(HERE.latitude), checkout_longitude: String(HERE.longitude) },
  });
  const event = added('calendar-events').find(({ eventable_uuid }) => eventable_uuid === visited!.uuid);
  expect(event).toMatchObject({ start: `${today} 17:00:00`, end: `${today} 18:00:00` });
  expect(added('attendees')).toMatchObject([{ targetable_id: visited!.id }]);
  expect(added('tasks')).toMatchObject([{ subject: TASK, taskable_id: visited!.id }]);

  const [order] = added('direct-orders');
  expect(added('direct-orders')).toMatchObject([{ account_id: account.id, send_status_id: ORDER_SENT }]);
  const lines = added('direct-order-products');
  expect(lines.map(line => [line['direct_order_id'], line['quantity']]).sort()).toEqual(
    [1, 2].map(n => [order!.id, n]),
  );
  expect(added('cases')).toMatchObject([{ summary: CASE, account_id: account.id }]);
  expect(added('account-opportunity-phases').map(row => row['phase_id'])).toEqual([VALIDATION, PROPOSAL]);
  expect(backend.store.get('account-opportunities', opportunity.uuid)).toMatchObject({
    ...{ phase_id: PROPOSAL, status_id: OPEN, close_reason_id: null },
  });

  // The case has become the back end's, once.
  await menuItem(desk.page, 'Account Management').click();
  await openRow(desk.page, name);
  await expect.poll(() => card(desk.page, 'Cases').locator('.row', { hasText: CASE }).allInnerTexts()).toHaveLength(1);
  await show(desk.page, 'crm-day-account');
  expect([...errors, ...desk.errors]).toEqual([]);
});
