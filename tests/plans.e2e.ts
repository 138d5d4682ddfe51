import type { Locator, Page } from 'playwright-core';
import type { Row } from '../backend/demo/types';
import {
  button,
  type Device,
  openApp,
  openDevice,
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

const IN_APPROVAL = 590002;
const APPROVED = 590003;
const REJECTED = 590004;
const DRAFT_VISIT = 350006;
const PLANNED_VISIT = 350001;
const COMPLETED_VISIT = 350003;
const PENDING = 580003;
const REASON = 'Please visit the dealers in the north twice';
const NOTES = 'Two new dealers on the first day';

let app: RunningApp;
let desk: Device | undefined;
afterEach(async () => {
  await show(app.page, 'plans-end');
  await desk?.close();
  await app.close();
});

const cards = (page: Page) => shown(page).locator('app-plan-visit-card');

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
  await synced(page);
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
  await editor.getByRole('button', { name: 'OK' }).click();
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

async function openReview(page: Page, plan: Row): Promise<void> {
  await page.goto(new URL('/sfa-quenta/visit-plan-list-team', page.url()).href);
  const row = shown(page)
    .locator('app-plan-row', { hasText: 'Trần Đăng Khoa' })
    .filter({ hasText: String(plan['name']) });
  await row.click();
  await page.locator('visit-plan-review').getByText(NOTES).waitFor();
}

async function reject(page: Page): Promise<void> {
  await page.locator('visit-plan-review').getByRole('button', { name: 'Reject' }).click();
  const popup = page.locator('reject-visit-plan');
  await popup.getByRole('textbox').fill(REASON);
  await popup.getByRole('button', { name: 'OK' }).click();
  await popup.waitFor({ state: 'detached' });
}

async function approve(page: Page): Promise<void> {
  await page.locator('visit-plan-review').getByRole('button', { name: 'Approve' }).click();
  await press(page.locator('ion-alert'), 'Confirm');
  await told(page, 'Visit Plan Approved');
}

/** The representative learns of the rejection and mends his plan. */
async function adjust(page: Page, plan: Row): Promise<void> {
  await page.goto(new URL('/sfa-quenta/visit-plan-list', page.url()).href);
  const row = shown(page).locator('app-plan-row', { hasText: String(plan['name']) });
  await row.getByText('Rejected').click();
  const popup = page.locator('rejection-info-popup');
  await popup.getByText(REASON).waitFor();
  await popup.getByRole('button', { name: 'Adjust' }).click();
  await cards(page).first().waitFor();
}

async function openInAgenda(page: Page, date: string): Promise<void> {
  await page.goto(new URL('/sfa-quenta/agenda', page.url()).href);
  const name = new Date(date).toLocaleDateString('en-GB', {
    weekday: 'long',
    day: 'numeric',
    month: 'long',
    timeZone: 'UTC',
  });
  const week = shown(page).locator('app-week-bar');
  const day = week.getByRole('button', { name: name.replace(' ', ', '), exact: true });
  await button(page, 'Next week').waitFor();
  for (let weeks = 0; weeks < 10 && !(await day.isVisible()); weeks++) {
    const before = await week.innerText();
    await button(page, 'Next week').click();
    await expect.poll(() => week.innerText()).not.toBe(before);
  }
  await day.click();
}

/** What the dashboards must tell of the manager and those who report to him. */
function countTeam({ backend }: RunningApp, manager: Row): { visits: number; orders: number } {
  const month = new Date().toISOString().slice(0, 7);
  const users = backend.store
    .rows('users')
    .filter(({ id, manager_id }) => id === manager.id || manager_id === manager.id);
  const ids = new Set(users.map(({ id }) => id));
  const own = (resource: string) => backend.store.rows(resource).filter(({ owner_id }) => ids.has(owner_id!));
  return {
    visits: own('visits').filter(
      visit => visit['status_id'] === COMPLETED_VISIT && String(visit['checkout_datetime']).startsWith(month),
    ).length,
    orders: own('direct-orders').filter(
      order =>
        order['approval_status_id'] === APPROVED &&
        !order['sent_cancellation_at'] &&
        String(order['submitted_at']).startsWith(month),
    ).length,
  };
}

test('the month of a representative and his manager', { timeout: 600_000 }, async () => {
  app = await openApp('sfa');
  const { page, context, backend, errors } = app;
  await signIn(page, 'khoa');
  await synced(page);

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
  await expect.poll(() => planned(app, plan).length).toBe(copied + 2);
  await synced(page);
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
  await expect.poll(() => submitted()['approval_status_id']).toBe(IN_APPROVAL);
  expect(submitted()).toMatchObject({ notes: NOTES, number_total_visits: copied + 2 });
  const manager = backend.store.rows('users').find(({ username }) => username === 'demo')!;
  const steps = backend.store.rows('approvals').filter(({ approvable_id }) => approvable_id === plan['id']);
  expect(steps).toContainEqual(expect.objectContaining({ status_id: PENDING, approver_id: manager['id'] }));
  await shown(page)
    .locator('app-plan-row', { hasText: String(plan['name']) })
    .getByText('In Approval')
    .waitFor();

  desk = await openDevice(backend, TABLET);
  const { page: managerPage, context: managerContext } = desk;
  await signIn(managerPage, 'demo');
  await synced(managerPage);
  await openReview(managerPage, plan);
  await managerContext.setOffline(true);
  await reject(managerPage);
  await shown(managerPage).getByRole('tab', { name: 'Rejected' }).click();
  await shown(managerPage).locator('app-plan-row', { hasText: 'Trần Đăng Khoa' }).waitFor();
  await managerContext.setOffline(false);
  await expect.poll(() => submitted()['approval_status_id']).toBe(REJECTED);

  await synchronise(page);
  await adjust(page, plan);
  await submit(page);
  await expect.poll(() => submitted()['approval_status_id']).toBe(IN_APPROVAL);
  await synchronise(managerPage);
  await openReview(managerPage, plan);
  await show(managerPage, 'plans-review');
  await approve(managerPage);
  await expect.poll(() => submitted()['approval_status_id']).toBe(APPROVED);

  await synchronise(page);
  await page.goto(`${backend.url}/sfa-quenta/visit-plan-list`);
  const row = shown(page).locator('app-plan-row', { hasText: String(plan['name']) });
  await row.getByText('Approved').waitFor();
  await expect.poll(() => planned(app, plan).every(({ visit }) => visit['status_id'] === PLANNED_VISIT)).toBe(true);
  await openInAgenda(page, String(plan['start_date']));
  await shown(page).locator('app-visit-card', { hasText: account }).getByText('09:00').waitFor();
  await show(page, 'plans-agenda');

  const team = countTeam(app, manager);
  const counted = (label: string, value: number) =>
    shown(managerPage)
      .locator('app-figure-list div', { hasText: label })
      .getByText(String(value), { exact: true })
      .waitFor();
  await managerPage.goto(`${backend.url}/sfa-quenta/visit-plan-dashboard`);
  await counted('Executed visits MTD', team.visits);
  await show(managerPage, 'plans-visits');
  await managerPage.goto(`${backend.url}/sfa-quenta/order-dashboard`);
  await counted('Orders submitted', team.orders);
  await show(managerPage, 'plans-orders');
  expect([...errors, ...desk.errors]).toEqual([]);
});
