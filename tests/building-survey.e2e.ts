/*
 * Changes an existing building without a network, with new texts, replaced pictures, swapped parts
 * and sections in a new order, and then checks what the back end holds once the network is back.
 * What was there before is noted at the start, because the later checks are about replacing and
 * not only adding. After the network returns, the test asks the store repeatedly until the
 * sections and the logo have arrived; the remaining checks rest on that.
 */
import type { Page } from 'playwright-core';
import type { Row } from '../backend/demo/types';
import { openApp, press, type RunningApp, show, TABLET, told } from './app';
import { goOffline, openBuilding, openTab } from './building';

const BUILDING = 'Zorgcentrum De Eik';
/**
 * The type ids that tell the building's photo from the customer's logo among its attachments.
 */
const [PHOTO, LOGO] = [220041, 220066];
const TEXT = 'Scaffolding stands in the courtyard';

let app: RunningApp;
afterEach(async () => {
  await show(app.page, 'building-survey-end');
  await app.close();
});

async function replacePicture(page: Page, name: string, file: string): Promise<void> {
  const picture = page.getByRole('button', { name });
  // The old address of the image is the only thing to compare with, so it must be read before the
  // picture is tapped.
  const before = await picture.locator('img').getAttribute('src');
  await picture.click();
  // Waiting for the file chooser starts together with the tap; if it started afterwards, the event
  // could already have passed.
  const [chooser] = await Promise.all([
    page.waitForEvent('filechooser'),
    page.getByRole('button', { name: 'Select from library' }).click(),
  ]);
  await chooser.setFiles(file);
  await page.locator('ion-action-sheet').waitFor({ state: 'detached' });
  // The new picture is shown some time after the sheet has closed, so the address is read again
  // until it differs.
  await expect.poll(() => picture.locator('img').getAttribute('src')).not.toBe(before);
}

test('a building is described without a network; once there is one, all of it arrives once', async () => {
  app = await openApp('crm', TABLET);
  const { page, backend, errors } = app;
  const { store } = backend;
  const building = store.rows('specifications').find(row => row['name'] === BUILDING)!;
  // Deleted rows stay in the store with deleted_at set, so every count has to leave them out.
  const live = (resource: string, matches: (row: Row) => boolean) =>
    store.rows(resource).filter(row => !row.deleted_at && matches(row));
  const ofBuilding = (row: Row) => row['specification_id'] === building.id;
  const pictures = (type: number) =>
    live('attachments', row => row['entity_uuid'] === building.uuid && row['type_id'] === type);
  // The photo's uuid comes before the logo's, and before[1] further down relies on the building
  // starting with one photo.
  const before = [...pictures(PHOTO), ...pictures(LOGO)].map(({ uuid }) => uuid);
  const partsBefore = live('specification-building-parts', ofBuilding).length;

  await openBuilding(page, 'ruben', BUILDING);
  // The logo has to be loaded while there is a network, since replacing it begins by reading the
  // image that is shown.
  await page.getByRole('button', { name: 'Customer Logo' }).locator('img').waitFor();
  await goOffline(app);

  await page.getByLabel('Specification Name').fill('De Eik, west wing');
  await page.getByLabel('Visit Report Notes').fill('The caretaker has the keys');
  await replacePicture(page, 'Photo of the building', 'src/assets/img/forklift-truck.png');
  await replacePicture(page, 'Customer Logo', 'src/assets/varnhold-white.png');
  await page.getByRole('button', { name: 'Save' }).click();
  await told(page, 'The specification was successfully updated.');
  await show(page, 'building-survey-detail');

  await openTab(page, 'Building Parts');
  const parts = page.locator('page-building-parts');
  await parts.locator('[available]').getByText('Front doors').click();
  await parts.locator('[selected]').getByText('Front doors').waitFor();
  // One part is added and another deleted, so their number must be the same at the end as at the
  // start.
  await parts.getByRole('button', { name: 'Delete: Lift fronts' }).click();
  await press(page.locator('ion-alert'), 'OK');

  await openTab(page, 'Sections');
  const sections = page.locator('page-sections');
  const selected = sections.locator('[selected]');
  await sections.locator('[available]').getByRole('button', { name: 'General' }).click();
  for (const name of ['Colours', 'Parties']) {
    await sections.locator('[available]').getByText(name).click();
    await selected.getByText(name).waitFor();
  }
  await selected.getByText('Colours').click();
  const editor = page.locator('texts-modal');
  // The text is edited in a frame of its own, whose body is filled like a field.
  await editor.frameLocator('iframe').locator('body').fill(TEXT);
  await show(page, 'building-survey-text');
  await press(editor, 'Save');
  await selected.getByRole('button', { name: 'Read the texts: General' }).click();
  const group = page.locator('group-detail');
  await group.getByText(TEXT).waitFor();
  await group.getByRole('button', { name: 'Edit' }).click();
  await group.getByRole('button', { name: 'Change the order' }).click();
  // Read before the move, so that the expected order doesn't depend on which section was listed
  // first. Moving the first one down turns [first, second] into [second, first].
  const [first, second] = await group.locator('app-reorder-list h3').allTextContents();
  await group.getByRole('button', { name: 'Move down' }).first().click();
  await group.getByRole('button', { name: 'Stop Reordering' }).click();
  await told(page, 'Sections were successfully saved.');
  // The app already says that all is saved, yet the back end must still have the old name, as
  // there is no network.
  expect(store.get('specifications', building.uuid)).toMatchObject({ name: BUILDING });

  await page.context().setOffline(false);
  // Weights are compared as numbers; as text, '10' would come before '2'.
  const sent = () => live('specification-sections', ofBuilding).toSorted((a, b) => +a['weight']! - +b['weight']!);
  await expect.poll(() => sent().map(({ name }) => name)).toEqual([second, first]);
  // The old logo may go later than the sections arrive, so this is awaited too; only then can
  // there be exactly one of each picture.
  await expect.poll(() => pictures(LOGO).map(({ uuid }) => uuid)).not.toContain(before[1]);
  expect([pictures(PHOTO), pictures(LOGO)].map(rows => rows.length)).toEqual([1, 1]);
  expect(before).not.toContain(pictures(PHOTO)[0]!.uuid);
  // The owner wasn't touched and must survive the update along with the new texts.
  expect(store.get('specifications', building.uuid)).toMatchObject({
    ...{ name: 'De Eik, west wing', visit_notes: 'The caretaker has the keys', owner_id: building.owner_id },
  });
  expect(sent().find(({ name }) => name === 'Colours')!['description']).toContain(TEXT);
  expect(live('specification-building-parts', ofBuilding)).toHaveLength(partsBefore);
  expect(errors).toEqual([]);
});
