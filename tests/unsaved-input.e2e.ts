import type { Page } from 'playwright-core';
import { button, openApp, openFromMenu, press, type RunningApp, show, shown, signIn, synced } from './app';

let app: RunningApp;
afterEach(async () => {
  await show(app.page, 'unsaved-input-end');
  await app.close();
});

/** With two quick taps, of which the page below gets none. */
async function keepEditing(page: Page): Promise<void> {
  const alert = page.locator('ion-alert');
  const isOnAlert = page.evaluate(
    () =>
      new Promise<boolean>(done =>
        addEventListener('dblclick', ({ target }) => done(!!(target as Element).closest('ion-alert')), { once: true }),
      ),
  );
  await alert.getByRole('button', { name: 'Keep editing' }).dblclick();
  expect(await isOnAlert).toBe(true);
  await alert.waitFor({ state: 'detached' });
}

const isOpen = (page: Page) =>
  page.evaluate(
    () => new Promise<void>(done => addEventListener('ionPopoverDidPresent', () => done(), { once: true })),
  );

/** What the button of the device does: the most urgent of those that answer to it acts. */
const pressBack = (page: Page) =>
  page.evaluate(() => {
    const handlers: [priority: number, handler: (next: () => void) => void][] = [];
    const register = (...handler: (typeof handlers)[0]) => handlers.push(handler);
    document.dispatchEvent(new CustomEvent('ionBackButton', { detail: { register } }));
    handlers.sort(([a], [b]) => b - a)[0]![1](() => undefined);
  });

/** From the edge of the screen, as a thumb does to go back. */
async function swipe(page: Page): Promise<void> {
  await page.mouse.move(2, 400);
  await page.mouse.down();
  await page.mouse.move(300, 400, { steps: 10 });
  await page.mouse.up();
}

test('the notes of a check-out survive every way out of the dialog but the one that the user confirms', async () => {
  app = await openApp('sfa', undefined, { latitude: 10.7769, longitude: 106.7009 });
  const { page, errors } = app;
  await signIn(page, 'khoa');
  await synced(page);
  await page.locator('app-visit-row').first().click();
  await button(page, 'Check in').click();
  const dialog = page.locator('visit-checkout');
  const notes = dialog.getByRole('textbox').last();
  // A dialog that still moves in does not answer to taps beside it.
  const open = () => Promise.all([isOpen(page), button(page, 'Check out').click()]);
  await open();
  await notes.click();
  await page.mouse.click(5, 5);
  await dialog.waitFor({ state: 'detached' });
  const address = page.url();
  await open();
  await page.goBack();
  await dialog.waitFor({ state: 'detached' });
  await expect.poll(() => page.url()).toBe(address);

  await open();
  await notes.fill('Wants a new tinting machine');
  const waysOut = [
    () => page.mouse.dblclick(5, 5),
    () => page.keyboard.press('Escape'),
    () => pressBack(page),
    () => page.goBack(),
    () => dialog.getByRole('button', { name: 'Close' }).dblclick(),
  ];
  for (const leave of waysOut) {
    await leave();
    await keepEditing(page);
    await page.waitForTimeout(500);
    expect([await page.locator('ion-alert').count(), await notes.inputValue()]).toEqual([
      0,
      'Wants a new tinting machine',
    ]);
  }
  await dialog.getByRole('button', { name: 'Close' }).click();
  await press(page.locator('ion-alert'), 'Discard');
  await dialog.waitFor({ state: 'detached' });
  expect(errors).toEqual([]);
});

test('an edited page is not left without a question', async () => {
  app = await openApp('crm');
  const { page, errors } = app;
  await signIn(page, 'demo');
  await synced(page);
  const toMenu = async (entry: string) => {
    await shown(page).locator('ion-menu-button').click();
    await page.locator('ion-menu').getByText(entry, { exact: true }).click();
  };
  const back = () => shown(page).locator('ion-back-button:visible').click();
  const name = shown(page).getByRole('textbox', { name: 'Last Name' });
  const edit = async (text: string) => {
    await shown(page).locator('ion-item').nth(1).click();
    await button(page, 'Edit').first().click();
    await name.fill(text);
  };

  await toMenu('Contacts');
  await edit('');
  const address = page.url();
  const waysOut = [back, () => page.goBack(), () => toMenu('Opportunities'), () => toMenu('Logout')];
  for (const leave of waysOut) {
    await leave();
    await keepEditing(page);
    await expect.poll(() => page.url()).toBe(address);
    expect(await name.inputValue()).toBe('');
  }
  await swipe(page);
  await page.waitForTimeout(1000);
  expect(page.url()).toBe(address);
  // Where the page stays, the menu answers to the swipe.
  await page.locator('ion-menu').getByRole('button', { name: 'Full Sync' }).waitFor();
  await page.mouse.click(380, 400);

  await name.fill('Zoë');
  await button(page, 'Save').click();
  await page.locator('ion-toast').waitFor();
  await swipe(page);
  await expect.poll(() => page.url()).toContain('/contacts?');
  await edit('Nobody');
  await page.goBack();
  await press(page.locator('ion-alert'), 'Discard');
  await expect.poll(() => page.url()).toContain('/contacts?');
  expect(errors).toEqual([]);
});

test('a template keeps its user signed in until it is complete, and is there after he has left', async () => {
  app = await openApp('crm');
  const { page, errors } = app;
  const logOut = async () => {
    await shown(page).locator('ion-menu-button').last().click();
    await page.locator('ion-menu').getByText('Logout').click();
  };
  await signIn(page, 'joris');
  await synced(page);
  await openFromMenu(page, 'Visit Plan Templates');
  await button(page, 'New template').click();
  await shown(page).getByLabel('Template Name').fill('Müllerstraße');
  await logOut();
  await press(page.locator('ion-alert'), 'No');
  await button(page, 'Add stores').click();
  await page.locator('add-store ion-checkbox').first().click();
  await press(page.locator('add-store'), 'Save');
  await logOut();
  await signIn(page, 'joris');
  await shown(page).getByText('To send').waitFor();
  await openFromMenu(page, 'Visit Plan Templates');
  await shown(page).locator('app-template-row', { hasText: 'Müllerstraße' }).waitFor();
  expect(errors).toEqual([]);
});
