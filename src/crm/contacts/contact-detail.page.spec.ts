/*
 * Drives the contact page through showing, editing and entering a contact, with the store as the
 * judge of what was saved. The cases that need most care are a record that changes underneath an
 * open form, a new contact that is saved twice, and a write that fails.
 */
import { Events } from '../../core/events';
import { Account, Contact } from '../../data/entities/accounts';
import { StandardListItem } from '../../data/entities/system';
import { AccountContactService } from '../../services/accounts/account-contact.service';
import { recordParams } from '../../ui/base/record-param';
import { openScreen, rowsOf } from '../../testing/screen';
import { ContactDetailPage } from './contact-detail.page';

const ann: Partial<Contact> = {
  ...{ uuid: 'c1', id: 12, first_name: 'Ann', last_name: 'Li', full_name: 'Ann Li', phone: '555 010' },
  ...{ account_id: 5, language_id: 7, status_id: 240001, account_main_contact: 1, synced_at: '2024-01-01 00:00:00' },
};

/**
 * The first argument goes into the address and the last ones into the store, so a test can open a
 * contact by uuid alone. `queryParams` is spread later and can replace the contact in the address.
 */
const open = (contact: Partial<Contact>, queryParams = {}, ...stored: Partial<Contact>[]) =>
  openScreen(ContactDetailPage, {
    edition: 'crm',
    queryParams: { contact: JSON.stringify(contact), ...queryParams },
    rows: [
      rowsOf(Contact, ...stored),
      rowsOf(Account, { uuid: 'a5', id: 5, name: 'Verf & Co' }),
      rowsOf(StandardListItem, { uuid: 's7', id: 7, type: 'SelectionContactLanguage', value: 'Dutch' }),
    ],
  });

test('saving an edit keeps what a download changed meanwhile', async () => {
  const screen = await open({ uuid: 'c1' }, {}, ann);
  // The number is shown padded to nine digits, so id 12 becomes 000000012.
  expect(screen.text()).toContain('Ann Li (000000012)');
  expect(screen.text()).toContain('Verf & Co');
  await screen.tap('Edit');
  await screen.fill('Last Name', 'Lee');
  // Changes the stored row while the form still holds the old phone. Had the save written the
  // whole form back, 555 010 would return.
  await screen.get(AccountContactService).updateLocal('c1', { phone: '555 099' });
  await screen.tap('Save');
  expect(await screen.read(Contact)).toMatchObject([{ phone: '555 099', last_name: 'Lee', full_name: 'Ann Lee' }]);
  expect(screen.toasts).toEqual(['The contact was successfully saved.']);
  expect(screen.text()).toContain('Ann Lee (000000012)');
});

test('a new contact is stored once, when all that is needed is there', async () => {
  const contact = { account_id: 5, account_name: 'Verf & Co' } as Partial<Contact>;
  const screen = await open({}, { ...recordParams('contact', contact, true), editableMode: 'true' });
  await screen.fill('First Name', 'Ann');
  await screen.fill('Last Name', 'Lee');
  await screen.tap('Save');
  // The names are filled but the language is not, so the save must mark that field and store
  // nothing.
  expect(screen.toasts).toEqual([expect.stringContaining('fields are required')]);
  expect(screen.texts('.marks-missing [data-missing]')).toEqual([expect.stringContaining('Language')]);
  expect(await screen.read(Contact)).toEqual([]);

  await screen.tap('Language');
  await screen.overlay().dismiss({ id: 7, value: 'Dutch' });
  await screen.settle();
  await screen.tap('Save');
  // Asks the page to refresh between the two saves. The second save must then still find the
  // contact that the first one stored; a lost uuid would show up as a second row below.
  screen.get(Events).publish('view:update');
  await screen.settle();
  await screen.tap('Edit');
  await screen.fill('Fax', '555 010');
  await screen.tap('Save');
  // The array must match in length too, so this also proves that there is one row.
  expect(await screen.read(Contact)).toMatchObject([
    { full_name: 'Ann Lee', language_id: 7, fax: '555 010', status_id: 240001, synced_at: null },
  ]);
});

test('the account that was picked shows', async () => {
  const screen = await open({ uuid: 'c1' }, {}, ann);
  await screen.tap('Edit');
  await screen.tap('Account Name');
  // Account 6 is not among the stored rows, so the name can only come from the picker's answer.
  await screen.overlay().dismiss({ id: 6, name: 'Old mill' });
  await screen.settle();
  expect(screen.text()).toContain('Old mill');
});

test('an address that names no contact says so', async () => {
  // Cut-off JSON has to lead to a message on the page, not to an exception.
  const screen = await open({}, { contact: '{"uuid":' });
  expect(screen.text()).toContain('This record is not on the device');
});

test('a save that fails says so and can be repeated', async () => {
  const screen = await open({ uuid: 'c1' }, {}, ann);
  await screen.tap('Edit');
  await screen.fill('Last Name', 'Lee');
  // Only the first write fails. The form must keep the entered name and leave its busy state, or
  // the second tap on Save would store nothing.
  const write = vi
    .spyOn(screen.get(AccountContactService), 'updateLocal')
    .mockRejectedValueOnce(new Error('disk full'));
  await screen.tap('Save');
  expect(screen.toasts).toEqual([expect.stringContaining('Something went wrong')]);
  write.mockRestore();
  await screen.tap('Save');
  expect(await screen.read(Contact)).toMatchObject([{ last_name: 'Lee' }]);
});
