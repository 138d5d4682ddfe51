import { Account, AccountStatus, Contact, OcfAccountType3 } from '../../data/entities/accounts';
import { openScreen, rowsOf } from '../../testing/screen';
import { SfaAddStoreComponent } from './add-store.modal';

test('a store with two main contacts is offered once', async () => {
  const stores = ['Alpha', 'Beta'].map((name, at) => ({
    ...{ uuid: name, id: at + 1, name, status_id: AccountStatus.ACTIVE },
    ocf_account_type_3_id: OcfAccountType3.SSO,
  }));
  const contacts = ['Jan', 'Piet'].map(uuid => ({ uuid, account_id: 2, full_name: uuid, account_main_contact: 1 }));
  const screen = await openScreen(SfaAddStoreComponent, {
    edition: 'crm',
    rows: [rowsOf(Account, ...stores), rowsOf(Contact, ...contacts)],
  });
  expect(screen.texts('app-store-row .name')).toEqual(['Alpha', 'Beta']);
});
