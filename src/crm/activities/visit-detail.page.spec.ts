import { Events } from '../../core/events';
import { User } from '../../data/entities/accounts';
import { StandardListItem } from '../../data/entities/system';
import { Attendee, CalendarEvent, Visit, VisitStatus } from '../../data/entities/visits';
import { DevicePosition, PERMISSION_DENIED, PositionError, type PositionReading } from '../../platform/device-position';
import { openScreen, rowsOf, type ScreenOptions } from '../../testing/screen';
import { VisitService } from '../../services/visits/visit.service';
import { RecordDraft } from '../../ui/base/record-draft';
import { UnsavedInput } from '../../ui/unsaved/unsaved-input';
import { VisitAttendeeModal } from './visit-attendee.modal';
import { VisitCheckoutModal } from './visit-checkout.modal';
import { VisitDetailPage } from './visit-detail.page';

const country = (id: number, value: string) => ({ uuid: value, id, type: 'SelectionCountries', value });

const here = { coords: { latitude: 52.0907374, longitude: 5.1, accuracy: 9 }, timestamp: 0 };
let locate: () => Promise<PositionReading>;
beforeEach(() => (locate = async () => here));
const providers = [{ provide: DevicePosition, useValue: { getCurrentPosition: () => locate() } }];

const draft = (visit_notes: string) => new RecordDraft(Object.assign(new Visit(), { uuid: 'v', visit_notes }));

const open = (status_id: VisitStatus, options: ScreenOptions = {}) =>
  openScreen(VisitDetailPage, {
    edition: 'crm',
    params: { uuid: 'v' },
    providers,
    rows: [
      rowsOf(Visit, { uuid: 'v', id: 9, owner_id: 7, status_id, visit_notes: 'Bring samples' }),
      rowsOf(StandardListItem, country(1, 'Netherlands'), country(2, 'France')),
    ],
    ...options,
  });

test('a visit is checked in where its user is', async () => {
  const screen = await open(VisitStatus.PLANNED);
  await screen.tap('Check-in');
  expect(await screen.read(Visit)).toMatchObject([
    { status_id: VisitStatus.IN_PROGRESS, checkin_latitude: '52.0907374', checkin_longitude: '5.1' },
  ]);
  expect(screen.text()).toContain('Check-out');
});

test('without a position nothing changes, and the user hears why', async () => {
  const screen = await open(VisitStatus.PLANNED);
  locate = () => Promise.reject(new PositionError(PERMISSION_DENIED, 'denied'));
  await screen.tap('Check-in');
  expect(screen.toasts).toEqual([expect.stringContaining("couldn't determine your position")]);
  expect(await screen.read(Visit)).toMatchObject([{ status_id: VisitStatus.PLANNED }]);
  await screen.tap('Check-in');
  expect(screen.toasts).toHaveLength(2);
});

test('in France no position is asked', async () => {
  const screen = await open(VisitStatus.PLANNED, { user: { country_id: 2 } });
  await screen.tap('Check-in');
  expect(await screen.read(Visit)).toMatchObject([{ status_id: VisitStatus.IN_PROGRESS, checkin_latitude: null }]);
});

test('notes of a check-out that was closed are kept for the next save', async () => {
  const screen = await open(VisitStatus.IN_PROGRESS);
  await screen.tap('Check-out');
  const { component, inputs } = screen.overlay();
  expect(component).toBe(VisitCheckoutModal);
  (inputs['visit'] as RecordDraft<Visit>).record.visit_notes = 'Closed';
  await screen.overlay().dismiss();
  await screen.enter();
  expect(screen.text()).toContain('Closed');
  await screen.tap('Edit');
  await screen.tap('Save');
  expect(await screen.read(Visit)).toMatchObject([{ visit_notes: 'Closed', status_id: VisitStatus.IN_PROGRESS }]);
});

test('reopening asks first and empties the notes', async () => {
  const screen = await open(VisitStatus.COMPLETED);
  await screen.tap('Reopen');
  await screen.overlay().press('OK');
  await screen.settle();
  expect(await screen.read(Visit)).toMatchObject([{ visit_notes: '', status_id: VisitStatus.IN_PROGRESS }]);
});

