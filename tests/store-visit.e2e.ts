import type { Page } from 'playwright-core';
import {
  button,
  type Device,
  openApp,
  openDevice,
  PHONE,
  type RunningApp,
  show,
  shown,
  signIn,
  TABLET,
  told,
} from './app';
import { fillIn, photograph, question } from './survey';

const COMPLETED = 350003;
const ELSEWHERE = { latitude: 52.37, longitude: 4.89 };

vi.setConfig({ testTimeout: 120_000 });

let app: RunningApp;
let office: Device | undefined;
afterEach(async () => {
  await show(app.page, 'store-visit-end');
  if (office) await show(office.page, 'store-visit-office-end');
  await office?.close();
  await app.close();
});

async function start(page: Page, username: string): Promise<void> {
  await signIn(page, username);
  await page.getByText('Synced').first().waitFor({ timeout: 90_000 });
}

/** Goes where the store of the page's visit is. */
async function goThere({ page, context, backend }: RunningApp) {
  await page.waitForURL('**/visit-detail/*');
  const visit = backend.store.get('visits', new URL(page.url()).pathname.split('/').at(-1)!)!;
  const address = backend.store.rows('addresses').find(row => row['account_id'] === visit['account_id'])!;
  await context.setGeolocation({ latitude: Number(address['lat']), longitude: Number(address['lon']) });
  await shown(page).getByText('Current distance from the store: 0 meters').waitFor();
  return visit;
}

/** In the plan's week bar, which opens with its first week. */
async function openToday(page: Page): Promise<void> {
  const form = { weekday: 'long', day: 'numeric', month: 'long', timeZone: 'UTC' } as const;
  const today = button(page, new Date().toLocaleDateString('en-GB', form).replace(/^(\w+),? /, '$1, '));
  await shown(page).locator('app-week-bar').waitFor();
  while (!(await today.count())) await button(page, 'Next week').click();
  await today.click();
}

test('a store is visited with photo and survey, and his manager looks into the visit', async () => {
  app = await openApp('crm', PHONE, ELSEWHERE);
  const { page, backend } = app;
  office = await openDevice(backend, TABLET);
  await Promise.all([start(page, 'joris'), start(office.page, 'hanneke')]);

  await shown(page).locator('ion-menu-button').click();
  await page.locator('ion-menu ion-item', { hasText: 'Visit execution' }).click();
  await show(page, 'store-visit-day');
  await shown(page).locator('.row', { hasText: 'Planned' }).first().click();
  const visit = await goThere(app);
  await show(page, 'store-visit-there');
  await photograph(page, button(page, 'Check in'));
  await question(page, 'facings').waitFor();
  await fillIn(page);
  await button(page, 'Finalise').click();
  await page.locator('ion-alert').getByRole('button', { name: 'Yes' }).click();
  await show(page, 'store-visit-done');
  await button(page, 'Check out').click();
  await button(page, 'View survey').waitFor();

  const sent = () => ({
    status: backend.store.get('visits', visit.uuid)!['status_id'],
    photos: backend.store.rows('attachments').filter(row => row['entity_uuid'] === visit.uuid).length,
    responses: backend.store
      .rows('survey-responses')
      .filter(row => row['respondable_id'] === visit.id)
      .map(row => row['complete']),
  });
  await expect.poll(sent, { timeout: 60_000 }).toEqual({ status: COMPLETED, photos: 1, responses: [1] });
  await shown(page).getByText('Synced').first().waitFor({ timeout: 60_000 });
  expect(sent()).toEqual({ status: COMPLETED, photos: 1, responses: [1] });
  const response = backend.store.rows('survey-responses').find(row => row['respondable_id'] === visit.id)!;
  const answered = backend.store
    .rows('survey-answers')
    .filter(row => row['survey_response_uuid'] === response.uuid)
    .map(row => row['survey_question_id']);
  expect(answered).toHaveLength(11);
  expect(new Set(answered).size).toBe(11);

  const store = backend.store.rows('accounts').find(({ id }) => id === visit['account_id'])!['name'] as string;
  await office.page.goto(`${backend.url}/sfa/visit-planning/visit-plan-detail/${visit['visit_plan_uuid']}`);
  await openToday(office.page);
  await shown(office.page)
    .getByRole('button', { name: `: ${store}` })
    .click();
  await told(office.page, 'successfully retrieved');
  await shown(office.page).locator('app-store-row', { hasText: store }).click();
  await shown(office.page).locator('app-data-picture img').waitFor();
  await show(office.page, 'store-visit-office');
  await button(office.page, 'View survey').click();
  await expect.poll(() => question(office!.page, 'facings').getByRole('textbox').inputValue()).toBe('12');
  expect([...app.errors, ...office.errors]).toEqual([]);
});
