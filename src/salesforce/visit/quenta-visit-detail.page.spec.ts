/*
 * Plays through the steps of a visit on the detail page: checking in and out, cancelling, and
 * beginning a day too late. Each test opens a planned visit of today with a fixed position in
 * place of the device's. Changes made elsewhere are imitated by writing to the store while the
 * page or one of its popups is open, and the tests then check that they are respected.
 */
import dayjs from 'dayjs';
import { DATE_FORMAT } from '../../core/dates';
import { CalendarEvent, Visit, VisitStatus } from '../../data/entities/visits';
import { GeolocationService } from '../../services/device/geolocation.service';
import { openScreen, rowsOf } from '../../testing/screen';
import { QuentaVisitDetailPage } from './quenta-visit-detail.page';

/**
 * Midnight at the start of the day that lies so many days from today; day(0) to day(1) therefore
 * spans the whole of today.
 */
const day = (days: number) => `${dayjs().add(days, 'day').format(DATE_FORMAT)} 00:00:00`;

const position = { coords: { latitude: 10.5, longitude: 106.5 } };
const open = () =>
  openScreen(QuentaVisitDetailPage, {
    params: { uuid: 'v' },
    providers: [{ provide: GeolocationService, useValue: { getCurrentPosition: async () => position } }],
    rows: [
      rowsOf(Visit, { uuid: 'v', id: 1, owner_id: 7, status_id: VisitStatus.PLANNED }),
      rowsOf(CalendarEvent, { uuid: 'e', eventable_uuid: 'v', start: day(0), end: day(1) }),
    ],
  });

test('two quick taps check in once, and out with one answer', async () => {
  const screen = await open();
  // takeStep returns nothing to wait for, so both calls start at once and the test polls for the
  // toasts before it counts the jobs.
  screen.page.takeStep();
  screen.page.takeStep();
  await vi.waitFor(() => expect(screen.toasts).toHaveLength(2));
  expect(await screen.jobs()).toHaveLength(1);
  expect(await screen.read(Visit)).toMatchObject([{ status_id: VisitStatus.IN_PROGRESS, checkin_latitude: '10.5' }]);
  // The same call now checks out, because the page has taken over the visit as in progress.
  screen.page.takeStep();
  await vi.waitFor(() => expect(screen.overlays).toHaveLength(1));
  await screen.overlay().dismiss({ activity_types: [3], visit_notes: 'All well' });
  await vi.waitFor(async () =>
    expect(await screen.read(Visit)).toMatchObject([{ status_id: VisitStatus.COMPLETED, visit_notes: 'All well' }]),
  );
});

test('a visit that was completed on another device is neither begun nor cancelled here', async () => {
  const screen = await open();
  const cancelling = screen.page.cancelMeeting();
  await vi.waitFor(() => expect(screen.overlays).toHaveLength(1));
  // Stored while the question for a reason is open, so the page still shows the visit as planned.
  // The answer must then lead to a fresh look at the store, no job, and 'Reopen' as the step
  // offered.
  await screen.store(Visit, { uuid: 'v', status_id: VisitStatus.COMPLETED });
  await screen.overlay().dismiss({ values: 1 }, 'confirm');
  await cancelling;
  await screen.settle();
  expect(screen.toasts.at(-1)).toContain('has changed in the meantime');
  expect([await screen.jobs(), screen.texts('.step')]).toEqual([[], ['Reopen']]);
});

// The popup opens with 'Bring samples'. Typing 'All well' is a change, so it goes below the
// office's newer text. Leaving 'Bring samples' as it was is no change, so the office's text stands
// alone.
test.each([
  ['All well', 'The office wrote again\nAll well'],
  ['Bring samples', 'The office wrote again'],
])(
  'notes that the office has written since the visit was shown stay above what the user changes',
  async (typed, kept) => {
    const screen = await open();
    await screen.page.checkIn();
    await screen.store(Visit, { uuid: 'v', visit_notes: 'Bring samples' });
    const checkingOut = screen.page.checkOut();
    await vi.waitFor(() => expect(screen.overlays).toHaveLength(1));
    expect(screen.overlay().inputs).toEqual({ note: 'Bring samples' });
    await screen.store(Visit, { uuid: 'v', visit_notes: 'The office wrote again' });
    await screen.overlay().dismiss({ activity_types: [3], visit_notes: typed });
    await checkingOut;
    expect(await screen.read(Visit)).toMatchObject([{ status_id: VisitStatus.COMPLETED, visit_notes: kept }]);
  },
);

test('a visit that stayed open overnight is not begun on the next day, and the user hears why', async () => {
  const screen = await open();
  const canBegin = () => !screen.element.querySelector('.step')!.classList.contains('lacking');
  expect(canBegin()).toBe(true);
  // Moves the clock on by 24 hours, which are 86,400,000 milliseconds. The visibility event then
  // makes the page take the new date; the visit itself is not loaded again.
  vi.spyOn(Date, 'now').mockReturnValue(Date.now() + 86_400_000);
  document.dispatchEvent(new Event('visibilitychange'));
  await screen.settle();
  expect(canBegin()).toBe(false);
  // The button still takes the tap although it is marked as lacking something, which is how the
  // user gets to hear the reason.
  await screen.tap('Check in');
  expect(screen.toasts.at(-1)).toBe('This is only possible on the day of the visit.');
  expect(await screen.read(Visit)).toMatchObject([{ status_id: VisitStatus.PLANNED }]);
});