test('who approves visit plans neither checks in nor edits', async () => {
  const permissions = ['visit_planning_management_brisco_app', 'visit_plan_approval_brisco_app'];
  const screen = await open(VisitStatus.PLANNED, { permissions });
  expect(screen.texts('ion-button')).not.toEqual(expect.arrayContaining(['Check-in']));
  expect(screen.text()).not.toContain('Edit');
});

test('a visit without a time gets its place in the calendar when one is set', async () => {
  const screen = await open(VisitStatus.PLANNED);
  await screen.tap('Edit');
  await screen.fill('Subject', 'Paint shop');
  await screen.tap('Save');
  expect(await screen.read(CalendarEvent)).toEqual([]);
  await screen.tap('Edit');
  await screen.tap('Start now');
  await screen.tap('Save');
  expect(await screen.read(CalendarEvent)).toMatchObject([
    { eventable_uuid: 'v', eventable_id: 9, subject: 'Paint shop' },
  ]);
});

test('after "Save" a visit shows where the office has moved it meanwhile', async () => {
  const screen = await open(VisitStatus.PLANNED);
  const event = { uuid: 'e', eventable_uuid: 'v', start: '2024-03-05 12:00:00', end: '2024-03-05 13:00:00' };
  await screen.store(CalendarEvent, event);
  await screen.enter();
  await screen.tap('Edit');
  await screen.fill('Visit Notes', 'Ask for the manager');
  await screen.store(CalendarEvent, { ...event, start: '2024-03-07 12:00:00', end: '2024-03-07 13:00:00' });
  await screen.tap('Save');
  expect(screen.text()).toContain('2024-03-07');
  expect(await screen.read(CalendarEvent)).toMatchObject([{ start: '2024-03-07 12:00:00' }]);
});

test('a check-out stores its notes and the time', async () => {
  const rows = [
    rowsOf(Visit, { uuid: 'v', status_id: VisitStatus.IN_PROGRESS }),
    rowsOf(StandardListItem, country(2, 'France')),
  ];
  const screen = await openScreen(VisitCheckoutModal, {
    edition: 'crm',
    rows,
    inputs: { visit: draft('Two orders') },
    providers,
    user: { country_id: 2 },
  });
  await screen.fill('Visit Notes', 'Three orders');
  await screen.page.checkout();
  expect(await screen.read(Visit)).toMatchObject([
    { status_id: VisitStatus.COMPLETED, visit_notes: 'Three orders', checkout_datetime: expect.any(String) },
  ]);
  expect(screen.answers).toMatchObject([{ status_id: VisitStatus.COMPLETED }]);
});

test('the notes of a check-out are stored while the position is still awaited', async () => {
  locate = () => new Promise(() => undefined);
  const rows = [rowsOf(Visit, { uuid: 'v', status_id: VisitStatus.IN_PROGRESS })];
  const screen = await openScreen(VisitCheckoutModal, {
    edition: 'crm',
    rows,
    inputs: { visit: draft('Two orders') },
    providers,
  });
  await screen.fill('Visit Notes', 'Three orders');
  void screen.page.checkout();
  await screen.settle();
  expect(await screen.read(Visit)).toMatchObject([{ status_id: VisitStatus.IN_PROGRESS, visit_notes: 'Three orders' }]);
});

test('a check-out begins with the notes that the office has written since the visit was shown', async () => {
  const screen = await open(VisitStatus.IN_PROGRESS);
  await screen.get(VisitService).updateLocal('v', { visit_notes: 'Ring twice' });
  await screen.tap('Check-out');
  expect(screen.overlay().inputs).toMatchObject({ visit: { record: { visit_notes: 'Ring twice' } } });
});

test.each([
  ['Bring samples', 'The office wrote again'],
  ['Two orders', 'The office wrote again\nTwo orders'],
])('notes that the office has written during a check-out stay above what the user changes', async (typed, kept) => {
  const screen = await openScreen(VisitCheckoutModal, {
    edition: 'crm',
    rows: [rowsOf(Visit, { uuid: 'v', status_id: VisitStatus.IN_PROGRESS, visit_notes: 'The office wrote again' })],
    inputs: { visit: draft('Bring samples') },
    providers,
  });
  await screen.fill('Visit Notes', typed);
  await screen.page.checkout();
  const left = { status_id: VisitStatus.COMPLETED, visit_notes: kept };
  expect([await screen.read(Visit), screen.answers]).toMatchObject([[left], [left]]);
});

