import { VisitPlanApprovalStatus, VisitStatus } from '../data/entities/visits';
import { CalendarEventService } from '../services/visits/calendar-event.service';
import { VisitAttendeeService } from '../services/visits/visit-attendee.service';
import { VisitPlanService } from '../services/visits/visit-plan.service';
import { VisitService } from '../services/visits/visit.service';
import { JobQueueService } from '../sync/job-queue/job-queue.service';
import { startDemo } from './testing';

vi.setConfig({ testTimeout: 60_000 });

/** Another device deletes records with all that belongs to them, while a sales-force user goes on with them here. */
async function start(prepare: (app: Awaited<ReturnType<typeof startDemo>>) => void = () => undefined) {
  const app = await startDemo('sfa', 'khoa');
  prepare(app);
  await app.sync.synchroniseP();
  vi.useFakeTimers({ toFake: ['Date'] });
  onTestFinished(() => void vi.useRealTimers());
  const later = () => vi.setSystemTime(Date.now() + 60_000);
  const remove = (resource: string, uuids: string[]) =>
    app.switches.put({ resource, rows: uuids.map(uuid => ({ uuid, deleted_at: '2030-01-01 00:00:00' })) });
  const countLive = (resource: string, uuids: string[]) =>
    uuids.filter(uuid => app.server(resource, uuid)?.deleted_at === null).length;
  /** The connection breaks at this path during the first try. */
  const sendInTwoTries = async (table: string, uuid: string, path: string, method?: string) => {
    later();
    app.switches.fault({ path, method, status: 503 });
    await expect(app.jobs.singleEntitySync({ table, uuid })).rejects.toMatchObject({ status: 503 });
    app.switches.clear();
    later();
    await app.jobs.singleEntitySync({ table, uuid });
    for (const { payload_value } of await app.get(JobQueueService).findLocalP({})) {
      await app.jobs.singleEntitySync(payload_value.eventParams as { table: string; uuid: string });
    }
  };
  return { ...app, later, remove, countLive, sendInTwoTries };
}

test('a visit that comes back with its appointment brings its people, though the connection breaks', async () => {
  const { get, later, remove, countLive, sendInTwoTries } = await start();
  const events = get(CalendarEventService);
  const people = await get(VisitAttendeeService).findLocalP();
  const visits = await get(VisitService).findLocalP({ visit_plan_uuid: null, deleted_at: null });
  const visit = visits.find(({ id }) => people.some(({ targetable_id }) => targetable_id === id))!;
  const invited = people.filter(({ targetable_id }) => targetable_id === visit.id).map(({ uuid }) => uuid);
  const event = (await events.findOneLocalP({ eventable_uuid: visit.uuid }))!;
  later();
  remove('visits', [visit.uuid]);
  remove('calendar-events', [event.uuid]);
  remove('attendees', invited);
  later();
  await events.updateLocal(event.uuid, { subject: 'Moved' });
  await sendInTwoTries('calendar_events', event.uuid, '/api/attendees');
  expect([countLive('visits', [visit.uuid]), countLive('attendees', invited)]).toEqual([1, invited.length]);
});

test('a visit that was brought back while its deletion ran arrives, though the connection breaks', async () => {
  const { get, later, countLive, sendInTwoTries } = await start();
  const [visits, events] = [get(VisitService), get(CalendarEventService)];
  const [visit] = await visits.findLocalP({ visit_plan_uuid: null, deleted_at: null, status_id: VisitStatus.PLANNED });
  const event = (await events.findOneLocalP({ eventable_uuid: visit.uuid }))!;
  later();
  await visits.softDeleteLocalP(visit);
  const remove = visits.deleteRemoteP.bind(visits);
  vi.spyOn(visits, 'deleteRemoteP').mockImplementationOnce(async uuid => {
    const answer = await remove(uuid);
    await visits.updateLocal(uuid, { deleted_at: null });
    return answer;
  });
  await visits.singleEntitySync((await visits.findOneLocalP({ uuid: visit.uuid }))!);
  await events.deleteRemoteP(event.uuid);
  later();
  await events.updateLocal(event.uuid, { subject: 'Moved' });
  await sendInTwoTries('calendar_events', event.uuid, `/api/visits/${visit.uuid}`, 'PATCH');
  expect(countLive('visits', [visit.uuid])).toBe(1);
});

test('a plan that comes back with one of its visits brings the others, though the connection breaks', async () => {
  const { get, later, remove, countLive, sendInTwoTries } = await start(({ switches }) => {
    const owner_id = switches.rows('users').find(({ username }) => username === 'khoa')!.id;
    const planned = switches.rows('visits').filter(row => row['visit_plan_id'] && row.owner_id === owner_id);
    const plan = switches.rows('visit-plans').find(({ id }) => id === planned.at(-1)!['visit_plan_id'])!;
    const drafts = planned.filter(row => row['visit_plan_id'] === plan.id);
    const draft = { uuid: plan.uuid, approval_status_id: VisitPlanApprovalStatus.DRAFT };
    switches.put({ resource: 'visit-plans', rows: [draft] });
    switches.put({ resource: 'visits', rows: drafts.map(({ uuid }) => ({ uuid, status_id: VisitStatus.DRAFT })) });
  });
  const visits = get(VisitService);
  const plans = await get(VisitPlanService).findLocalP({ approval_status_id: VisitPlanApprovalStatus.DRAFT });
  const drafts = await visits.findLocalP({ status_id: VisitStatus.DRAFT });
  const plan = plans.find(({ uuid }) => drafts.some(({ visit_plan_uuid }) => visit_plan_uuid === uuid))!;
  const uuids = drafts.filter(({ visit_plan_uuid }) => visit_plan_uuid === plan.uuid).map(({ uuid }) => uuid);
  expect(uuids.length).toBeGreaterThan(1);
  later();
  remove('visit-plans', [plan.uuid]);
  remove('visits', uuids);
  later();
  await visits.updateLocal(uuids[0], { location: 'Gate 2' });
  await sendInTwoTries('visits', uuids[0], `/api/visits/${uuids[0]}`);
  expect([countLive('visit-plans', [plan.uuid]), countLive('visits', uuids)]).toEqual([1, uuids.length]);
});
