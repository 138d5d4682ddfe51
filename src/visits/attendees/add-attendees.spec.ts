/*
 * Runs the attendees popup and the contact picker against a real local database, with the modal,
 * feedback and utility services replaced by stubs. Each test stores an event and its attendees,
 * works the popup as a user would, and then reads back attendee rows, queued upload jobs or the
 * stored event. Looking at rows and jobs separately shows both what the device holds and what is
 * to be sent.
 */
import { ModalController } from '@ionic/angular';
import { localToUtc } from '../../core/dates';
import { Feedback } from '../../core/feedback';
import { Contact, User } from '../../data/entities/accounts';
import { Attendee, CalendarEvent, Visit } from '../../data/entities/visits';
import { ModelClassName } from '../../services/common/model-classes';
import { storeRows } from '../../services/testing';
import { AttendeeService } from '../../services/visits/attendee.service';
import { CalendarEventService } from '../../services/visits/calendar-event.service';
import { JobQueueService } from '../../sync/job-queue/job-queue.service';
import { createEngine } from '../../testing/engine';
import { UtilityService } from '../../ui/feedback/utility.service';
import { AddAttendeesPopup } from './add-attendees.popup';
import { ATTENDABLE_TYPE, type AttendeeKind } from './attending';
import { SelectContactsPopup } from './select-contacts.popup';

/**
 * Covers one whole day, so the popup has to propose a time itself.
 */
const ALL_DAY = { start: '2024-05-03 00:00:00', end: '2024-05-04 00:00:00' };

/**
 * The uuid joins kind and id, because a user and a contact may share the same number. Without
 * isSynced the row counts as not yet uploaded.
 */
const attendee = (kind: AttendeeKind, id: number, isSynced = true): Partial<Attendee> => ({
  uuid: `${kind}-${id}`,
  attendable_type: ATTENDABLE_TYPE[kind],
  attendable_id: id,
  targetable_type: ModelClassName.VISIT,
  targetable_uuid: 'v',
  synced_at: isSynced ? '2024-05-01 00:00:00' : null,
});

async function setUp(event: Partial<CalendarEvent>, attendees: Partial<Attendee>[] = []) {
  const dismiss = vi.fn();
  const engine = await createEngine({}, [
    { provide: Feedback, useValue: {} },
    { provide: ModalController, useValue: { dismiss } },
    { provide: UtilityService, useValue: {} },
  ]);
  await engine.openDatabase('ann');
  // The spread comes last, so a test can override each default, including the all-day flag.
  await storeRows(engine, CalendarEvent, [{ uuid: 'e', eventable_uuid: 'v', is_all_day_event: 1, ...event }]);
  await storeRows(engine, User, [{ uuid: 'u', id: 7, fullname: 'Bea' }]);
  // Carl shares id 7 with the user Bea, which would expose code that matches attendees by id
  // alone. Emil belongs to another account, and the last contact has no server id.
  await storeRows(engine, Contact, [
    { uuid: 'c1', id: 7, account_id: 1, full_name: 'Carl' },
    { uuid: 'c2', id: 8, account_id: 1, full_name: 'Dora' },
    { uuid: 'c3', id: 9, account_id: 2, full_name: 'Emil' },
    { uuid: 'c4', id: null, account_id: 1, full_name: 'Not sent yet' },
  ]);
  await storeRows(engine, Attendee, attendees);
  // The popup calls inject in its field initialisers and so has to be created inside the engine's
  // injection context.
  const popup = engine.run(() => new AddAttendeesPopup());
  // Plain functions stand in for the input signals, which no template binds here; they must be in
  // place before ngOnInit reads them.
  Object.assign(popup, { calendarEventUuid: () => 'e', accountId: () => 1 });
  await popup.ngOnInit();
  // The third value is true for a live row and false for one marked as deleted. Sorting makes the
  // expectations independent of storage order.
  const rows = async () =>
    (await engine.get(AttendeeService).findLocalP({}))
      .map(row => [
        row.attendable_type === ModelClassName.USER ? 'user' : 'contact',
        row.attendable_id,
        !row.deleted_at,
      ])
      .sort();
  // Names the table of each queued job, which is enough to count what would be uploaded.
  const jobs = async () =>
    (await engine.get(JobQueueService).findLocalP({})).map(
      ({ payload_value }) => (payload_value as { eventParams: { table: string } }).eventParams.table,
    );
  const stored = () => engine.get(CalendarEventService).findOneLocalP({ uuid: 'e' });
  return { engine, popup, dismiss, rows, jobs, stored };
}

