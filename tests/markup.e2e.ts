import { openBuilding, openTab } from './building';
import { button, openApp, press, type RunningApp, show, shown, signIn, synced, TABLET } from './app';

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
  await synced(page);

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

const FROM_WORD = `<p class=MsoNormal><b>Two</b> coats<o:p></o:p></p><img src="data:image/png;base64,${'A'.repeat(500)}">
  <p class=MsoListParagraph style="mso-list:l0 level1 lfo1"><span style="mso-list:Ignore">·</span>thin</p>`;

test('a frame in a text is locked up, and what is pasted beside it brings only its text', async () => {
  app = await openApp('crm', TABLET);
  const { page, backend } = app;
  const rows = backend.store.rows('specification-sections');
  const description = '<p>text</p><iframe src="https://codepen.io/colleague/full/x"></iframe>';
  backend.store.put('specification-sections', ...rows.map(row => ({ ...row, description })));
  const ruben = backend.store.rows('users').find(({ username }) => username === 'ruben')!.id;
  const withTexts = new Set(rows.map(row => row['specification_id']));
  const own = backend.store.rows('specifications', 'owner_id = ?', ruben!);
  await openBuilding(page, 'ruben', own.find(({ id }) => withTexts.has(id))!['name'] as string);
  await openTab(page, 'Sections');
  await page.locator('page-sections [selected] .row button.text').first().click();

  const editor = page.locator('texts-modal');
  const text = editor.frameLocator('iframe').first().locator('body');
  await text.locator('iframe[sandbox=""]').waitFor();
  await text.locator('p').first().click();
  await text.evaluate((body, html) => {
    const clipboardData = new DataTransfer();
    clipboardData.setData('text/html', html);
    body.dispatchEvent(new ClipboardEvent('paste', { clipboardData, bubbles: true, cancelable: true }));
  }, FROM_WORD);
  await text.locator('li').waitFor();
  await show(page, 'markup-pasted');
  await press(editor, 'Save');
  const texts = () => backend.store.rows('specification-sections').map(row => row['description'] as string);
  const changed = () => texts().find(html => html !== description);
  await expect.poll(changed).toContain('<strong>Two</strong> coats');
  expect(changed()).toContain('<li>thin</li>');
  expect(changed()).not.toMatch(/<img|mso/i);
});
