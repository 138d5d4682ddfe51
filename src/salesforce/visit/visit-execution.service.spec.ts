/*
 * Follows visits through check-in, check-out and reopening against a local database, with only the
 * position and the feedback replaced. Each test loads a visit the way the detail screen gets it,
 * passes it to the execution service, then compares the stored row and the queued jobs. The
 * position mock can answer, fail or be kept waiting, which shows that a check-in depends on it
 * while a check-out does not.
 */
import { addSeconds, utcNow } from '../../core/dates';
import { USER_KEY } from '../../core/signed-in-user';
import { Feedback } from '../../core/feedback';
import { Visit, VisitStatus } from '../../data/entities/visits';
import { DevicePosition, PositionError } from '../../platform/device-position';
import { KeyValueStorage } from '../../platform/key-value-storage';
import { storeRows } from '../../services/testing';
import { VisitService } from '../../services/visits/visit.service';
import { JobQueueService } from '../../sync/job-queue/job-queue.service';
import { createEngine } from '../../testing/engine';
import { VisitDetailService } from './visit-detail.service';
import { VisitExecutionService } from './visit-execution.service';

const { PLANNED, IN_PROGRESS, COMPLETED } = VisitStatus;
/**
 * The coordinates are numbers here, but the visit stores them as text, hence '10.5' in the
 * expectations.
 */
const HERE = { coords: { latitude: 10.5, longitude: 106.5, accuracy: 5 }, timestamp: 0 };

async function setUp(rows: Partial<Visit>[]) {
  const position = { getCurrentPosition: vi.fn(async () => HERE) };
  const engine = await createEngine({}, [
    { provide: Feedback, useValue: {} },
    { provide: DevicePosition, useValue: position },
  ]);
  await engine.openDatabase('ann');
  // The id matches the owner_id given to the rows below, so the visits belong to the signed-in
  // user.
  await engine.get(KeyValueStorage).set(USER_KEY, { username: 'ann', id: 7 });
  // The defaults come before the spread, so a test can override the owner or the status.
  await storeRows(
    engine,
    Visit,
    rows.map(row => ({ owner_id: 7, status_id: PLANNED, ...row })),
  );
  const { get } = engine;
  return {
    ...engine,
    position,
    execution: get(VisitExecutionService),
    shown: async (uuid: string) => (await get(VisitDetailService).find(uuid))!,
    stored: async (uuid: string) => (await get(VisitService).findOneLocalP({ uuid }))!,
    // Yields one uuid per job, so a visit queued twice would appear twice.
    queued: async () => (await get(JobQueueService).findLocalP({})).map(job => job.payload_value.eventParams!['uuid']),
  };
}

test('a check-in keeps what a sync has written since the visit was opened, and ends the other visits of the day', async () => {
  // Noon keeps the check-in of 60 seconds ago on the same day, while 86400 seconds ago falls on
  // the day before.
  vi.useFakeTimers({ toFake: ['Date'], now: new Date(2024, 2, 5, 12) });
  onTestFinished(() => void vi.useRealTimers());
  const now = utcNow();
  const { execution, shown, stored, queued, get } = await setUp([
    { uuid: 'v' },
    { uuid: 'before', id: 3, status_id: IN_PROGRESS, checkin_datetime: addSeconds(now, -60) },
    { uuid: 'yesterday', id: 4, status_id: IN_PROGRESS, checkin_datetime: addSeconds(now, -86400) },
  ]);
  // Read before the upsert below, so this object lacks the id and the location. The check-in must
  // not write such old values back.
  const visit = await shown('v');
  await get(VisitService).upsertLocalP({ uuid: 'v', id: 9, location: 'Gate 2' });
  const checkedIn = await execution.checkIn(visit);
  // Takes the answer of checkIn rather than `visit`, since only the former has the new check-in
  // time, which becomes the check-out time of the visit left behind.
  await execution.leaveOtherVisits(checkedIn);
  expect(await stored('v')).toMatchObject({
    id: 9,
    location: 'Gate 2',
    status_id: IN_PROGRESS,
    checkin_latitude: '10.5',
    checkin_longitude: '106.5',
  });
  expect(await stored('before')).toMatchObject({
    status_id: COMPLETED,
    checked_out_automatically: 1,
    checkout_datetime: checkedIn.checkin_datetime,
  });
  expect((await stored('yesterday')).status_id).toBe(IN_PROGRESS);
  // The visit checked in comes first, then the one that was ended; yesterday's visit gets no job.
  expect(await queued()).toEqual(['v', 'before']);
});

test('without a position there is no check-in, but a check-out', async () => {
  const { execution, shown, stored, queued, position } = await setUp([
    { uuid: 'v' },
    { uuid: 'w', status_id: IN_PROGRESS },
  ]);
  // From here on each request for a position fails, for the check-in and the check-out alike.
  position.getCurrentPosition.mockRejectedValue(new PositionError(1, 'denied'));
  await expect(execution.checkIn(await shown('v'))).rejects.toThrow(PositionError);
  // The position is fetched before anything is stored, so the failure leaves neither a changed
  // status nor a job.
  expect([(await stored('v')).status_id, await queued()]).toEqual([PLANNED, []]);
  // The activity types are stored as JSON text in the order given, so [5, 3] becomes '[5,3]'.
  await execution.checkOut(await shown('w'), { activity_types: [5, 3], visit_notes: 'Sold out' });
  expect(await stored('w')).toMatchObject({
    status_id: COMPLETED,
    activity_type_ids: '[5,3]',
    visit_notes: 'Sold out',
    checkout_latitude: null,
    checkout_datetime: expect.stringMatching(/^20/),
  });
});

test('a check-out is stored at the tap; its place follows, and both go up once', async () => {
  const { execution, shown, stored, queued, position, get } = await setUp([{ uuid: 'v', status_id: IN_PROGRESS }]);
  // Keeps the position pending until the test resolves it, so the state in between can be
  // examined.
  const found = Promise.withResolvers<typeof HERE>();
  position.getCurrentPosition.mockReturnValue(found.promise);
  await execution.checkOut(await shown('v'), { activity_types: [5], visit_notes: 'Sold out' });
  expect(await stored('v')).toMatchObject({ status_id: COMPLETED, visit_notes: 'Sold out', checkout_latitude: null });
  // The job is already queued, but its upload is held back until the place is known or has failed.
  expect([await queued(), get(JobQueueService).pendingUploads]).toEqual([['v'], 1]);
  found.resolve(HERE);
  // checkOut does not wait for the place, so the test polls until the held upload has been
  // released.
  await vi.waitFor(() => expect(get(JobQueueService).pendingUploads).toBe(0));
  // The place was added by a second update, yet the visit still has a single job.
  expect([await queued(), (await stored('v')).checkout_latitude]).toEqual([['v'], '10.5']);
});

test('a reopened visit keeps its first check-out', async () => {
  const checkout = { checkout_datetime: '2024-05-03 08:00:00', checkout_latitude: '1', checkout_longitude: '2' };
  const { execution, shown, stored } = await setUp([{ uuid: 'v', status_id: COMPLETED, ...checkout }]);
  // Reopening writes the status alone, which leaves the check-out columns in place.
  await execution.reopen(await shown('v'));
  expect(await stored('v')).toMatchObject({ ...checkout, status_id: IN_PROGRESS });
  // The position mock would give '10.5' here, so a latitude still at '1' proves that the first
  // place was not overwritten.
  await execution.checkOut(await shown('v'), { activity_types: [5], visit_notes: 'Later' });
  expect(await stored('v')).toMatchObject({ ...checkout, status_id: COMPLETED, visit_notes: 'Later' });
});
