import { openApp, type RunningApp, show, shown, signIn, synced, told } from './app';

let app: RunningApp | undefined;
afterEach(async () => {
  await app?.close();
  app = undefined;
});

/** Overwrites the beginning of every database on the device. */
async function damageDatabases({ page, backend }: RunningApp): Promise<void> {
  await page.goto(`${backend.url}/assets/logo.svg`);
  await page.evaluate(async () => {
    const visit = async (folder: FileSystemDirectoryHandle): Promise<void> => {
      for await (const entry of folder.values()) {
        if (entry instanceof FileSystemDirectoryHandle) {
          await visit(entry);
          continue;
        }
        const file = entry as FileSystemFileHandle;
        const name = await (await file.getFile()).slice(0, 512).text();
        if (!name.startsWith('/kestrix.')) continue;
        const writable = await file.createWritable({ keepExistingData: true });
        await writable.write({ type: 'write', position: 4096, data: 'x'.repeat(2000) });
        await writable.close();
      }
    };
    await visit(await navigator.storage.getDirectory());
  });
}

test('whose database is damaged begins anew and stays signed in', async () => {
  app = await openApp('sfa');
  const { page, backend, errors } = app;
  const syncs = () => backend.switches.received('/api/mobile-app/my-accounts').length;
  await signIn(page, 'demo');
  await synced(page);
  await damageDatabases(app);
  await page.goto(backend.url);
  const question = page.locator('ion-alert', { hasText: "can't be opened" });
  await question.waitFor();
  await show(page, 'damaged');
  await question.getByRole('button', { name: 'Not now' }).click();
  await show(page, 'damaged-not-now');
  await shown(page).getByRole('button', { name: 'Try again' }).click();
  const before = syncs();
  await question.getByRole('button', { name: 'Begin anew' }).click();
  await expect.poll(syncs).toBeGreaterThan(before);
  await synced(page);
  await show(page, 'begun-anew');
  await page.reload();
  await synced(page);
  expect(errors).toEqual([]);
});

test('a page left open over a new deployment, or without a network, says so instead of doubting the password', async () => {
  app = await openApp('sfa');
  const { page, context } = app;
  // What else loads behind this screen comes with the first tap here.
  await page.addInitScript(() => {
    const start = window.setTimeout;
    const startSoon = (work: () => void, delay?: number) => (delay === 1500 ? 0 : start(work, delay));
    Object.assign(window, { setTimeout: startSoon });
  });
  // The page still fetches scripts after its fields show. Were one of them cut off, it would say so before the tap.
  const loadSignIn = async () => {
    await page.reload();
    await page.getByPlaceholder('Username').waitFor();
    await page.waitForLoadState('networkidle');
  };
  await loadSignIn();
  await context.setOffline(true);
  await signIn(page, 'demo');
  await told(page, 'needs an internet connection');
  await show(page, 'sign-in-offline');
  await context.setOffline(false);
  await loadSignIn();
  await context.route('**/*.js', route => route.fulfill({ status: 404 }));
  await signIn(page, 'demo');
  const question = page.locator('ion-alert', { hasText: 'There is a new version' });
  await question.waitFor();
  await show(page, 'new-version');
  await context.unroute('**/*.js');
  await question.getByRole('button', { name: 'Load again' }).click();
  await question.waitFor({ state: 'detached' });
  await signIn(page, 'demo');
  await shown(page).locator('ion-menu-button').first().waitFor();
});
