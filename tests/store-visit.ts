import type { Row } from '../backend/demo/types';
import { button, type Device, type RunningApp, show, shown, told } from './app';
import { fillIn, photograph, question } from './survey';

const COMPLETED = 350003;
/** The others ask for pictures and a remark. */
const ANSWERED = 11;

/** Goes where the store of the page's visit is. */
async function goThere({ page, context, backend }: RunningApp): Promise<Row> {
  await page.waitForURL('**/visit-detail/*');
  const visit = backend.store.get('visits', new URL(page.url()).pathname.split('/').at(-1)!)!;
  const address = backend.store.rows('addresses').find(row => row['account_id'] === visit['account_id'])!;
  await context.setGeolocation({ latitude: Number(address['lat']), longitude: Number(address['lon']) });
  await shown(page).getByText('Current distance from the store: 0 meters').waitFor();
  return visit;
}

/** From the day's list to the check-out and back. */
export async function visitStore(app: RunningApp, name: string): Promise<Row> {
  const { page } = app;
  await shown(page).locator('.row', { hasText: 'Planned' }).filter({ hasText: name }).first().click();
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
  await shown(page).locator('ion-back-button.narrow').click();
  await page.locator('sfa-visit-check-in').waitFor({ state: 'detached' });
  return visit;
}

/** What the back end has of a visit that was done: each thing once. */
export function received({ backend: { store } }: RunningApp, { id, uuid }: Row) {
  const responses = store.rows('survey-responses').filter(row => row['respondable_id'] === id);
  const answers = store.rows('survey-answers').filter(row => row['survey_response_uuid'] === responses[0]?.uuid);
  return {
    status: store.get('visits', uuid)!['status_id'],
    photos: store.rows('attachments').filter(row => row['entity_uuid'] === uuid).length,
    responses: responses.map(row => row['complete']),
    answers: answers.length,
    questions: new Set(answers.map(row => row['survey_question_id'])).size,
  };
}

export const DONE = { status: COMPLETED, photos: 1, responses: [1], answers: ANSWERED, questions: ANSWERED };

/** A manager fetches what was done in a store and looks at it; the plan's day is shown. */
export async function lookInto({ page }: Device, store: string): Promise<void> {
  await shown(page)
    .getByRole('button', { name: `: ${store}` })
    .click();
  await told(page, 'successfully retrieved');
  await shown(page).locator('app-store-row', { hasText: store }).click();
  await shown(page).locator('app-data-picture img').waitFor();
  await show(page, 'store-visit-office');
  await button(page, 'View survey').click();
  await expect.poll(() => question(page, 'facings').getByRole('textbox').inputValue()).toBe('12');
}
