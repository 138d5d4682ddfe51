import type { Page } from 'playwright-core';
import type { Row } from '../backend/demo/types';
import {
  button,
  confirmWheels,
  type Device,
  openApp,
  openDevice,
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
import { DONE, lookInto, received, visitStore } from './store-visit';

const [IN_APPROVAL, APPROVED, REJECTED] = [590002, 590003, 590004];
const [STEP_APPROVED, STEP_REJECTED, REASSIGNED] = [580004, 580005, 580007];
const PLANNED_VISIT = 350001;
const DAY = 86_600_000;
const REASON = 'Begin with the shops in the centre';

let app: RunningApp;
const others: Device[] = [];
afterEach(async () => {
  await show(app.page, 'stores-end');
  for (const [at, { page }] of others.entries()) await show(page, `stores-end-${at}`);
  for (const device of others.splice(0)) await device.close();
  await app.close();
});

const today = () => new Date().toISOString().slice(0, 10);
const inTwoWeeks = () => new Date(Date.now() + 13 * DAY).toISOString().slice(0, 10);
const storeNames = (page: Page) => shown(page).locator('app-store-row .name').allInnerTexts();

async function start(device: Device, username: string): Promise<void> {
  await signIn(device.page, username);
  await synced(device.page);
}

async function join(username: string): Promise<Device> {
  const device = await openDevice(app.backend, TABLET);
  others.push(device);
  await start(device, username);
  return device;
}

/** Ticks the stores at these places of the picker. */
async function addStores(page: Page, ...places: number[]): Promise<void> {
  const before = (await storeNames(page)).length;
  await button(page, 'Add stores').click();
  const picker = page.locator('add-store');
  for (const place of places) await picker.locator('ion-checkbox').nth(place).click();
  await show(page, 'stores-picker');
  await press(picker, 'Save');
  await expect.poll(() => storeNames(page)).toHaveLength(before + places.length);
}

/** A template with two stores on this weekday. */
async function makeTemplate(page: Page, name: string): Promise<void> {
  await openFromMenu(page, 'Visit Plan Templates');
  await button(page, 'New template').click();
  await shown(page).getByLabel('Template Name').fill(name);
  const weekday = new Date().toLocaleDateString('en-GB', { weekday: 'short', timeZone: 'UTC' });
  await shown(page).getByRole('tab', { name: weekday }).click();
  await addStores(page, 0, 2);
  await show(page, 'stores-template');
  await shown(page).locator('ion-back-button.narrow').click();
  await page.locator('template-detail').waitFor({ state: 'detached' });
  await shown(page).locator('app-template-row', { hasText: name }).waitFor();
}

/** Two weeks from today, filled from a template. */
async function beginPlan(page: Page, name: string, template: string): Promise<void> {
  await openFromMenu(page, 'Visit planning');
  await button(page, 'New Visit Plan').click();
  const form = page.locator('sfa-new-visit-plan');
  await form.getByLabel('Plan name').fill(name);
  await confirmWheels(page, form, 'Start date');
  await confirmWheels(page, form, 'End date', inTwoWeeks());
  await press(form, 'OK');
  await button(page, 'Load template').click();
  const scope = page.locator('ion-alert');
  await scope.getByText('To all weeks').click();
  await press(scope, 'OK');
  await page.locator('template-select ion-item', { hasText: template }).click();
  await told(page, 'Template successfully loaded');
}

async function submit(page: Page): Promise<void> {
  await button(page, 'Submit for approval').click();
  await press(page.locator('ion-alert'), 'OK');
  await shown(page).locator('app-plan-status', { hasText: 'In Approval' }).waitFor();
}

async function openPlan(page: Page, name: string): Promise<void> {
  await openFromMenu(page, 'To Do');
  await shown(page).locator('app-plan-row', { hasText: name }).click();
  await button(page, 'Approve').waitFor();
}

/** What became of a plan is among the representative's completed items. */
async function openDecided(page: Page, name: string): Promise<void> {
  await synchronise(page);
  await openFromMenu(page, 'To Do');
  await shown(page).getByRole('tab', { name: 'Completed Items' }).click();
  await shown(page).locator('app-plan-row', { hasText: name }).click();
}

const planNamed = (name: string): Row | undefined =>
  app.backend.store.rows('visit-plans').find(plan => plan['name'] === name);

/** The visits that the back end has of a plan, by day and in their order, each with its one event. */
function visitsOf(plan: Row): string[] {
  const { store } = app.backend;
  const account = (id: unknown) => store.rows('accounts').find(row => row.id === id)!['name'];
  return store
    .rows('visits')
    .filter(visit => visit['visit_plan_uuid'] === plan.uuid && !visit.deleted_at)
    .map(visit => {
      const events = store.rows('calendar-events').filter(row => row['eventable_uuid'] === visit.uuid);
      expect(events).toHaveLength(1);
      return `${events[0]!['start']} ${visit['sort_order']} ${account(visit['account_id'])}`;
    })
    .sort();
}

const stepsOf = ({ id }: Row): unknown[] =>
  app.backend.store
    .rows('approvals')
    .filter(step => step['approvable_id'] === id && String(step['approvable_type']).endsWith('VisitPlan'))
    .filter(({ order }) => order)
    .map(step => step['status_id']);

test(
  'a period of store visits is planned, rejected, planned anew, approved and carried out',
  { timeout: 600_000 },
  async () => {
    app = await openApp('crm', PHONE, { latitude: 52.37, longitude: 4.89 });
    const { page, context, errors } = app;
    await start(app, 'joris');
    const { page: desk } = await join('hanneke');

    await makeTemplate(page, 'Centre');
    await beginPlan(page, 'Round one', 'Centre');
    await page.waitForLoadState('networkidle');
    await context.setOffline(true);
    await addStores(page, 0);
    await button(page, 'Change the order').click();
    const [second, first, third] = await storeNames(page);
    await button(page, 'Move down').first().click();
    await expect.poll(() => storeNames(page)).toEqual([first, second, third]);
    await show(page, 'stores-plan');
    await submit(page);
    expect(planNamed('Round one')).toBeUndefined();
    await context.setOffline(false);
    const status = (name: string) => planNamed(name)?.['approval_status_id'];
    await expect.poll(() => status('Round one')).toBe(IN_APPROVAL);
    const rejected = planNamed('Round one')!;
    const days = [today(), new Date(Date.now() + 7 * DAY).toISOString().slice(0, 10)];
    const expected = [
      ...[first, second, third].map((store, order) => `${days[0]} 12:00:00 ${order} ${store}`),
      ...[second, first].map((store, order) => `${days[1]} 12:00:00 ${order} ${store}`),
    ];
    await expect.poll(() => visitsOf(rejected)).toEqual(expected);

    await synchronise(desk);
    await openPlan(desk, 'Round one');
    await show(desk, 'stores-approval');
    await button(desk, 'Forward').click();
    const people = desk.locator('select-user-popup');
    await people.locator('ion-checkbox', { hasText: 'Jeroen Bakker' }).click();
    await press(people, 'Add');
    await button(desk, 'Approve').waitFor({ state: 'detached' });
    await expect.poll(() => stepsOf(rejected).length).toBe(2);

    const { page: head } = await join('manager');
    await openPlan(head, 'Round one');
    await shown(head).getByLabel('Approval remarks').fill(REASON);
    await button(head, 'Reject').click();
    await expect.poll(() => status('Round one')).toBe(REJECTED);
    expect(stepsOf(rejected)).toEqual([REASSIGNED, STEP_REJECTED]);

    await openDecided(page, 'Round one');
    await shown(page).getByText(REASON).waitFor();
    await show(page, 'stores-rejected');
    await button(page, 'Save week as template').click();
    const name = page.locator('ion-alert');
    await name.getByRole('textbox').fill('Centre first');
    await press(name, 'OK');
    await told(page, 'successfully saved');
    await beginPlan(page, 'Round two', 'Centre first');
    await submit(page);
    await expect.poll(() => status('Round two')).toBe(IN_APPROVAL);

    await synchronise(desk);
    await openPlan(desk, 'Round two');
    await button(desk, 'Approve').click();
    await expect.poll(() => status('Round two')).toBe(APPROVED);
    const approved = planNamed('Round two')!;
    expect(stepsOf(approved)).toEqual([STEP_APPROVED]);
    expect(visitsOf(approved)).toEqual(
      days.flatMap(day => [first, second, third].map((store, order) => `${day} 12:00:00 ${order} ${store}`)),
    );
    const statuses = () =>
      app.backend.store
        .rows('visits')
        .filter(row => row['visit_plan_uuid'] === approved.uuid)
        .map(row => row['status_id']);
    await expect.poll(statuses).toEqual(Array(6).fill(PLANNED_VISIT));

    await openDecided(page, 'Round two');
    await page.locator('sfa-visit-plan-detail app-plan-status', { hasText: 'Approved' }).last().waitFor();

    await openFromMenu(page, 'Visit execution');
    const visits: Row[] = [];
    for (const store of [first, second, third]) visits.push(await visitStore(app, store!));
    const done = () => visits.map(visit => received(app, visit));
    await expect.poll(done).toEqual(visits.map(() => DONE));
    await synced(page);
    expect(done()).toEqual(visits.map(() => DONE));
    await lookInto(others[0]!, first!);
    expect([...errors, ...others.flatMap(device => device.errors)]).toEqual([]);
  },
);
