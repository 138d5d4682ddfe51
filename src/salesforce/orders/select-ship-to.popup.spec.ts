/*
 * Checks the ship-to popup against stored rows, once for an order's account and once for a plain
 * list of ids. Both tests open it over the same rows and differ only in the inputs.
 */
import { Account, Address } from '../../data/entities/accounts';
import { AccountRelationship, RelationshipType } from '../../data/entities/links';
import { openScreen, rowsOf } from '../../testing/screen';
import { SelectShipToPopup } from './select-ship-to.popup';

const live = { deleted_at: null };
/**
 * `more` is spread last, so a row can replace a default, as address 1 does with `main_address`.
 */
const address = (id: number, account_id: number, text: string, more: Partial<Address> = {}) => ({
  ...{ id, uuid: `d${id}`, account_id, address: text, main_address: 0, ...live, ...more },
});

const open = (inputs: Record<string, unknown>) =>
  openScreen(SelectShipToPopup, {
    inputs,
    rows: [
      rowsOf(Account, { id: 3, sap_id: '77', owner_id: 7, ...live }, { id: 4, sap_id: '78', owner_id: 8, ...live }),
      rowsOf(RelationshipType, { id: 1, name: 'SH SHIP TO', ...live }),
      rowsOf(AccountRelationship, { account_id: 3, rel_account_id: 4, relationship_type_id: 1, ...live }),
      rowsOf(Address, address(1, 3, 'Main street', { main_address: 1 }), address(2, 4, 'Depot')),
      rowsOf(Address, address(3, 3, 'Old branch'), address(4, 9, 'Elsewhere')),
    ],
  });

test('an order goes to the depots of its account or to its own address', async () => {
  const screen = await open({ accountId: 3, sapId: '77', addressId: 1 });
  // Depot belongs to account 4, which account 3 names as a ship-to; Main street is the main
  // address of account 3 itself. Old branch is also of account 3 but not its main address, so it
  // is left out.
  expect(screen.texts('ion-checkbox')).toEqual(['Depot', 'Main street']);
  expect(screen.texts('.ticked')).toEqual(['Main street']);
  await screen.fill('Depot', true);
  expect(screen.texts('.ticked')).toEqual(['Depot']);
  await screen.tap('Select');
  expect(screen.answers).toMatchObject([{ address: { id: 2 } }]);
});

test('a filter offers the addresses it names, those still on the device', async () => {
  // The repeated 4 yields one row, and 9 matches no stored address.
  const screen = await open({ addressIds: [4, 4, 9] });
  expect(screen.text()).toContain('Select Address');
  expect(screen.texts('ion-checkbox')).toEqual(['Elsewhere']);
});
