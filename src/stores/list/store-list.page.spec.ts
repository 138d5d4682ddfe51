import { Account, Address, Contact, OcfAccountType3 } from '../../data/entities/accounts';
import { StandardListItem } from '../../data/entities/system';
import { CalendarEvent, Visit, VisitStatus } from '../../data/entities/visits';
import { openScreen, rowsOf } from '../../testing/screen';
import { MapViewComponent } from '../map/map-view.modal';
import { FilterStoreListComponent } from './filter-store-list.modal';
import { StoreListPage } from './store-list.page';

const [PAINT, HARDWARE, ACTIVE, NEW] = [11, 12, 110001, 110003];
const store = (id: number, name: string, store_type_id = PAINT, status_id = ACTIVE) => ({
  ...{ uuid: `a${id}`, id, name, store_type_id, status_id, ocf_account_type_3_id: OcfAccountType3.SSO },
  primary_address: `Street ${id}`,
});
const item = (id: number, type: string, value: string) => ({ uuid: `i${id}`, id, type, value });

const rows = [
  rowsOf(
    Account,
    store(1, 'Verf & Co'),
    store(2, 'De Kwast', HARDWARE),
    store(3, 'Kleur', PAINT, NEW),
    { ...store(4, 'Wholesaler'), ocf_account_type_3_id: OcfAccountType3.LSO },
    ...Array.from({ length: 20 }, (_, at) => store(at + 5, `Zone ${at + 10}`)),
  ),
  rowsOf(Address, { uuid: 'b', account_id: 2, main_address: 1, address: 'Dam 1', district: 'Centrum' }),
  rowsOf(
    Contact,
    ...['Jan', 'Piet'].map(name => ({ uuid: name, account_id: 2, full_name: name, account_main_contact: 1 })),
  ),
  rowsOf(
    StandardListItem,
    item(PAINT, 'SelectionStoreTypes', 'Paint shop'),
    item(HARDWARE, 'SelectionStoreTypes', 'Hardware store'),
    item(13, 'SelectionStoreTypes', 'Flagship store'),
    item(ACTIVE, 'SelectionAccountStatus', 'Active'),
    item(NEW, 'SelectionAccountStatus', 'New'),
  ),
  rowsOf(Visit, {
    ...{ uuid: 'v', account_id: 2, status_id: VisitStatus.COMPLETED, checkout_datetime: '2024-03-01 09:00:00' },
  }),
  rowsOf(CalendarEvent, { uuid: 'e', eventable_uuid: 'v', end: '2024-02-29 13:00:00' }),
];

test('stores are listed with their last visit, searched, filtered, and shown on a map', async () => {
  const screen = await openScreen(StoreListPage, { edition: 'crm', rows });
  const names = () => screen.texts('app-store-row .name');
  expect(names()).toHaveLength(20);
  expect(screen.text()).toContain('Showing 20 of 23');
  expect(screen.texts('app-store-row')[0]).toMatch(/^De Kwast .*Dam 1 .*Jan .*Active .*2024-02-29$/);
  expect(screen.texts('app-store-row')[1]).toMatch(/^Kleur .*Street 3 .*New$/);

  await screen.fill('Search..', 'centr');
  expect(names()).toEqual(['De Kwast']);
  expect(screen.text()).toContain('Showing 1 of 23');
  await screen.tap('Map view');
  await vi.waitFor(() => expect(screen.overlay()).toMatchObject({ component: MapViewComponent }));
  expect(screen.overlay().inputs).toEqual({ accountIds: [2] });
  await screen.overlay().dismiss();

  await screen.fill('Search..', '');
  await screen.tap('Filters');
  await screen.overlay().dismiss({ storeTypes: [PAINT, HARDWARE], storeStatus: [NEW] });
  await screen.settle();
  expect(names()).toEqual(['Kleur']);
  await screen.tap('Kleur');
  expect(screen.visited).toEqual(['/sfa/store-list/store-detail/a3']);
});

test('the filter offers what occurs among the stores', async () => {
  const screen = await openScreen(FilterStoreListComponent, { rows, inputs: { storeTypes: [HARDWARE] } });
  expect(screen.texts('ion-select-option')).toEqual(['Paint shop', 'Hardware store', 'Active', 'New']);
  await screen.fill('Store Status', [ACTIVE]);
  await screen.tap('OK');
  expect(screen.answers).toEqual([{ storeTypes: [HARDWARE], storeStatus: [ACTIVE] }]);
});
