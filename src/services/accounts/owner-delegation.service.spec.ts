import { demoData } from '../../../backend/testing';
import { Account, Address } from '../../data/entities/accounts';
import {
  AccountOwnerDelegation,
  AccountRelationship,
  OwnerDelegation,
  RelationshipType,
} from '../../data/entities/links';
import { startSignedIn, storeRows } from '../testing';
import { AddressService } from './address.service';
import { OwnerDelegationService } from './owner-delegation.service';

const DELETED = '2024-01-01 00:00:00';
const TODAY = '2024-03-20';

beforeEach(() => void vi.useFakeTimers({ now: new Date(`${TODAY}T12:00:00`), toFake: ['Date'] }));
afterEach(() => vi.useRealTimers());

async function start() {
  const engine = await startSignedIn(demoData({}));
  await engine.openDatabase('ann');
  return engine;
}

const period = { start_date: '2024-03-01', end_date: TODAY };
const everything = { ...period, all_accounts: 1 };
const named = { id: 1, source_user_id: 7, all_accounts: 0 };

/** Account 10 belongs to user 7 and is linked to account 20 of user 8. */
test.each<[string, Partial<OwnerDelegation>[], number, number | null]>([
  ['nobody hands anything over', [], 10, null],
  ['by name, last day', [{ ...named, ...period }], 10, 7],
  ['by name, over yesterday', [{ ...named, ...period, end_date: '2024-03-19' }], 10, null],
  ['by name, without end', [{ ...named, start_date: '2024-03-01' }], 10, null],
  ['by name, another account', [{ ...named, ...period }], 20, null],
  ['all accounts of the owner', [{ ...everything, source_user_id: 7 }], 10, 7],
  ['all accounts of a linked owner', [{ ...everything, source_user_id: 8 }], 10, 8],
  [
    'the owner comes before a linked one',
    [
      { ...everything, source_user_id: 8 },
      { ...everything, source_user_id: 7 },
    ],
    10,
    7,
  ],
  ['account not on the device', [{ ...everything, source_user_id: 7 }], 99, null],
])('who handed over: %s', async (_name, delegations, accountId, expected) => {
  const engine = await start();
  await storeRows(engine, Account, [
    { id: 10, owner_id: 7 },
    { id: 20, owner_id: 8 },
  ]);
  await storeRows(engine, AccountRelationship, [{ account_id: 10, rel_account_id: 20 }]);
  await storeRows(engine, AccountOwnerDelegation, [{ account_id: 10, owner_delegation_id: 1 }]);
  await storeRows(engine, OwnerDelegation, delegations);
  expect(await engine.get(OwnerDelegationService).checkIfAccountIsDelegated(accountId)).toBe(expected);
  await engine.backend.close();
});

test('orders go to the ship-to accounts and, for who handles the account, to its own main address', async () => {
  const engine = await start();
  await storeRows(engine, Account, [
    { id: 10, owner_id: 1, sap_id: 'A' },
    { id: 11, owner_id: 7, sap_id: 'B' },
    { id: 20, sap_id: 'C' },
    { id: 21, sap_id: 'A' },
    { id: 22, sap_id: 'D' },
  ]);
  const address = (id: number, account_id: number, more = {}) => ({ id, account_id, address: `Street ${id}`, ...more });
  await storeRows(engine, Address, [
    address(100, 10, { main_address: 1 }),
    address(110, 11, { main_address: 1 }),
    address(202, 20),
    address(201, 20),
    address(203, 20, { deleted_at: DELETED }),
    address(210, 21),
    address(220, 22),
  ]);
  await storeRows(engine, RelationshipType, [
    { id: 1, name: 'SH SHIP TO' },
    { id: 2, name: 'PY PAYER' },
    { id: 3, name: 'SH SHIP TO', deleted_at: DELETED },
  ]);
  const link = (account_id: number, rel_account_id: number, relationship_type_id = 1) => ({
    account_id,
    rel_account_id,
    relationship_type_id,
  });
  await storeRows(engine, AccountRelationship, [
    link(10, 20),
    link(10, 21),
    link(10, 22, 2),
    link(10, 22, 3),
    link(11, 20),
  ]);
  const addresses = engine.get(AddressService);
  const own = await addresses.getShipToAddressIds({ accountId: 10, sapId: 'A' });
  expect([own.slice(0, 2).sort(), own.slice(2)]).toEqual([[201, 202], [100]]);
  expect((await addresses.getShipToAddresses({ accountId: 11, sapId: 'B' })).map(({ id }) => id)).toEqual([201, 202]);

  await storeRows(engine, OwnerDelegation, [{ ...everything, source_user_id: 7 }]);
  expect((await addresses.getShipToAddressIds({ accountId: 11, sapId: 'B' })).at(-1)).toBe(110);
  await engine.backend.close();
});
