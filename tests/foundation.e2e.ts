import { openApp, type RunningApp, show, signIn, TABLET } from './app';

let app: RunningApp | undefined;
afterEach(async () => {
  await app?.close();
  app = undefined;
});

test('a representative signs in, his data arrive, and he finds his menu', async () => {
  app = await openApp('sfa');
  const { page, backend, errors } = app;
  await signIn(page, 'demo');
  await page.getByText('The Sync is running in background').waitFor();
  await show(page, 'first-sync');
  await expect.poll(() => backend.switches.received('/api/users').length).toBeGreaterThan(0);
  await page.locator('ion-menu-button').first().click();
  await page.getByText('My Orders').waitFor();
  await expect.poll(() => page.getByRole('button', { name: 'Full Sync' }).isEnabled()).toBe(true);
  await show(page, 'menu');
  expect(errors).toEqual([]);
});

test('after a night the app synchronises by itself', async () => {
  app = await openApp('sfa');
  const { page, backend } = app;
  const syncs = () => backend.switches.received('/api/mobile-app/my-accounts').length;
  await signIn(page, 'demo');
  await expect.poll(syncs).toBeGreaterThan(0);
  await page.locator('ion-menu-button').first().click();
  await expect.poll(() => page.getByRole('button', { name: 'Full Sync' }).isEnabled()).toBe(true);
  const before = syncs();
  await page.clock.install({ time: Date.now() + 9 * 3600_000 });
  await page.reload();
  await expect.poll(syncs).toBeGreaterThan(before);
});

test('a phone whose engine gets no updates starts as well', async () => {
  app = await openApp('sfa');
  const { page, errors } = app;
  await page.addInitScript(() => {
    for (const [owner, name] of [
      [Promise, 'withResolvers'],
      [Map, 'groupBy'],
      [Object, 'groupBy'],
      [Array.prototype, 'toReversed'],
      [Array.prototype, 'toSorted'],
      [Array.prototype, 'toSpliced'],
      [Array.prototype, 'with'],
    ] as const) {
      Reflect.deleteProperty(owner, name);
    }
  });
  await page.reload();
  await signIn(page, 'demo');
  await page.getByText('The Sync is running in background').waitFor();
  expect(errors).toEqual([]);
});

test('a phone whose engine cannot read the app is told what to update, whatever page it opens', async () => {
  app = await openApp('sfa');
  const { page, backend } = app;
  await page.addInitScript(() => void (CSS.supports = () => false));
  await page.goto(`${backend.url}/sfa-quenta/agenda`);
  await page.getByText('Android System WebView').first().waitFor();
});

test('without the right to the edition nobody gets in', async () => {
  app = await openApp('crm', TABLET);
  await signIn(app.page, 'guest');
  await app.page.getByText('The user has no rights to use the app').waitFor();
  await show(app.page, 'refused');
  await app.page.reload();
  await app.page.getByPlaceholder('Username').waitFor();
});

test('a user changes his language and finds it again after a restart', async () => {
  app = await openApp('crm', TABLET);
  const { page, backend } = app;
  await signIn(page, 'demo');
  await expect.poll(() => backend.switches.received('/api/users').length).toBeGreaterThan(0);
  await page.goto(`${backend.url}/settings`);
  await page.getByText('English').first().click();
  await page.getByText('Nederlands').first().click();
  const title = page.getByText('Gebruikersgegevens wissen');
  await title.waitFor();
  await show(page, 'settings-dutch');
  await page.reload();
  await title.waitFor();
});

test('a page opened by its address finds its data, and an unknown address leads home', async () => {
  app = await openApp('crm', TABLET);
  const { page, backend, errors } = app;
  await signIn(page, 'demo');
  await expect.poll(() => backend.switches.received('/api/contacts').length).toBeGreaterThan(0);
  await page.goto(`${backend.url}/contacts`);
  await page.getByRole('heading', { name: 'Contacts' }).first().waitFor();
  await show(page, 'contacts-by-address');
  await page.goto(`${backend.url}/nowhere/at/all`);
  await expect.poll(() => new URL(page.url()).pathname).toBe('/');
  expect(errors).toEqual([]);
});

test('of two windows the newest works; the other one starts anew with the user who is signed in by then', async () => {
  app = await openApp('sfa');
  const { page, context, backend } = app;
  const second = await context.newPage();
  await second.goto(backend.url);
  await second.getByPlaceholder('Username').waitFor();
  await signIn(page, 'demo');
  await page.locator('ion-menu-button').first().waitFor();
  await signIn(second, 'khoa');
  await page.getByRole('alertdialog').waitFor();
  await show(page, 'other-window');
  await page.getByRole('alertdialog').getByRole('button').click();
  await second.getByRole('alertdialog').waitFor();
  await page.locator('ion-menu-button').first().click();
  await page.locator('ion-menu').getByText('khoa', { exact: true }).waitFor();
});
