import { Account } from '../../data/entities/accounts';
import { allOf, is, live } from '../../data/sql/rules';
import { openScreen, rowsOf } from '../../testing/screen';
import { RecordPickerModal } from './record-picker.modal';
import { accountPicker } from './record-pickers';

test('one of the records that are offered is searched and picked', async () => {
  const picker = { ...accountPicker, query: allOf(live(), is('is_wholesaler', 1)) };
  const accounts = ['Old mill', 'Bouwmarkt', 'Kleur'].map((name, id) => ({
    uuid: name,
    id,
    name,
    is_wholesaler: +!!id,
  }));
  const rows = [rowsOf(Account, ...accounts)];
  const screen = await openScreen(RecordPickerModal, { edition: 'crm', inputs: { picker: picker as never }, rows });
  expect(screen.texts('ion-item')).toEqual(['Bouwmarkt', 'Kleur']);
  await screen.fill('Search..', 'kle');
  expect(screen.texts('ion-item')).toEqual(['Kleur']);
  await screen.tap('Kleur');
  expect(screen.answers).toMatchObject([{ id: 2, name: 'Kleur' }]);
});
