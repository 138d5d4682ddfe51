import dayjs from 'dayjs';
import { DATE_FORMAT } from '../../core/dates';
import { CalendarEvent, Visit, VisitStatus } from '../../data/entities/visits';
import { GeolocationService } from '../../services/device/geolocation.service';
import { openScreen, rowsOf } from '../../testing/screen';
import { QuentaVisitDetailPage } from './quenta-visit-detail.page';

const day = (days: number) => `${dayjs().add(days, 'day').format(DATE_FORMAT)} 00:00:00`;

test('two quick taps check in once, and out with one answer', async () => {
  const position = { coords: { latitude: 10.5, longitude: 106.5 } };
  const screen = await openScreen(QuentaVisitDetailPage, {
    params: { uuid: 'v' },
    providers: [{ provide: GeolocationService, useValue: { getCurrentPosition: async () => position } }],
    rows: [
      rowsOf(Visit, { uuid: 'v', id: 1, owner_id: 7, status_id: VisitStatus.PLANNED }),
      rowsOf(CalendarEvent, { uuid: 'e', eventable_uuid: 'v', start: day(0), end: day(1) }),
    ],
  });
  screen.page.takeStep();
  screen.page.takeStep();
  await vi.waitFor(() => expect(screen.toasts).toHaveLength(2));
  expect(await screen.jobs()).toHaveLength(1);
  expect(await screen.read(Visit)).toMatchObject([{ status_id: VisitStatus.IN_PROGRESS, checkin_latitude: '10.5' }]);
  screen.page.takeStep();
  await vi.waitFor(() => expect(screen.overlays).toHaveLength(1));
  await screen.overlay().dismiss({ activity_types: [3], visit_notes: 'All well' });
  await vi.waitFor(async () =>
    expect(await screen.read(Visit)).toMatchObject([{ status_id: VisitStatus.COMPLETED, visit_notes: 'All well' }]),
  );
});
