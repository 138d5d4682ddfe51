import { AccountService } from '../services/accounts/account.service';
import { AddressService } from '../services/accounts/address.service';
import { startDemo } from './testing';

vi.setConfig({ testTimeout: 90_000 });

/** The device's clock is some minutes behind the server's. */
test.each([0, 5])('a record that was refused goes up once it is corrected, server %i minutes ahead', async minutes => {
  vi.useFakeTimers({ toFake: ['Date'], now: Date.now() });
  onTestFinished(() => void vi.useRealTimers());
  const tick = () => vi.setSystemTime(Date.now() + 20_000);
  const { get, sync, switches, server } = await startDemo('crm', 'pieter');
  switches.clockOffset(minutes * 60_000);
  await sync.synchroniseP();
  const [{ id: account_id }] = await get(AccountService).findLocalP();
  const addresses = get(AddressService);
  const { uuid } = await addresses.upsertLocalP({ account_id: account_id!, address: 'Harbour 1', type_id: 1 });
  tick();
  await sync.synchroniseP();
  expect(server('addresses', uuid)).toMatchObject({ address: 'Harbour 1' });
  tick();
  await addresses.updateLocal(uuid, { address: 'Wrong' });
  switches.fault({ path: `/api/addresses/${uuid}`, method: 'PATCH', status: 422 });
  await sync.synchroniseP();
  expect(server('addresses', uuid)).toMatchObject({ address: 'Harbour 1' });
  tick();
  await addresses.upsertLocalP({ uuid, address: 'Right' });
  tick();
  await sync.synchroniseP();
  tick();
  await sync.synchroniseP();
  expect(server('addresses', uuid)).toMatchObject({ address: 'Right' });
});
