/*
 * Goes through a store visit on a phone while the back ends are away: a survey with two photos and
 * an availability check with one. In the middle the page is loaded again, so that the answers seen
 * afterwards can only come from what the app had stored. Then the back ends return, the app starts
 * once more, and the rows that arrive are compared with what was entered.
 */
import type { Page } from 'playwright-core';
import { button, openApp, PHONE, type RunningApp, show, shown, signIn, stored, synced, told } from './app';
import { fillIn, photograph, question } from './survey';

const HERE = { latitude: 10.7769, longitude: 106.7009 };

let app: RunningApp;
afterEach(async () => {
  await show(app.page, 'checks-end');
  await app.close();
});

/**
 * Used before and after the restart; the wait for a question makes sure the form is there before
 * anyone fills it in.
 */
async function openSurvey(page: Page): Promise<void> {
  await shown(page).getByRole('button', { name: 'Store check' }).click();
  await question(page, 'facings').waitFor();
}

test('a survey and the availability check of a visit reach the back end with their photos', async () => {
  app = await openApp('sfa', PHONE, HERE);
  const { page, backend, errors } = app;
  await signIn(page, 'demo');
  await synced(page);
  await page.locator('app-visit-row').first().click();
  // Checking in happens while the back ends can still be reached; all the work after it has to
  // manage without them.
  await button(page, 'Check in').click();
  await told(page, 'Check in done');
  await openSurvey(page);

  // The back ends are away, and the app ends as soon as the last letter is stored, without being left.
  backend.switches.offline();
  await fillIn(page);
  await question(page, 'Take a picture').getByRole('button', { name: 'Add pictures' }).click();
  await photograph(page, page.getByRole('button', { name: 'Select from library' }), 2);
  // Index 1 is the second of the two photos, so both are there before the test goes on.
  await question(page, 'Take a picture').locator('img').nth(1).waitFor();
  await question(page, 'next time').getByRole('textbox').pressSequentially('A second display');
  await show(page, 'checks-survey');
  // The page is left without any closing step, so the last answer must be in storage first; this
  // wait is what makes the reload fair.
  await stored(page, 'A second display');
  await page.goto(backend.url);
  await page.locator('app-visit-row').first().click();
  await openSurvey(page);
  // Counts every answer, including those given before the reload.
  await shown(page).getByText('13 / 13').waitFor();
  expect(await question(page, 'next time').getByRole('textbox').inputValue()).toBe('A second display');

  await button(page, 'Finalise').click();
  await page.locator('ion-alert').getByRole('button', { name: 'Yes' }).click();
  await shown(page).getByRole('button', { name: 'Store check' }).getByText('Completed').waitFor();

  await button(page, 'Availability check').click();
  const rows = shown(page).locator('.row');
  // Only the second product is marked as available; the others are left alone, which gives the
  // four zeros expected at the end.
  await rows.nth(1).locator('button').first().click();
  await rows.nth(1).getByText('Available', { exact: true }).waitFor();
  await rows.nth(1).getByRole('button', { name: 'Take picture' }).click();
  const dialog = page.locator('ion-modal');
  await photograph(page, dialog.getByRole('button', { name: 'Take picture' }));
  await dialog.locator('img').waitFor();
  await show(page, 'checks-photo');
  await dialog.getByRole('button', { name: 'Save' }).click();
  await dialog.waitFor({ state: 'detached' });
  await show(page, 'checks-availability');
  await button(page, 'Complete Task').click();
  await button(page, 'Check out').waitFor();

  // Must be taken before the back ends return, since afterwards the new photos could no longer be
  // told from those that were there already.
  const known = new Set(backend.store.rows('attachments').map(({ uuid }) => uuid));
  backend.switches.offline(false);
  await page.goto(backend.url);
  await synced(page);
  const response = backend.store.rows('survey-responses').at(-1)!;
  expect(response).toMatchObject({ complete: 1, campaign_id: 0 });
  const answers = backend.store.rows('survey-answers').filter(row => row['survey_response_uuid'] === response.uuid);
  // Answers name their question only by id, so this leads from the id to the type, and the answers
  // can be compared by type. Two questions of one type would overwrite each other there.
  const asked = new Map(backend.store.rows('survey-questions').map(({ id, type_id }) => [id, type_id]));
  const byType = Object.fromEntries(
    answers.map(({ survey_question_id, answer }) => [asked.get(survey_question_id as number), answer]),
  );
  const photos = backend.store.rows('attachments').filter(({ uuid }) => !known.has(uuid));
  const named = photos.filter(({ entity }) => entity === 'surveys').map(({ uuid }) => uuid);
  expect(named).toHaveLength(2);
  // Numbers and booleans arrive as text, so '34.50' keeps its zero. The choice of several is a
  // real list, while the photos are a JSON text of their uuids, in the order in which the store
  // holds them.
  expect(byType).toEqual({
    650001: 'Coloria',
    650002: 'A second display',
    650003: '4',
    650004: '12',
    650005: '34.50',
    650006: 'true',
    650007: '4 to 8 years',
    650008: ['2', '3'],
    650009: expect.stringMatching(/^\d{4}-\d\d-\d\d$/),
    650010: JSON.stringify(named),
    650011: expect.stringMatching(/^\d+$/),
    650012: '35',
    650013: 'Mostly',
  });
  // The response points to its visit through respondable_id, which picks out the checks of this
  // visit.
  const checks = backend.store
    .rows('account-product-clusters')
    .filter(row => row['visit_id'] === response['respondable_id']);
  // Sorted, because the order of the rows doesn't matter: five products, one of them available.
  expect(checks.map(row => row['is_available']).sort()).toEqual([0, 0, 0, 0, 1]);
  const available = checks.find(row => row['is_available'])!;
  // The third photo must belong to the product it was taken for, not to the survey.
  expect(photos.filter(row => row['entity_uuid'] === available.uuid)).toHaveLength(1);
  expect(errors).toEqual([]);
});
