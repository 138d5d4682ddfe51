import dayjs from 'dayjs';
import { DATETIME_FORMAT } from '../../core/dates';
import { Account, Address } from '../../data/entities/accounts';
import { CalendarEvent, Visit, VisitStatus } from '../../data/entities/visits';
import { DevicePosition, PositionError } from '../../platform/device-position';
import { openScreen, rowsOf } from '../../testing/screen';
import { NEVER } from 'rxjs';
import { RecentVisitsPage } from './recent-visits.modal';
import { StoreDetailPage } from './store-detail.page';

const monthsAgo = (months: number) => dayjs().subtract(months, 'month').format(DATETIME_FORMAT);
const visit = (at: number) => ({ uuid: `v${at}`, account_id: 5, status_id: VisitStatus.COMPLETED });
const device = {
  getCurrentPosition: () => Promise.reject(new PositionError(1, 'denied')),
  watchPosition: () => NEVER,
};
const options = {
  params: { uuid: 'a' },
  inputs: {},
  permissions: ['update_addresses_field_cn_lat', 'update_addresses_field_cn_lon'],
  providers: [{ provide: DevicePosition, useValue: device }],
  rows: [
    rowsOf(Account, { uuid: 'a', id: 5, name: 'Kleur', smd_id: 'S1' }),
    rowsOf(Address, { uuid: 'd', id: 6, account_id: 5, main_address: 1, address: 'Dam 1', city: 'Delft' }),
    rowsOf(Visit, ...[0, 1, 2].map(visit)),
    rowsOf(
      CalendarEvent,
      ...[1, 13, 2].map((months, at) => ({ uuid: `e${at}`, eventable_uuid: `v${at}`, end: monthsAgo(months) })),
    ),
  ],
};

test('a store tells what is known of it and how often it was visited', async () => {
  const screen = await openScreen(StoreDetailPage, options);
  expect(screen.text()).toMatch(/No location is known .* 2 visits .*Store Number S1 .*City Delft .*Dealer Name N\/A/);
  await screen.tap('Update location');
  await screen.overlay().press('OK');
  await screen.settle();
  expect(screen.toasts).toEqual(['Your current location could not be retrieved.']);
  await screen.tap('Recent Visits');
  expect(screen.overlay()).toMatchObject({ component: RecentVisitsPage, inputs: { accountId: 5 } });
});

test('the visits of the last year, the latest first', async () => {
  const screen = await openScreen(RecentVisitsPage, { ...options, inputs: { accountId: 5 } });
  expect(screen.texts('ion-item')).toEqual(
    [1, 2].map(months => expect.stringContaining(monthsAgo(months).slice(0, 10))),
  );
});
