/*
 * Works through a building on a tablet without a network, from its parts, condition and surfaces
 * to photos, maintenance scheme and warranty, and then compares the rows in the demo back end with
 * what was entered. The order matters: signing in and syncing need the network, and each later tab
 * builds on what an earlier one chose. Several buttons are pressed twice on purpose, and the exact
 * counts at the end show that each thing was still stored once. The running app is shared with the
 * hook after the test, which closes it even when an expectation fails.
 */
import type { Locator, Page } from 'playwright-core';
import type { Row } from '../backend/demo/types';
import { openApp, press, type RunningApp, show, synced, TABLET, told } from './app';
import { goOffline, openBuilding, openTab } from './building';
import { photograph } from './survey';

const BUILDING = 'Hofje van Noord';
const SURFACE_PHOTO = 220042;

let app: RunningApp;
afterEach(async () => {
  await show(app.page, 'building-surfaces-end');
  await app.close();
});

/**
 * The options open in a popover outside the field, so they are looked up on the page. Waiting
 * until it has gone keeps the next tap from landing on it.
 */
async function select(page: Page, field: Locator, choice: string): Promise<void> {
  await field.locator('ion-select').click();
  await page.locator('ion-select-popover').getByText(choice, { exact: true }).click();
  await page.locator('ion-popover').waitFor({ state: 'detached' });
}

/** A new surface of a building part, with its first two pre-treatments and a painting system. */
async function addSurface(page: Page, part: string, name: string, system: string): Promise<void> {
  const surfaces = page.locator('page-surfaces');
  // Every section has its own Add button, so the section is found by the name of the part first;
  // that part must have been selected before.
  await surfaces.locator('section', { hasText: part }).getByRole('button', { name: 'Add', exact: true }).click();
  const detail = page.locator('page-surface-detail');
  // Typing starts only once the detail shows which building it belongs to.
  await detail.locator('ion-header').getByText(BUILDING).waitFor();
  await detail.getByLabel('Surface Name').fill(name);
  await detail.getByText('Pre-Treatments').click();
  const preTreatments = page.locator('page-pre-treatments');
  for (const at of [1, 2]) {
    // Two taps before the row has gone; a later one would choose the next.
    const tapTwice = (row: HTMLElement) => [1, 2].forEach(() => row.click());
    // Both clicks run in one call within the page, closer together than two separate taps could
    // be. The count below must rise by exactly one each round, so a second choice from the same
    // double tap would fail here.
    await preTreatments.locator('ion-content h3').first().evaluate(tapTwice);
    await expect.poll(() => preTreatments.locator('.chosen').count()).toBe(at);
  }
  await press(preTreatments, 'Done');
  await detail.getByText('Painting System', { exact: true }).click();
  await page.locator('page-painting-systems').getByText(system).click();
  await detail.getByText(system).waitFor();
  await show(page, 'building-surface');
  // A double click on Save must still make only one surface; the count of two surfaces at the end
  // checks that.
  await detail.getByRole('button', { name: 'Save' }).dblclick();
  await surfaces.getByRole('heading', { name }).waitFor();
}

