import { BehaviorSubject, map } from 'rxjs';
import { utcToLocal } from '../../core/dates';
import { Events } from '../../core/events';
import { Account, Address, OcfAccountType3, User } from '../../data/entities/accounts';
import { Survey, SurveyResponse } from '../../data/entities/surveys';
import { Attachment, AttachmentType } from '../../data/entities/tasks';
import { Visit, VisitStatus } from '../../data/entities/visits';
import { DeviceCamera } from '../../platform/device-camera';
import { DeviceFiles } from '../../platform/device-files';
import { DevicePosition, PositionError } from '../../platform/device-position';
import { PicturePicker } from '../../platform/picture-picker';
import { HttpFailure } from '../../platform/http-client';
import { AddressService } from '../../services/accounts/address.service';
import { ModelClassName } from '../../services/common/model-classes';
import { openScreen, rowsOf } from '../../testing/screen';
import { SfaVisitCheckInPage } from './visit-check-in.page';

const PICTURE = 'file:///tmp/shop.png';
const MAY_FORCE = 'show_force_checkin_button_on_visit_detail_page_brisco_app';
const MAY_MOVE = ['update_addresses_field_cn_lat', 'update_addresses_field_cn_lon'];

/** Amsterdam, and where the map for China has it. */
const SHOP = { latitude: 52.37, longitude: 4.9 };
const ON_MAP = { cn_lat: '52.37607', cn_lon: '4.90649' };

async function open({
  permissions = [MAY_FORCE],
  address = ON_MAP as Partial<Address>,
  place = SHOP as typeof SHOP | null,
} = {}) {
  const position = new BehaviorSubject(place);
  const reading = (coords: typeof SHOP | null) => (coords ? { coords } : new PositionError(1, 'denied'));
  const device = {
    getCurrentPosition: async () => {
      if (!position.value) throw new PositionError(1, 'denied');
      return { coords: position.value };
    },
    watchPosition: () => position.pipe(map(reading)),
  };
  const screen = await openScreen(SfaVisitCheckInPage, {
    edition: 'crm',
    permissions,
    params: { uuid: 'v' },
    providers: [
      { provide: DevicePosition, useValue: device },
      { provide: PicturePicker, useValue: {} },
      { provide: DeviceCamera, useValue: { takePicture: async () => PICTURE } },
    ],
    rows: [
      rowsOf(Account, {
        ...{ uuid: 'a', id: 5, name: 'Kleur', store_type_id: 11, smd_id: 'S1' },
        ocf_account_type_3_id: OcfAccountType3.SSO,
      }),
      rowsOf(Address, { uuid: 'd', id: 6, account_id: 5, main_address: 1, address: 'Dam 1', ...address }),
      rowsOf(User, { uuid: 'u', id: 8, fullname: 'Joris' }),
      rowsOf(Visit, { uuid: 'v', id: 9, account_id: 5, owner_id: 8, status_id: VisitStatus.PLANNED }),
      rowsOf(Survey, { uuid: 's', id: 3, title: 'Check', sfa_store_types_ids: '[11]' }),
    ],
  });
  await screen.get(DeviceFiles).write(PICTURE, new Blob(['picture']));
  return Object.assign(screen, { position });
}

test('there, a photo, the survey, and on to the next', async () => {
  const screen = await open();
  screen.page.distanceCheckEnabled.set(true);
  expect(screen.text()).toMatch(/Current distance from the store: \d+ meters/);
  await screen.tap('Check in');
  const [visit] = await screen.read(Visit);
  expect(visit).toMatchObject({
    status_id: VisitStatus.IN_PROGRESS,
    checkin_latitude: expect.stringMatching(/^52\.376/),
  });
  expect(screen.text()).toContain(`Checked in at ${utcToLocal(visit.checkin_datetime!).slice(11, 16)}`);
  const [photo] = await screen.read(Attachment);
  expect(photo).toMatchObject({ related_model_uuid: 'v', type_id: AttachmentType.PHOTO });
  expect(screen.visited).toEqual(['/surveys/survey-questions/s/9/Visit/common.back']);

  await screen.tap('Retake picture');
  expect(await screen.read(Attachment)).toMatchObject([{ file_path: expect.not.stringMatching(photo.file_path!) }]);
  expect(screen.visited).toHaveLength(1);

  const about = { survey_id: 3, respondable_id: 9, respondable_type: ModelClassName.VISIT };
  await screen.store(SurveyResponse, { uuid: 'r', complete: 1, ...about });
  await screen.enter();
  const asked = vi.fn();
  screen.get(Events).subscribe('sync:trigger', asked);
  screen.position.next({ latitude: 52.4, longitude: 4.9 });
  await screen.tap('Check out');
  expect(screen.toasts.at(-1)).toMatch(/too far away .* 33\d\d meters/);
  expect(asked).not.toHaveBeenCalled();
  screen.position.next(SHOP);
  await screen.tap('Check out');
  expect(await screen.read(Visit)).toMatchObject([
    { status_id: VisitStatus.COMPLETED, checkout_datetime: expect.any(String) },
  ]);
  expect(asked).toHaveBeenCalledOnce();
  expect(screen.text('ion-footer')).toBe('View survey');
});

