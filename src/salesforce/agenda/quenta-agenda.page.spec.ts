/*
 * Runs the agenda page on two all-day visits, one today and one on another day of the same month.
 * The tests cover what must not go wrong when days, months and views change: visits under a
 * foreign heading, rows outdated by a sync, and a wrong day for a new visit.
 */
import { Events } from '../../core/events';
import dayjs from 'dayjs';
import { DATE_FORMAT } from '../../core/dates';
import { CalendarEvent, Visit, VisitStatus } from '../../data/entities/visits';
import { openScreen, rowsOf } from '../../testing/screen';
import { QuentaAgendaPage } from './quenta-agenda.page';

const today = dayjs().format(DATE_FORMAT);
/**
 * The 10th of this month, or the 11th if today is the 10th. It has to lie in the current month,
 * because one test expects both visits in the same month view.
 */
const other = dayjs()
  .date(dayjs().date() === 10 ? 11 : 10)
  .format(DATE_FORMAT);

const open = () => {
  const visit = (uuid: string) => ({ uuid, owner_id: 7, status_id: VisitStatus.PLANNED });
  // Linked to its visit by `eventable_uuid`, and running from midnight to the next midnight to
  // fill the whole day.
  const event = (eventable_uuid: string, day: string, subject: string) => ({
    ...{ uuid: `e-${eventable_uuid}`, eventable_uuid, subject },
    ...{ start: `${day} 00:00:00`, end: `${dayjs(day).add(1, 'day').format(DATE_FORMAT)} 00:00:00` },
  });
  return openScreen(QuentaAgendaPage, {
    permissions: ['visit_planning_management_tarvik_sfa_app'],
    rows: [
      rowsOf(Visit, visit('v1'), visit('v2')),
      rowsOf(CalendarEvent, event('v1', today, 'Visit of today'), event('v2', other, 'Another day')),
    ],
  });
};

test("no other day's visits ever stand under the heading of a day", async () => {
  const screen = await open();
  expect(screen.texts('app-visit-card').join()).toContain('Visit of today');
  // The button bears the name of the current view, so this tap switches to the month.
  await screen.tap('Week');
  expect(screen.page.monthVisits()).toHaveLength(2);
  const loaded = screen.page.onTimeSelected(other);
  // Checked before the loading is awaited: the month's visits have to be gone at once, not when
  // the new ones arrive.
  expect(screen.page.visits()).toBeUndefined();
  await loaded;
  await screen.settle();
  expect(screen.texts('app-visit-card')).toEqual([expect.stringContaining('Another day')]);
});

test('the day that shows has the visits that a sync has brought', async () => {
  const screen = await open();
  await screen.page.changeDay(other);
  // Has the `uuid` of the event stored at the start, so it takes that event's place as a sync
  // would.
  await screen.store(CalendarEvent, {
    uuid: 'e-v2',
    eventable_uuid: 'v2',
    subject: 'Moved',
    start: `${other} 10:00:00`,
    end: `${other} 11:00:00`,
  });
  screen.get(Events).publish('view:update');
  await screen.settle();
  expect(screen.texts('app-visit-card')).toEqual([expect.stringContaining('Moved')]);
});

test('a swipe through the months leaves the day of a new visit', async () => {
  const screen = await open();
  await screen.tap('Week');
  await screen.page.onCurrentDateChanged(-1);
  await screen.tap('Plan ad-hoc visit');
  // The swipe has moved the month shown, but not the day handed to the modal.
  expect(screen.overlay().inputs).toEqual({ date: today });
});

test('who opens the app again the next morning plans for that day', async () => {
  const screen = await open();
  const tomorrow = dayjs().add(1, 'day').format(DATE_FORMAT);
  // Moves the clock on by one day, 86,400,000 ms. The inner `Date.now()` still gives the real
  // time, since the spy has no value of its own at that moment.
  vi.spyOn(Date, 'now').mockReturnValue(Date.now() + 86_400_000);
  document.dispatchEvent(new Event('visibilitychange'));
  await screen.settle();
  await screen.tap('Plan ad-hoc visit');
  expect(screen.overlay().inputs).toEqual({ date: tomorrow });
});
