import type { Row } from '../../../backend/demo/types';
import { demoData } from '../../../backend/testing';
import { type Account, OcfAccountType3 } from '../../data/entities/accounts';
import { CalendarEvent, Visit, VisitStatus } from '../../data/entities/visits';
import { anAccount } from '../../testing/builders';
import { storeJoins } from '../common/joins';
import { startSignedIn, storeRows } from '../testing';
import { StoreVisitService } from '../visits/store-visit.service';
import { AccountStoreService } from './account-store.service';

test('a store brings its main address along, whole', async () => {
  const store = { ...(anAccount() as Row), uuid: 's', id: 1, owner_id: 2, ocf_account_type_3_id: OcfAccountType3.SSO };
  const address = { uuid: 'b', account_id: 1, main_address: 1, address: 'Dam 1', cn_lat: '52.1', cn_lon: '4.9' };
  const { get, backend, openDatabase } = await startSignedIn(demoData({ accounts: [store], addresses: [address] }));
  await openDatabase('ann');
  const service = get(AccountStoreService);
  await service.synchroniseOneWayP();
  const [found] = await service.findLocalP({}, storeJoins);
  expect(found).toMatchObject({ address_uuid: 'b', address_address: 'Dam 1', address_latitude: '52.1' });
  await backend.close();
});

test('last visits of many stores', async () => {
  const { get, backend, openDatabase } = await startSignedIn(demoData({}));
  await openDatabase('ann');
  const visit = (uuid: string, account_id: number, checkout_datetime: string | null, more = {}) => ({
    ...{ uuid, account_id, checkout_datetime, status_id: VisitStatus.COMPLETED },
    ...more,
  });
  await storeRows({ get }, Visit, [
    visit('old', 1, '2024-01-05 10:00:00'),
    visit('latest', 1, '2024-02-05 10:00:00'),
    visit('deleted', 1, '2024-03-05 10:00:00', { deleted_at: '2024-03-06 10:00:00' }),
    visit('running', 1, '2024-04-05 10:00:00', { status_id: VisitStatus.IN_PROGRESS }),
    visit('open', 2, '0000-00-00 00:00:00'),
    visit('unknown', 1, 'N/A'),
    visit('other', 3, '2024-05-05 10:00:00'),
  ]);
  const end = (eventable_uuid: string, day: string) => ({ eventable_uuid, end: `${day} 13:00:00` });
  await storeRows({ get }, CalendarEvent, [end('old', '2024-06-01'), end('latest', '2024-02-04')]);
  const stores = [1, 2].map(id => ({ id }) as Account);
  const rows = await get(StoreVisitService).addLastVisits(stores);
  expect(rows.map(({ last_visit }) => last_visit)).toEqual(['2024-02-04', undefined]);
  await backend.close();
});