test('who is known by the server id of the visit alone is shown, not doubled, and can be taken out', async () => {
  const byId = { ...attendee('user', 7), targetable_uuid: null, targetable_id: 55 };
  const { engine, popup, rows } = await setUp(ALL_DAY, [byId]);
  // The visit is stored after the first load, so the popup is loaded again: only now can id 55 be
  // traced to visit v.
  await storeRows(engine, Visit, [{ uuid: 'v', id: 55 }]);
  await popup.ngOnInit();
  expect(popup.selectedUsers()).toEqual([{ id: 7, name: 'Bea' }]);
  await popup.save();
  // Still one row: saving recognised Bea through the server id and did not add her a second time.
  expect(await rows()).toEqual([['user', 7, true]]);
  popup.removeAttendee(0, 'user');
  await popup.save();
  expect(await rows()).toEqual([['user', 7, false]]);
});

test('a visit without a time gets the first hour of its day', async () => {
  const { popup, dismiss, stored } = await setUp(ALL_DAY);
  // Half-hour steps from 7:00 through 22:00 make 31 entries; a list from 8:00 would have 29.
  expect(popup.timeArray()).toHaveLength(31);
  await popup.save();
  // The all-day flag survives although the event now has a start and an end.
  expect(await stored()).toMatchObject({
    start: localToUtc('2024-05-03 07:00:00'),
    end: localToUtc('2024-05-03 08:00:00'),
    is_all_day_event: 1,
  });
  expect(dismiss.mock.lastCall?.[0]).toEqual({ refresh: true });
});

test('who brings somebody along does not move the meeting', async () => {
  // 9:15 is off the half-hour grid, so this also shows that an odd time is not rounded on the way
  // through the fields.
  const times = { start: localToUtc('2024-05-03 09:15:00'), end: localToUtc('2024-05-03 10:15:00') };
  const { engine, popup, stored } = await setUp(times);
  popup.addAttendees('user', [{ id: 5, name: 'Finn' }]);
  await popup.save();
  expect(await stored()).toMatchObject(times);

  const moved = { start: localToUtc('2024-05-04 14:00:00'), end: localToUtc('2024-05-04 15:00:00') };
  // Plays a sync that moves the meeting while the popup still holds the old event. The fields
  // equal that old event, so saving sends no times and the new ones remain.
  await storeRows(engine, CalendarEvent, [{ uuid: 'e', ...moved }]);
  await popup.save();
  expect(await stored()).toMatchObject(moved);
});

test('early starts are offered only until a later one is chosen', async () => {
  const { popup } = await setUp({ start: localToUtc('2024-05-03 14:30:00'), end: localToUtc('2024-05-03 15:10:00') });
  // 14:30 is not an early start, hence the list begins at 8:00, while the end 15:10 is kept as it
  // was.
  expect([popup.startTime(), popup.endTime(), popup.timeArray()[0]]).toEqual(['14:30', '15:10', '8:00']);
});

test('saving adds who is new, deletes who was removed and keeps who came back', async () => {
  const { popup, rows, jobs } = await setUp(ALL_DAY, [
    attendee('user', 7),
    attendee('contact', 7),
    attendee('contact', 8),
    attendee('contact', 9, false),
  ]);
  expect(popup.selectedContacts().map(({ name }) => name)).toEqual(['Carl', 'Dora', 'Emil']);
  // Removing position 0 three times empties the list, since the others move up after each removal.
  for (let left = 3; left; left--) popup.removeAttendee(0, 'contact');
  popup.addAttendees('contact', [{ id: 8, name: 'Dora' }]);
  popup.addAttendees('user', [{ id: 5, name: 'Finn' }]);
  popup.addAttendees('user', [{ id: 6, name: 'Gina' }]);
  // The users are now Bea, Finn and Gina, so position 2 is Gina, who was never stored and must
  // leave no row.
  popup.removeAttendee(2, 'user');
  await popup.save();
  // Carl's uploaded row is kept with a deletion mark, whereas Emil's, which was never synced, is
  // gone altogether. Dora was chosen again and stays live.
  expect(await rows()).toEqual([
    ['contact', 7, false],
    ['contact', 8, true],
    ['user', 5, true],
    ['user', 7, true],
  ]);
  // The event has a job as well, because the all-day event received the proposed hour.
  expect(await jobs()).toEqual(['calendar_events', 'attendees', 'attendees', 'attendees']);
});

test('closing writes nothing', async () => {
  const { popup, dismiss, rows, jobs } = await setUp(ALL_DAY, [attendee('user', 7)]);
  popup.removeAttendee(0, 'user');
  await popup.reply.close();
  expect([await rows(), await jobs()]).toEqual([[['user', 7, true]], []]);
  // Closing dismisses without data, which a caller can tell from the answer after saving.
  expect(dismiss.mock.lastCall?.[0]).toBeUndefined();
});

test("offers the account's other contacts that the server knows", async () => {
  const { engine } = await setUp(ALL_DAY);
  const picker = engine.run(() => new SelectContactsPopup());
  Object.assign(picker, { accountId: () => 1, alreadySelected: () => [8] });
  await picker.reload();
  // Dora is already selected, Emil belongs to account 2 and the last contact has no id, so Carl
  // alone is left.
  expect(picker.dataSet().map(({ full_name }) => full_name)).toEqual(['Carl']);
});