test('notes that are taken back after a check-out without a position are gone', async () => {
  const rows = [rowsOf(Visit, { uuid: 'v', status_id: VisitStatus.IN_PROGRESS })];
  const inputs = { visit: draft('') };
  const screen = await openScreen(VisitCheckoutModal, { edition: 'crm', rows, inputs, providers });
  locate = () => Promise.reject(new PositionError(PERMISSION_DENIED, 'denied'));
  await screen.fill('Visit Notes', 'Two orders');
  await screen.page.checkout();
  locate = async () => here;
  await screen.fill('Visit Notes', '');
  await screen.page.checkout();
  expect(await screen.read(Visit)).toMatchObject([{ status_id: VisitStatus.COMPLETED, visit_notes: '' }]);
});

test('a colleague is added as an attendee once he is chosen', async () => {
  const rows = [rowsOf(User, { uuid: 'u', id: 3, username: 'ben', fullname: 'Ben Bos' })];
  const screen = await openScreen(VisitAttendeeModal, {
    edition: 'crm',
    rows,
    inputs: { visit: { uuid: 'v', id: null } },
  });
  await screen.tap('Save');
  expect(screen.toasts.pop()).toContain('choose something first');
  screen.page.chosen.set(3);
  await screen.settle();
  await screen.tap('Save');
  expect(await screen.read(Attendee)).toMatchObject([{ attendable_id: 3, targetable_id: null, targetable_uuid: 'v' }]);
  expect(screen.answers).toHaveLength(1);
});

test('a sync that ends while the position is awaited does not hide the check-in', async () => {
  const screen = await open(VisitStatus.PLANNED);
  const position = Promise.withResolvers<PositionReading>();
  locate = () => position.promise;
  await screen.tap('Check-in');
  screen.get(Events).publish('view:update');
  await screen.settle();
  position.resolve(here);
  await screen.settle();
  expect(screen.text()).toContain('Check-out');
});

test('what is typed while the page still reads stays', async () => {
  const screen = await open(VisitStatus.PLANNED);
  const reading = screen.page.load();
  screen.page.edit();
  screen.page.event().record.subject = 'Colours';
  await reading;
  expect(screen.page.event().record.subject).toBe('Colours');
});

test('a step that a colleague has made meanwhile is not made again', async () => {
  const screen = await open(VisitStatus.PLANNED);
  const office = { status_id: VisitStatus.COMPLETED, checkin_datetime: '2026-03-02 08:00:00' };
  await screen.get(VisitService).updateLocal('v', office);
  await screen.tap('Check-in');
  expect(screen.toasts).toEqual([expect.stringContaining('changed in the meantime')]);
  expect(await screen.read(Visit)).toMatchObject([office]);
  expect(screen.text()).toContain('Reopen');
});

test('a check-out adds its notes to those of the colleague who was faster', async () => {
  const office = { uuid: 'v', status_id: VisitStatus.COMPLETED, visit_notes: 'Closed by the office' };
  const inputs = { visit: draft('') };
  const screen = await openScreen(VisitCheckoutModal, {
    edition: 'crm',
    rows: [rowsOf(Visit, office)],
    inputs,
    providers,
  });
  await screen.fill('Visit Notes', 'Two orders');
  await screen.page.checkout();
  expect(await screen.read(Visit)).toMatchObject([{ ...office, visit_notes: 'Closed by the office\nTwo orders' }]);
  expect(screen.answers).toMatchObject([{ status_id: VisitStatus.COMPLETED }]);
});

test('a visit that was deleted elsewhere cannot be worked on any more', async () => {
  const screen = await open(VisitStatus.PLANNED);
  await screen.get(VisitService).updateLocal('v', { deleted_at: '2026-03-02 08:00:00' });
  await screen.tap('Check-in');
  expect(await screen.read(Visit)).toMatchObject([{ status_id: VisitStatus.PLANNED, checkin_datetime: null }]);
  expect(screen.text()).toContain('not on the device');
});

test('a new subject is asked about before the page is left', async () => {
  const screen = await open(VisitStatus.PLANNED);
  await screen.tap('Edit');
  await screen.fill('Subject', 'Paint shop');
  void screen.get(UnsavedInput).mayLeave();
  await screen.settle();
  expect(screen.overlay().text).toContain('Discard your input?');
});
