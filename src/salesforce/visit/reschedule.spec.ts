/*
 * Exercises the modal's class without rendering its template, against a local database from the
 * test engine. The setup stores one event, builds the modal by hand and runs its init, then hands
 * back readers for the stored event and the queued jobs. Overlay and toast are mocks, so the
 * result passed to dismiss can be checked directly.
 */
import { ModalController } from '@ionic/angular';
import { localToUtc } from '../../core/dates';
import { Feedback } from '../../core/feedback';
import { CalendarEvent } from '../../data/entities/visits';
import { storeRows } from '../../services/testing';
import { CalendarEventService } from '../../services/visits/calendar-event.service';
import { JobQueueService } from '../../sync/job-queue/job-queue.service';
import { createEngine } from '../../testing/engine';
import { UtilityService } from '../../ui/feedback/utility.service';
import { RescheduleModal } from './reschedule.modal';

/**
 * The order matters: the database is opened before the row is stored, and the row is there before
 * ngOnInit looks for it.
 */
async function setUp(event: Partial<CalendarEvent>) {
  const dismiss = vi.fn();
  const engine = await createEngine({}, [
    { provide: Feedback, useValue: {} },
    { provide: ModalController, useValue: { dismiss } },
    { provide: UtilityService, useValue: { presentI18nToast: vi.fn() } },
  ]);
  await engine.openDatabase('ann');
  await storeRows(engine, CalendarEvent, [{ uuid: 'e', ...event }]);
  // The class calls inject() in its field initializers, which works only inside an injection
  // context.
  const modal = engine.run(() => new RescheduleModal());
  // A required input throws when read without a value, and no template binds one here, so a plain
  // function takes the signal's place.
  Object.assign(modal, { calendarEventUuid: () => 'e' });
  // Angular runs lifecycle hooks only for components it creates itself, so the hook is called by
  // hand.
  await modal.ngOnInit();
  const stored = () => engine.get(CalendarEventService).findOneLocalP({ uuid: 'e' });
  return { modal, dismiss, stored, jobs: () => engine.get(JobQueueService).findLocalP({}) };
}

test('an all-day event keeps its day and gets one hour', async () => {
  const { modal, dismiss, stored, jobs } = await setUp({
    start: '2024-05-03 00:00:00',
    end: '2024-05-04 00:00:00',
    subject: 'Shop',
  });
  await modal.close(true);
  expect(await stored()).toMatchObject({
    start: localToUtc('2024-05-03 09:00:00'),
    end: localToUtc('2024-05-03 10:00:00'),
    subject: 'Shop',
  });
  expect(dismiss).toHaveBeenCalledWith({ refresh: true });
  // toMatchObject also compares the length of arrays, so a second job would fail this check.
  expect(await jobs()).toMatchObject([{ payload_value: { eventParams: { table: 'calendar_events', uuid: 'e' } } }]);
});

test('closing changes nothing', async () => {
  const { modal, dismiss, stored, jobs } = await setUp({ start: '2024-05-03 12:00:00', end: '2024-05-03 13:00:00' });
  // This changes only the form's signal; the row itself is written in the modal's store method.
  modal.startDate.set('2024-06-01');
  await modal.close(false);
  expect([(await stored())!.start, await jobs()]).toEqual(['2024-05-03 12:00:00', []]);
  expect(dismiss).toHaveBeenCalledWith({ refresh: false });
});