test.each([
  ['Amsterdam', SHOP, null],
  ['Shanghai', { latitude: 31.2304, longitude: 121.4737 }, '0.000000'],
])(
  'who stands in a store in %s whose place is known only as the satellites see it is there',
  async (_, place, none) => {
    const address = { cn_lat: none, cn_lon: none, lat: String(place.latitude), lon: String(place.longitude) };
    const screen = await open({ address, place });
    screen.page.distanceCheckEnabled.set(true);
    await screen.settle();
    expect(screen.text('app-store-location')).toBe('Current distance from the store: 0 meters.');
    expect(screen.text('ion-footer')).toBe('Check in');
  },
);

test('without a position only a forced check-in is possible, and is marked', async () => {
  const screen = await open({ place: null });
  expect(screen.text()).toContain('Could not get your current location');
  await screen.tap('Check in');
  expect(screen.toasts).toEqual([expect.stringContaining('Could not get your current location')]);
  expect(await screen.read(Visit)).toMatchObject([{ status_id: VisitStatus.PLANNED }]);
  await screen.tap('Force checkin');
  await screen.overlay().press('OK');
  await screen.settle();
  const forced = { distance_check_disabled: 1, checkin_latitude: null, status_id: VisitStatus.IN_PROGRESS };
  expect(await screen.read(Visit)).toMatchObject([forced]);
  expect(screen.text()).toContain('You used Force check in for this visit.');
});

test('who goes on while the device looks for its place is checked in, without a camera', async () => {
  const screen = await open();
  const camera = vi.spyOn(screen.get(DeviceCamera), 'takePicture');
  const position = screen.get(DevicePosition);
  const found = Promise.withResolvers<Awaited<ReturnType<DevicePosition['getCurrentPosition']>>>();
  vi.spyOn(position, 'getCurrentPosition').mockReturnValue(found.promise);
  const checkingIn = screen.page.checkIn();
  await screen.settle();
  expect(screen.element.querySelector('ion-footer ion-spinner')).not.toBeNull();
  await screen.leave();
  found.resolve({ coords: { ...SHOP, accuracy: 5 }, timestamp: 0 });
  await checkingIn;
  expect(await screen.read(Visit)).toMatchObject([{ status_id: VisitStatus.IN_PROGRESS }]);
  expect(camera).not.toHaveBeenCalled();
});

test('a visit that was made on another device is not begun again', async () => {
  const screen = await open();
  const made = { status_id: VisitStatus.COMPLETED, checkin_datetime: '2024-01-01 08:00:00' };
  await screen.store(Visit, { uuid: 'v', ...made, checkout_datetime: '2024-01-01 09:00:00' });
  await screen.tap('Check in');
  expect(screen.toasts).toEqual([expect.stringContaining('has changed in the meantime')]);
  expect([await screen.read(Visit), await screen.jobs()]).toMatchObject([[made], []]);
  expect(screen.text('ion-footer')).not.toContain('Check in');
});

test('a manager looks on', async () => {
  const permissions = [MAY_FORCE, ...MAY_MOVE, 'visit_plan_approval_brisco_app'];
  const screen = await open({ permissions });
  expect(screen.text('ion-footer')).toBe('View survey');
  expect(screen.text()).toContain('Sales rep Joris');
  expect(screen.text()).not.toContain('Update location');
});

test('where the user stands becomes the place of the store', async () => {
  const screen = await open({ permissions: MAY_MOVE, address: {} });
  expect(screen.text()).toContain('No location is known for this store.');
  const update = async () => {
    await screen.tap('Update location');
    const { text } = screen.overlay();
    await screen.overlay().press('OK');
    await screen.settle();
    return text;
  };
  expect(await update()).not.toContain('The store moves');
  expect(await screen.read(Address)).toMatchObject([{ cn_lat: expect.stringMatching(/^52\.37/), lat: null }]);
  expect(screen.text()).toContain('Current distance from the store: 0 meters');
  screen.position.next({ latitude: 53.1, longitude: 4.9 });
  expect(await update()).toContain('The store moves by 81 km. ');
});

test('an address that the device does not have is asked of the server before it gets its place', async () => {
  const screen = await open({ permissions: MAY_MOVE });
  await screen.get(AddressService).deleteLocalP({ uuid: 'd' });
  await screen.store(Account, { uuid: 'a', primary_address: 'Dam 1' });
  await screen.enter();
  const server = vi.spyOn(screen.get(AddressService), 'findRemoteP').mockRejectedValueOnce(new HttpFailure(0, '', ''));
  const update = async () => {
    await screen.tap('Update location');
    await screen.overlay().press('OK');
    await screen.settle();
  };
  await update();
  expect(screen.toasts).toEqual(['No address found for this store.']);
  server.mockResolvedValueOnce([
    { uuid: 'd', id: 6, account_id: 5, main_address: 1, updated_at: '2024-01-01 08:00:00' },
  ]);
  await update();
  const ofStore = expect.arrayContaining([expect.objectContaining({ field: 'account_id', value: 5 })]);
  expect(server).toHaveBeenLastCalledWith(
    expect.objectContaining({ query: expect.objectContaining({ rules: ofStore }) }),
  );
  const [address] = await screen.read(Address);
  expect(address).toMatchObject({ cn_lat: expect.stringMatching(/^52\.37/), account_id: 5 });
  expect(address.needsSync()).toBe(true);
  expect(screen.text()).toContain('Current distance from the store: 0 meters');
});
