/*
 * Drives the modal through its rendered screen. Each test stores one calendar event under uuid
 * 'e', opens the modal for it, taps or fills by label, then reads back the event row, the answers
 * given to the opener and the queued jobs. The clock is fixed because the modal compares the
 * event's day with the device's date.
 */
import { localToUtc } from '../../core/dates';
import { CalendarEvent } from '../../data/entities/visits';
import { openScreen, rowsOf } from '../../testing/screen';
import { RescheduleModal } from './reschedule.modal';

// Month index 4 is May, so today is 2024-05-02 at local noon. Timers stay real, so awaited work
// that depends on them still finishes.
beforeEach(() => void vi.useFakeTimers({ toFake: ['Date'], now: new Date(2024, 4, 2, 12) }));
afterEach(() => void vi.useRealTimers());

const open = (event: Partial<CalendarEvent>) =>
  openScreen(RescheduleModal, {
    rows: [rowsOf(CalendarEvent, { uuid: 'e', ...event })],
    inputs: { calendarEventUuid: 'e' },
  });

test('an all-day event keeps its day and gets one hour', async () => {
  const screen = await open({ start: '2024-05-03 00:00:00', end: '2024-05-04 00:00:00', subject: 'Shop' });
  await screen.tap('Save');
  expect(await screen.read(CalendarEvent)).toMatchObject([
    { start: localToUtc('2024-05-03 09:00:00'), end: localToUtc('2024-05-03 10:00:00'), subject: 'Shop' },
  ]);
  expect(screen.answers).toEqual([{ refresh: true }]);
  expect(await screen.jobs()).toMatchObject([{ eventParams: { table: 'calendar_events', uuid: 'e' } }]);
});

test('a visit that moves to another day keeps its time, also one that the list lacks', async () => {
  // 07:15 is not on a half hour, so the time has to survive although the field cannot offer it.
  const screen = await open({ start: localToUtc('2024-05-03 07:15:00'), end: localToUtc('2024-05-03 08:00:00') });
  await screen.fill('Start date', '2024-06-01');
  await screen.tap('Save');
  expect(await screen.read(CalendarEvent)).toMatchObject([
    { start: localToUtc('2024-06-01 07:15:00'), end: localToUtc('2024-06-01 08:00:00') },
  ]);
});

test('a missed visit is made up for today at the earliest', async () => {
  const screen = await open({ start: '2024-04-30 00:00:00', end: '2024-05-01 00:00:00' });
  // The event's day, 30 April, lies before the faked today, so the later of the two, 2 May,
  // becomes the start date.
  await screen.tap('Save');
  expect(await screen.read(CalendarEvent)).toMatchObject([{ start: localToUtc('2024-05-02 09:00:00') }]);
});

test('closing changes nothing', async () => {
  const screen = await open({ start: '2024-05-03 12:00:00', end: '2024-05-03 13:00:00' });
  await screen.fill('Start date', '2024-06-01');
  await screen.tap('Close');
  expect(await screen.read(CalendarEvent)).toMatchObject([{ start: '2024-05-03 12:00:00' }]);
  // Closing still produces one answer, but it is undefined, so the opener has no reason to reload.
  expect([screen.answers, await screen.jobs()]).toEqual([[undefined], []]);
});
