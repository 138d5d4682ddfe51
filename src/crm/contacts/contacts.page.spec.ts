/*
 * Checks the contact list from the user's side: order, search, paging, opening a contact and the
 * text for an empty list. The last names in the rows and the order in which they are stored differ
 * from the expected order on purpose of the sort check.
 */
import { Events } from '../../core/events';
import { Contact } from '../../data/entities/accounts';
import { StandardListItem } from '../../data/entities/system';
import { openScreen, rowsOf } from '../../testing/screen';
import { ContactsPage } from './contacts.page';

const contact = (id: number, full_name: string, more: Partial<Contact> = {}) => ({
  ...{ uuid: `c${id}`, id, full_name, status_id: 5, deleted_at: null },
  ...more,
});

const open = (...contacts: Partial<Contact>[]) =>
  openScreen(ContactsPage, {
    edition: 'crm',
    rows: [rowsOf(Contact, ...contacts), rowsOf(StandardListItem, { uuid: 's5', id: 5, value: 'Active' })],
  });

/**
 * Each cell's text starts with its column title, which is removed to leave the bare name.
 */
const names = (screen: { texts(selector: string): string[] }) =>
  screen.texts('ion-item .cell:first-child').map(text => text.replace('Name ', ''));

test('contacts are listed by name, found by name or number, and opened', async () => {
  const screen = await open(
    contact(312, 'Zoe Adams', { phone: '555 010' }),
    contact(2, 'Ben 12'),
    contact(3, 'Ann Lee'),
    contact(4, 'Gone', { deleted_at: '2024-01-01 00:00:00' }),
  );
  expect(names(screen)).toEqual(['Ann Lee', 'Ben 12', 'Zoe Adams']);
  expect(screen.text()).toContain('My Contacts (3)');
  // The term matches Ben 12 by name and Zoe Adams by her number, 312.
  await screen.fill('Search..', '12');
  expect(names(screen)).toEqual(['Ben 12', 'Zoe Adams']);
  await screen.tap('555 010');
  const [page, query] = screen.visited[0].split('?');
  const opened = JSON.parse(new URLSearchParams(query).get('contact')!);
  // The status text is in the opened record too, so the joined columns travel along with the row.
  expect([page, opened]).toEqual(['/contacts/detail', expect.objectContaining({ id: 312, status_value: 'Active' })]);
});

test('further pages follow at the end of the list; a saved contact shows at once', async () => {
  // One contact more than a page of 20. The names run from Contact 10 to Contact 30, all with two
  // digits, so sorting as text keeps their numeric order.
  const screen = await open(...Array.from({ length: 21 }, (_, index) => contact(index + 1, `Contact ${index + 10}`)));
  expect(names(screen)).toHaveLength(20);
  await screen.scrollToEnd();
  expect(names(screen)).toHaveLength(21);
  // The contact is saved while the list is not in view, as happens when the detail page lies on
  // top of it.
  await screen.leave();
  await screen.store(Contact, contact(1, 'Aaron'));
  screen.get(Events).publish('contact:saved');
  await screen.settle();
  expect(names(screen)[0]).toBe('Aaron');
});

test('without contacts it says so', async () => {
  expect((await open()).text()).toContain('No contact available.');
});
