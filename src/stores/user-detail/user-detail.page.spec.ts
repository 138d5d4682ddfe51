import { User } from '../../data/entities/accounts';
import { StandardListItem } from '../../data/entities/system';
import { openScreen, rowsOf } from '../../testing/screen';
import { UserDetailPage } from './user-detail.page';

test('the user reads his own data; what is unknown says so', async () => {
  const screen = await openScreen(UserDetailPage, {
    user: { id: 7 },
    rows: [
      rowsOf(
        User,
        { uuid: 'u7', id: 7, firstname: 'Ann', lastname: 'Li', username: 'ann', language_id: 3, manager_id: 8 },
        { uuid: 'u8', id: 8, fullname: 'Bao Tran' },
      ),
      rowsOf(StandardListItem, { uuid: 'l3', id: 3, type: 'SelectionAttendeeTypes', value: 'Optional' }),
    ],
  });
  expect(screen.text()).toContain('First Name Ann Last Name Li Username ann Position N/A Region N/A');
  expect(screen.text()).toContain('Phone number N/A Language Optional Manager Bao Tran');
});
