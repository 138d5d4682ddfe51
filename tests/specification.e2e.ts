import type { Page } from 'playwright-core';
import type { Row } from '../backend/demo/types';
import { openApp, openFromMenu, press, type RunningApp, show, signIn, synced, TABLET, told } from './app';

const POLL = 180_000;
const APPROVED = 590003;
const REJECTED = 590004;
const REPORT = 220040;

let app: RunningApp;
afterEach(async () => {
  await show(app.page, 'specification-end');
  await app.close();
});

async function openSpecification(page: Page, name: string, tab: string): Promise<void> {
  await page.locator('page-specifications').getByText(name).first().click();
  await page.locator('tabs nav').getByRole('button', { name: tab, exact: true }).click();
}

async function readReport({ backend }: RunningApp, { uuid }: Row): Promise<string> {
  const answer = await fetch(`${backend.url}/api/attachments/${uuid}/download`);
  return Buffer.from(await answer.arrayBuffer()).toString('latin1');
}

test('a report is made with what was chosen, refused with a reason, approved and sent', async () => {
  app = await openApp('crm', TABLET);
  const { page, backend, errors } = app;
  const { switches } = backend;
  await page.clock.install();
  await signIn(page, 'ruben');
  await page.locator('ion-menu-button').first().click();
  await page.locator('ion-menu').getByText('Specification Management').click();
  await openSpecification(page, 'Zorgcentrum De Eik', 'Reports');

  const reports = page.locator('page-reports');
  const latest = reports.locator('article').first();
  const notice = page.locator('report-message-modal');
  await reports.getByText('No reports were generated yet.').waitFor();
  await show(page, 'reports');
  const generate = async (version: number) => {
    await reports.getByRole('button', { name: 'Generate' }).click();
    await page.clock.runFor(600);
    await notice.waitFor();
    await latest.getByText(`Version ${version}`).waitFor();
    await notice.waitFor({ state: 'detached' });
  };
  const askForApproval = async () => {
    await latest.getByRole('button', { name: 'Request Approval' }).click();
    await latest.getByText('In approval').waitFor();
    await page.clock.runFor(POLL);
  };

  await reports.getByText('Full report').click();
  await reports.getByText('NEN2767').click();
  await reports.getByRole('button', { name: 'Change the order' }).click();
  await reports.getByRole('button', { name: 'Move up' }).last().click();
  await show(page, 'reports-order');
  await reports.getByRole('button', { name: 'Change the order' }).click();
  await reports.getByText('Cleaning and care').click();
  await reports.getByText('Safety data sheets').click();
  switches.fault({ path: '/dgs/*', status: 500 });
  await reports.getByRole('button', { name: 'Generate' }).click();
  await page.clock.runFor(600);
  await press(page.locator('ion-modal', { has: page.locator('page-report-errors-modal') }), 'Close');
  await generate(1);
  await show(page, 'reports-made');
  switches.orderDesk(50);
  await askForApproval();
  const refusal = 'Please add the condition of the building';
  await told(page, refusal);
  await page.locator('ion-toast', { hasText: refusal }).getByRole('button').click();
  await latest.getByText('Rejected').waitFor();
  await latest.getByRole('button', { name: 'Comment' }).click();
  await notice.getByText(refusal).waitFor();
  await show(page, 'reports-comment');
  await press(notice, 'Close');

  await reports.getByText('NEN2767').click();
  await generate(2);
  await askForApproval();
  await latest.getByText('Approved').waitFor();
  await latest.getByRole('button', { name: 'E-mail' }).click();
  const email = page.locator('report-email-composer-modal');
  await email.getByLabel('To', { exact: true }).fill('huismeester@deeik.example');
  await email.getByLabel('Subject').fill('Advies schilderwerk');
  await show(page, 'reports-email');
  await press(email, 'Send');
  const opened = page.context().waitForEvent('page');
  await latest.getByRole('button', { name: 'View' }).click();
  await (await opened).waitForURL(/download$/);

  const { uuid } = switches.rows('specifications').find(row => row['name'] === 'Zorgcentrum De Eik')!;
  const [first, second] = switches
    .rows('attachments')
    .filter(row => row['entity_uuid'] === uuid && row['type_id'] === REPORT);
  expect([first!['approval_status_id'], second!['approval_status_id']]).toEqual([REJECTED, APPROVED]);
  const before = await readReport(app, first!);
  expect(before).toContain('Template: Full report');
  expect(before).toContain('Chapters: Maintenance scheme');
  expect(before).toContain('Left out: NEN 2767, Warranty');
  expect(before).toMatch(/1\. Safety data sheets.*2\. Cleaning and care/s);
  expect(await readReport(app, second!)).toContain('Chapters: NEN 2767, Maintenance scheme');
  const [sent] = switches.received(`/api/specifications/${uuid}/send-report`);
  expect(sent!.body).toMatchObject({ to: 'huismeester@deeik.example', report_uuid: second!.uuid });
  expect(errors).toEqual([]);
});

test('what is written into a specification of a colleague reaches him; one that comes back shows what was changed', async () => {
  app = await openApp('crm', TABLET);
  const { page, backend, errors } = app;
  const { switches } = backend;
  await signIn(page, 'ruben');
  await synced(page);
  await openFromMenu(page, 'Specification Management');
  const list = page.locator('page-specifications');
  await list.getByText('Zorgcentrum De Eik').first().click();
  const { uuid, owner_id } = switches.rows('specifications').find(row => row['name'] === 'Zorgcentrum De Eik')!;
  const give = (values: object) => switches.put({ resource: 'specifications', rows: [{ uuid, ...values } as Row] });
  const notes = page.getByLabel('Visit Report Notes');

  // Opened by its address, it has no list below it.
  await notes.waitFor();
  await page.reload();
  await notes.fill('Dry by now');
  const { id, fullname } = switches.rows('users').find(row => row['username'] === 'adviser')!;
  give({ owner_id: id, name: 'De Eik, east wing' });
  await page.getByRole('button', { name: 'Save' }).click();
  await told(page, `${String(fullname)} is responsible for this specification now`);
  const written = { owner_id: id, name: 'De Eik, east wing', visit_notes: 'Dry by now' };
  await expect.poll(() => switches.rows('specifications').find(row => row.uuid === uuid)).toMatchObject(written);

  await notes.fill('Not there any more');
  give({ deleted_at: '2030-01-01 00:00:00' });
  await page.getByRole('button', { name: 'Save' }).click();
  await told(page, 'has been deleted in CRM');
  give({ owner_id, deleted_at: null });
  await list.getByRole('button', { name: 'Synchronise specifications' }).click();
  await list.getByText('De Eik, east wing').first().click();
  await page.locator('page-specification').getByRole('heading', { name: 'De Eik, east wing' }).waitFor();
  expect(await notes.inputValue()).toBe('Dry by now');
  expect(errors).toEqual([]);
});