test('the surfaces and the condition of a building are noted without a network, and arrive once', async () => {
  app = await openApp('crm', TABLET);
  const { page, backend, errors } = app;
  const { store } = backend;
  const building = store.rows('specifications').find(row => row['name'] === BUILDING)!;
  // Finds the rows that aren't deleted and whose parent column holds the key of one of the given
  // rows. The result can be the parents of the next call, which leads from the building by id to
  // its parts, and from there by uuid to surfaces and their pre-treatments. It reads the store
  // anew at each call, so the same question before and after the sync can have different answers.
  const below = (resource: string, parent: string, rows: Row[], key: 'id' | 'uuid' = 'uuid') => {
    const keys = new Set<unknown>(rows.map(row => row[key]));
    return store.rows(resource).filter(row => !row.deleted_at && keys.has(row[parent]));
  };
  await openBuilding(page, 'ruben', BUILDING);
  // The detail has to be on screen before the network goes.
  await page.getByLabel('Specification Name').waitFor();
  await goOffline(app);

  await openTab(page, 'Building Parts');
  const parts = page.locator('page-building-parts');
  for (const name of ['Front doors', 'Concrete balconies']) {
    await parts.locator('[available]').getByText(name).click();
    // A chosen part moves from the available to the selected list; waiting for that finishes one
    // choice before the next begins.
    await parts.locator('[selected]').getByText(name).waitFor();
  }

  await openTab(page, 'NEN2767');
  const overview = page.locator('page-nen2767');
  // The pattern is tied only to the beginning, because the button's text goes on after the name;
  // further down the same button is awaited with its score.
  await overview.getByRole('button', { name: /^Window frames and doors/ }).click();
  const item = page.locator('page-nen-item-detail');
  const defect = item.locator('article').first();
  await select(page, defect.locator('app-select-field').first(), 'General');
  await select(page, defect.locator('app-select-field').last(), 'Considerably');
  await defect.getByLabel('Remarks').fill('Noordgevel, vooral de dorpels');
  // The score follows from the two choices above, and is awaited before saving so that the stored
  // row has it. The same 3 is expected as minor at the end.
  await item.getByRole('tab', { name: 'Minor (3)' }).waitFor();
  await show(page, 'building-condition');
  await item.getByRole('button', { name: 'Save' }).click();
  await overview.getByRole('button', { name: /^Window frames and doors.*Minor 3/ }).waitFor();
  await overview
    .getByRole('button', { name: /^Conclusion/ })
    .first()
    .click();
  const conclusion = page.locator('page-nen-item-conclusion');
  await conclusion.getByLabel('Conclusion').fill('Binnen twee jaar schilderen');
  await press(conclusion, 'Save');

  await openTab(page, 'Surfaces');
  await addSurface(page, 'Front doors', 'Voordeuren', 'Wood, satin, water-borne');
  await addSurface(page, 'Concrete balconies', 'Balkons straatzijde', 'Concrete, crack-bridging membrane');

  await page
    .locator('page-surfaces article', { hasText: 'Voordeuren' })
    .getByRole('button', { name: 'Images' })
    .click();
  const photos = page.locator('page-surface-photos');
  await photos.getByRole('button', { name: 'Add photos' }).click();
  await photograph(page, page.getByRole('button', { name: 'Select from library' }));
  await photos.locator('figure img').click();
  const editor = page.locator('app-photo-editor');
  await editor.getByRole('button', { name: 'Shapes' }).click();
  await editor.getByRole('button', { name: 'Arrow' }).click();
  // The caption is looked for later, both beneath the photo and in the meta of the attachment that
  // arrives.
  await editor.getByLabel('Caption').fill('Houtrot');
  await editor.getByRole('button', { name: 'Save' }).click();
  await told(page, 'Image was successfully saved.');
  await photos.getByText('Houtrot').waitFor();

  await openTab(page, 'Maintenance Scheme');
  const scheme = page.locator('page-maintenance-scheme');
  await scheme.getByRole('button', { name: 'Edit' }).click();
  await select(page, scheme.locator('app-select-field').last(), '10');
  // Only the second year of the scheme is changed. The first is skipped, and must arrive with the
  // 'A' that the test never chose.
  const [, second] = await scheme.locator('article', { hasText: 'Voordeuren' }).locator('select').all();
  await second!.selectOption('I/M');
  await show(page, 'building-scheme');
  await scheme.getByRole('button', { name: 'Save' }).click();
  await told(page, 'The specification and surfaces were successfully updated.');

  await openTab(page, 'Warranty');
  // The message is only a warning: the 8 years are kept, and expected in the back end below.
  await page.getByLabel('Warranty: Voordeuren').selectOption('8 Years');
  await told(page, 'The warranty you have selected is higher than allowed.');
  // The back end has no parts of this building up to now, so nothing slipped through without a
  // network, and all that is found after the sync comes from this test.
  expect(below('specification-building-parts', 'specification_id', [building], 'id')).toEqual([]);

  await page.context().setOffline(false);
  await synced(page);
  const links = below('specification-building-parts', 'specification_id', [building], 'id');
  const surfaces = below('specification-surfaces', 'specification_building_part_uuid', links);
  const byName = (name: string) => surfaces.find(row => row['name'] === name)!;
  expect([links.length, surfaces.length]).toEqual([2, 2]);
  for (const surface of surfaces) {
    // Two for each surface, although every pre-treatment was tapped twice.
    expect(below('surface-pre-treatments', 'specification_surface_uuid', [surface])).toHaveLength(2);
  }
  const year = Number(building['maintenance_start_year']);
  const doors = byName('Voordeuren');
  expect(doors).toMatchObject({ painting_system_name: 'Wood, satin, water-borne', warranty: 8 });
  // The years are stored as JSON text with the year as key: a start in 2025 would give 'A' for
  // 2025 and 'I/M' for 2026.
  expect(JSON.parse(String(doors['maintenance_years']))).toMatchObject({ [year]: 'A', [year + 1]: 'I/M' });
  // Nobody set a warranty for this surface, so it shows that the choice for the doors stayed with
  // the doors.
  expect(byName('Balkons straatzijde')['warranty']).toBe(10);
  expect(store.get('specifications', building.uuid)).toMatchObject({ version: 2, maintenance_number_of_years: 10 });

  const pictures = below('attachments', 'entity_uuid', [doors]).filter(row => row['type_id'] === SURFACE_PHOTO);
  expect(pictures).toHaveLength(1);
  expect(JSON.stringify(pictures[0]!['meta'])).toContain('Houtrot');
  const scores = below('specification-nen2767-scores', 'specification_id', [building], 'id');
  expect(scores).toHaveLength(2);
  // Only one of the two rows is expected to carry the conclusion, and it must be the same one that
  // holds the score of the defect.
  const scored = scores.find(row => row['conclusion'])!;
  expect(scored).toMatchObject({ minor: 3, serious: 0, major: 0, conclusion: 'Binnen twee jaar schilderen' });
  const cards = below('specification-nen-score-cards', 'specification_nen2767_score_uuid', [scored]);
  // Cards without a remark are left aside. Matching against a list also compares its length, so
  // exactly one card may have a remark.
  expect(cards.filter(card => card['comment'])).toMatchObject([
    { begin_score: 2, end_score: 3, comment: 'Noordgevel, vooral de dorpels' },
  ]);
  expect(errors).toEqual([]);
});
