/*
 * Runs the activities page on two visits of today, one planned and one completed, both from 9 to
 * 10 local time. The tests follow what a user does with them: listing, deleting, planning in a
 * free hour, turning to other days and choosing among visits that overlap. Times are written as
 * UTC through localToUtc, because the page turns them back into local time.
 */
import dayjs from 'dayjs';
import { localToUtc } from '../../core/dates';
import { Events } from '../../core/events';
import { CalendarEvent, Visit, VisitStatus } from '../../data/entities/visits';
import { Network } from '../../platform/network';
import { openScreen, rowsOf } from '../../testing/screen';
import { ActivitiesPage } from './activities.page';
import { NewVisitModal } from './new-visit.modal';

const today = dayjs().format('YYYY-MM-DD');
/**
 * The subject and the times of a visit come from its calendar event, so each visit needs one, tied
 * to it by eventable_uuid.
 */
const event = (visit: string, subject: string) => ({
  ...{ uuid: `event-${visit}`, eventable_uuid: visit, subject },
  ...{ start: localToUtc(`${today} 09:00`), end: localToUtc(`${today} 10:00`) },
});

const open = () =>
  openScreen(ActivitiesPage, {
    edition: 'crm',
    rows: [
      rowsOf(
        Visit,
        { uuid: 'mine', owner_id: 7, status_id: VisitStatus.PLANNED },
        { uuid: 'done', owner_id: 7, status_id: VisitStatus.COMPLETED },
      ),
      rowsOf(CalendarEvent, event('mine', 'Paint shop'), event('done', 'Old mill')),
    ],
  });

test('the visits of a day are listed, opened and, after a question, deleted', async () => {
  const screen = await open();
  expect(screen.texts('li')).toHaveLength(2);
  await screen.tap('Old mill');
  expect(screen.visited).toEqual(['/activities/visit-detail/done']);
  // Only the planned visit may be deleted; a button at the completed one would end up in "others".
  const [remove, ...others] = screen.element.querySelectorAll<HTMLElement>('li ion-button');
  expect(others).toEqual([]);
  remove.click();
  await screen.settle();
  await screen.overlay().press('OK');
  await screen.settle();
  expect(screen.texts('li')).toEqual([expect.stringContaining('Old mill')]);
  expect((await screen.read(Visit)).map(({ uuid }) => uuid)).toEqual(['done']);
});

test('a free hour starts a visit, online only; a taken one does not', async () => {
  const screen = await open();
  await screen.page.onTimeSelected(`${today} 09:00:00`);
  expect(screen.overlays).toEqual([]);
  // Not awaited yet, since the call ends only after the modal is dismissed. The seeded visit ends
  // at 10:00 sharp, which leaves this hour free.
  const free = screen.page.onTimeSelected(`${today} 10:00:00`);
  await screen.settle();
  expect(screen.overlay()).toMatchObject({ component: NewVisitModal });
  expect(screen.overlay().inputs['start']).toContain(`${today}T10:00:00`);
  await screen.overlay().dismiss();
  await free;
  vi.spyOn(screen.get(Network), 'online', 'get').mockReturnValue(false);
  await screen.page.onTimeSelected(`${today} 10:00:00`);
  await screen.settle();
  // The one overlay is that of the online attempt; being offline adds a toast and no second modal.
  expect([screen.overlays.length, screen.toasts.length]).toEqual([1, 1]);
});

test('a visit before or after the hours of work shows in its day', async () => {
  const screen = await open();
  screen.page.setMode('day');
  await screen.settle();
  const hours = () => screen.texts('.hour-name');
  // Each name stands for the start of its hour, so a day until 18:00 ends with the row of 5pm.
  expect([hours()[0], hours().at(-1)]).toEqual(['8am', '5pm']);
  const [start, end] = [`${today} 19:30`, `${today} 20:15`].map(time => localToUtc(time));
  await screen.store(Visit, { uuid: 'late', owner_id: 7, status_id: VisitStatus.PLANNED });
  await screen.store(CalendarEvent, { ...event('late', 'Evening school'), start, end });
  // Rows stored behind the page do not reach it by themselves; this event makes it read the month
  // again.
  screen.get(Events).publish('view:update');
  await screen.settle();
  expect(screen.texts('.visit-title')).toContain('Evening school');
  // The end at 20:15 is rounded up to 21:00, so the last row is that of 8pm.
  expect([hours()[0], hours().at(-1)]).toEqual(['8am', '8pm']);
});

// One zone lies ahead of UTC and one behind it: a date that is wrongly taken through UTC slips to
// the day before in one or the other.
test.each(['Asia/Ho_Chi_Minh', 'America/Sao_Paulo'])(
  'the calendar marks and names the right days in %s',
  async zone => {
    vi.stubEnv('TZ', zone);
    const screen = await open();
    await screen.page.onDaySelected('2026-12-14');
    await screen.settle();
    expect(screen.texts('.number.selected')).toEqual(['14']);
    screen.page.setMode('day');
    await screen.settle();
    expect(screen.texts('.day-name')).toEqual(['Mon 14']);
  },
);

test('visits that do not fit beside each other are offered by name', async () => {
  const screen = await open();
  const [visit] = screen.page.visits();
  const choosing = screen.page.chooseVisit(screen.page.visits());
  await screen.settle();
  // The chosen value is the visit object itself, from which the page takes the uuid for the route.
  await screen.overlay().dismiss({ values: visit }, 'confirm');
  await choosing;
  expect(screen.visited).toEqual([`/activities/visit-detail/${visit.uuid}`]);
});

test('a new visit is proposed for the day that shows, and the next morning for that day', async () => {
  const screen = await open();
  const start = async () => {
    await screen.tap('Create Visit');
    const { inputs } = screen.overlay();
    await screen.overlay().dismiss();
    await screen.settle();
    // Keeps the ten characters of the date and drops the time and offset.
    return String(inputs['start']).slice(0, 'YYYY-MM-DD'.length);
  };
  const tomorrow = dayjs(today).add(1, 'day').format('YYYY-MM-DD');
  screen.page.setMode('day');
  expect(await start()).toBe(today);
  await screen.tap('Next');
  // The selection still lies on today, which no longer shows, so the start moves to the morning of
  // the day that does.
  expect(await start()).toBe(tomorrow);
  // Back to today first, so that only the change of date can bring up tomorrow's title below.
  await screen.tap('Previous');
  // 86,400,000 ms is one day. The spy still calls through while its argument is worked out, so the
  // clock then stands at this time tomorrow.
  vi.spyOn(Date, 'now').mockReturnValue(Date.now() + 86_400_000);
  document.dispatchEvent(new Event('visibilitychange'));
  await screen.settle();
  expect(screen.texts('h2')[0]).toBe(dayjs(tomorrow).format('MMMM DD, YYYY'));
  expect(await start()).toBe(tomorrow);
});
