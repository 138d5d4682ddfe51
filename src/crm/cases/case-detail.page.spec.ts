/*
 * Opens the case page on a stored case and its contact and reads the rendered text. The address
 * carries just the uuid, so the summary, the description and the contact's name and phone have to
 * come from the stored rows.
 */
import { Contact } from '../../data/entities/accounts';
import { Case } from '../../data/entities/tasks';
import { openScreen, rowsOf } from '../../testing/screen';
import { CaseDetailPage } from './case-detail.page';

test('a case shows what it is about and whom to call', async () => {
  const screen = await openScreen(CaseDetailPage, {
    edition: 'crm',
    queryParams: { case: JSON.stringify({ uuid: 'k1' }) },
    rows: [
      rowsOf(Case, { uuid: 'k1', summary: 'Paint peels', description: 'Off the wall', contact_id: 12 }),
      rowsOf(Contact, { uuid: 'c1', id: 12, full_name: 'Ann Li', phone: '555 010' }),
    ],
  });
  expect(screen.texts('app-card')[0]).toContain('Case Detail Summary Paint peels Description Off the wall');
  expect(screen.text()).toContain('Ann Li Phone: 555 010 Mobile:');
});
