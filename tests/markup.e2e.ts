import { button, openApp, type RunningApp, show, shown, signIn, TABLET } from './app';

const DRAFT = 590001;
const RUN = 'onerror="document.title = `taken`"';
/** The second gets past a cleaning that reads the markup only once. */
const NAMES = [
  `<img src=x ${RUN}>`,
  `<form><math><mtext></form><form><mglyph><xmp></math><img src ${RUN}></xmp></mglyph></form></mtext></math></form>`,
];

let app: RunningApp;
afterEach(() => app.close());

test.each(NAMES)('a plan named %s is shown by its name', async name => {
  app = await openApp('sfa', TABLET);
  const { page, backend } = app;
  backend.store.put('visit-plans', ...backend.store.rows('visit-plans').map(plan => ({ ...plan, name })));
  await signIn(page, 'demo');
  await page.getByText('Synced').first().waitFor({ timeout: 90_000 });

  await page.goto(`${backend.url}/sfa-quenta/visit-plan-list-team`);
  await shown(page).locator('app-plan-row').first().click();
  await page.locator('visit-plan-review').getByRole('button', { name: 'Approve' }).click();
  const question = page.locator('ion-alert');
  await question.getByText(name).waitFor();
  await show(page, 'markup-question');
  await question.getByRole('button', { name: 'Cancel' }).click();

  await page.goto(`${backend.url}/sfa-quenta/visit-plan-list`);
  await shown(page).getByRole('button', { name: 'New Visit Plan' }).click();
  const popup = page.locator('new-visit-plan-popup');
  await popup.getByRole('checkbox').click();
  await popup.locator('ion-select').click();
  await page.locator('ion-select-popover ion-item').first().click();
  await popup.locator('ion-select .select-text', { hasText: name }).waitFor();
  await show(page, 'markup-choice');

  const [own] = backend.store.rows('users', "data ->> 'username' = 'demo'");
  const plans = backend.store.rows('visit-plans', 'owner_id = ?', own!.id!);
  const draft = plans.find(plan => plan['approval_status_id'] === DRAFT)!;
  await page.goto(`${backend.url}/sfa-quenta/visit-planning/${draft.uuid}`);
  await button(page, 'Delete').first().click();
  await question.locator('b').getByText(name).waitFor();
  expect(await page.title()).not.toBe('taken');
});
