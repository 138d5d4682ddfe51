import dayjs from 'dayjs';
import { firstValueFrom } from 'rxjs';
import { addSeconds, utcNow, utcToday } from '../../core/dates';
import {
  Attendee,
  CalendarEvent,
  Visit,
  VisitCampaign,
  VisitPlanApprovalStatus,
  VisitStatus,
  VisitSurvey,
} from '../../data/entities/visits';
import { ModelClassName } from '../common/model-classes';
import { CalendarEventService } from './calendar-event.service';
import { MyVisitsService } from './my-visits.service';
import { serverEvent, startVisits } from './testing';
import { VisitAttendeeService } from './visit-attendee.service';
import { VisitPlanService } from './visit-plan.service';
import { VisitService } from './visit.service';

const today = utcToday();
const noon = `${today} 12:00:00`;
const anHourAgo = () => addSeconds(utcNow(), -3600);
const serverVisit = (uuid: string, values: object = {}) => ({
  uuid,
  owner_id: 1,
  status_id: VisitStatus.PLANNED,
  created_at: anHourAgo(),
  updated_at: anHourAgo(),
  ...values,
});

test('visits arrive with their events and the next sync has nothing to send', async () => {
  const { get, rows, writes, backend } = await startVisits({
    visits: [
      serverVisit('now', { activity_type_ids: [3, 4] }),
      serverVisit('old'),
      serverVisit('of-manager', { owner_id: 2 }),
    ],
    'calendar-events': [
      serverEvent('now', noon),
      serverEvent('old', dayjs(today).subtract(5, 'month').format('YYYY-MM-DD 12:00:00')),
      serverEvent('of-manager', noon),
    ],
  });
  for (const service of [get(VisitService), get(CalendarEventService)]) await service.synchroniseP();
  expect((await rows(Visit)).map(({ uuid, activity_types }) => [uuid, activity_types])).toEqual([['now', [3, 4]]]);
  expect((await rows(CalendarEvent)).map(({ uuid }) => uuid)).toEqual(['event-now']);
  for (const service of [get(VisitService), get(CalendarEventService)]) await service.synchroniseP();
  expect(writes().filter(write => !write.includes('auth'))).toEqual([]);

  await get(VisitService).updateLocal('now', { location: 'Delft' });
  await get(VisitService).synchroniseP();
  expect(backend.store.get('visits', 'now')).toMatchObject({ location: 'Delft', activity_type_ids: [3, 4] });
  await backend.close();
});

test('a check-in made offline outlives the download', async () => {
  const visits = [serverVisit('v')];
  const { get, rows, backend } = await startVisits({ visits, 'calendar-events': [serverEvent('v', noon)] }, 'sfa');
  await get(MyVisitsService).synchroniseOneWayP();
  await get(VisitService).updateLocal('v', { status_id: VisitStatus.IN_PROGRESS });
  await get(CalendarEventService).updateLocal('event-v', { subject: 'moved' });
  await get(MyVisitsService).synchroniseOneWayP();
  const [visit] = await rows(Visit);
  expect([visit.status_id, visit.needsSync()]).toEqual([VisitStatus.IN_PROGRESS, true]);
  expect(await rows(CalendarEvent)).toMatchObject([{ subject: 'moved' }]);
  await backend.close();
});

test('a visit cannot send its changes to another record', async () => {
  const uuid = 'x/../../accounts/shop';
  const accounts = [{ uuid: 'shop', id: 5, owner_id: 1, name: 'Shop', status_id: 1 }];
  const { get, backend } = await startVisits({
    accounts,
    visits: [serverVisit(uuid)],
    'calendar-events': [serverEvent(uuid, noon)],
  });
  await get(VisitService).synchroniseP();
  await get(VisitService).updateLocal(uuid, { status_id: VisitStatus.IN_PROGRESS });
  await get(VisitService).synchroniseP();
  expect(backend.store.get('accounts', 'shop')).toMatchObject({ status_id: 1 });
  expect(backend.store.get('visits', uuid)).toMatchObject({ status_id: VisitStatus.IN_PROGRESS });
  await backend.close();
});

test('a visit made online is stored with all that belongs to it', async () => {
  const { get, rows, backend } = await startVisits({ accounts: [{ uuid: 'a', id: 5, owner_id: 1, name: 'Shop' }] });
  const times = { start: noon, end: `${today} 13:00:00` };
  const text = { location: 'Delft', body: '', subject: 'Offer' };
  const payload = { owner_id: 1, ...times, ...text, account_id: 5, campaign_visit_id: null, activity_type_ids: ['1'] };
  const { uuid } = await firstValueFrom(get(VisitService).createRemoteVisit(payload));
  expect(await rows(Visit)).toMatchObject([{ uuid, account_id: 5 }]);
  expect(await rows(CalendarEvent)).toMatchObject([{ eventable_uuid: uuid, subject: 'Offer' }]);
  backend.switches.offline();
  await expect(firstValueFrom(get(VisitService).createRemoteVisit(payload))).rejects.toThrow();
  expect(await rows(Visit)).toHaveLength(1);
  expect(await get(VisitService).findSurveysByVisit({ uuid })).toEqual([]);
  await backend.close();
});

test('a visit whose answer was lost is not made a second time', async () => {
  const { get, rows, backend } = await startVisits({ accounts: [{ uuid: 'a', id: 5, owner_id: 1, name: 'Shop' }] });
  const payload = { owner_id: 1, start: noon, end: `${today} 13:00:00`, location: 'Delft', account_id: 5 };
  const create = () => firstValueFrom(get(VisitService).createRemoteVisit(payload));
  const before = backend.store.rows('visits').length;
  backend.switches.fault({ path: '*/visits/upsert', loseAnswer: true });
  await expect(create()).rejects.toThrow();
  const { uuid } = await create();
  expect(backend.store.rows('visits')).toHaveLength(before + 1);
  expect(await rows(CalendarEvent)).toMatchObject([{ eventable_uuid: uuid, start: noon }]);
  await create();
  expect(backend.store.rows('visits')).toHaveLength(before + 2);
  await backend.close();
});

test('nobody waits for a new visit longer than half a minute', async () => {
  const { get, backend } = await startVisits();
  backend.switches.fault({ path: '*/visits/upsert', delay: 60_000 });
  vi.useFakeTimers({ toFake: ['setTimeout'] });
  onTestFinished(() => void vi.useRealTimers());
  const payload = { owner_id: 1, start: noon, end: `${today} 13:00:00`, location: 'Delft' };
  const failure = firstValueFrom(get(VisitService).createRemoteVisit(payload)).catch((error: unknown) => error);
  await vi.advanceTimersByTimeAsync(30_000);
  expect(await failure).toMatchObject({ status: -4 });
  await backend.close();
});

test('a visit that a slow server is still making is not asked for a second time', async () => {
  const { get, backend } = await startVisits();
  const payload = { owner_id: 1, start: noon, end: `${today} 13:00:00`, location: 'Delft' };
  const create = () => firstValueFrom(get(VisitService).createRemoteVisit(payload));
  backend.switches.fault({ path: '*/visits/upsert', delay: 500 });
  vi.useFakeTimers({ toFake: ['setTimeout'] });
  const failure = create().catch((error: unknown) => error);
  await vi.advanceTimersByTimeAsync(30_000);
  vi.useRealTimers();
  expect(await failure).toMatchObject({ status: -4 });
  const { uuid } = await create();
  expect(backend.store.get('visits', uuid)).toMatchObject({ location: 'Delft' });
  expect(backend.switches.received('*/visits/upsert')).toHaveLength(1);
  await backend.close();
});

test('surveys and campaigns that come with a visit are linked once', async () => {
  const { get, rows, backend } = await startVisits();
  const campaign = { status_id: 1, type_id: 1, country_id: 1, visibility_id: 1, approval_status_id: 1 };
  const [first, second] = [3, 4].map(id => ({ ...campaign, uuid: `c${id}`, id, name: `C${id}` }));
  const visit = {
    ...serverVisit('v', { id: 9 }),
    primaryCampaign: { data: first },
    account: { data: { campaigns: { data: [first, second] } } },
    surveys: { data: [{ uuid: 's', id: 7, title: 'Shelf' }] },
  };
  const bare = { ...serverVisit('w', { id: 10 }), surveys: { data: [{ uuid: 't', id: 8 }] } };
  for (let run = 0; run < 2; run++) await get(VisitService).storeFromServer([visit, bare]);
  expect(await rows(VisitCampaign)).toMatchObject([{ visit_id: 9, campaign_id: 3 }, { campaign_id: 4 }]);
  expect(await rows(VisitSurvey)).toMatchObject([{ visit_id: 9, survey_id: 7 }]);
  await backend.close();
});

test('deleting a visit takes its event and all its attendees along', async () => {
  const { get, rows, backend } = await startVisits();
  const synced = { synced_at: anHourAgo(), created_at: anHourAgo(), updated_at: anHourAgo() };
  await get(VisitService).upsertLocalP([
    { uuid: 'v', id: 9, ...synced },
    { uuid: 'kept', id: 10, ...synced },
  ]);
  const toVisit = { eventable_type: ModelClassName.VISIT, eventable_uuid: 'v' };
  await get(CalendarEventService).upsertLocalP({ uuid: 'unsent', ...toVisit });
  const target = { targetable_type: ModelClassName.VISIT, ...synced };
  await get(VisitAttendeeService).upsertLocalP([
    { uuid: 'by-id', targetable_id: 9, ...target },
    { uuid: 'by-uuid', targetable_uuid: 'v', ...target },
    { uuid: 'other', targetable_id: 10, ...target },
  ]);
  const visit = await get(VisitService).findOneLocalP({ uuid: 'v' });
  await get(VisitService).deleteP(visit!);
  const live = (row: { uuid: string; deleted_at: string | null }) => [row.uuid, !row.deleted_at];
  expect((await rows(Visit)).map(live)).toEqual(
    expect.arrayContaining([
      ['v', false],
      ['kept', true],
    ]),
  );
  expect(await rows(CalendarEvent)).toEqual([]);
  expect(Object.fromEntries((await rows(Attendee)).map(live))).toEqual({
    'by-id': false,
    'by-uuid': false,
    other: true,
  });
  await backend.close();
});

test('the agenda shows free visits and those of approved plans, of another month too, in the order of the plan', async () => {
  const { get, backend } = await startVisits();
  const month = { month: dayjs().month() + 1, year: dayjs().year(), owner_id: 1 };
  await get(VisitPlanService).upsertLocalP([
    { uuid: 'approved', ...month, approval_status_id: VisitPlanApprovalStatus.APPROVED },
    { uuid: 'draft', ...month, approval_status_id: VisitPlanApprovalStatus.DRAFT },
    { uuid: 'last-year', ...month, year: month.year - 1, approval_status_id: VisitPlanApprovalStatus.APPROVED },
  ]);
  const cases: [string, object][] = [
    ['free', { sort_order: 100 }],
    ['planned', { visit_plan_uuid: 'approved', sort_order: 1 }],
    ['moved', { visit_plan_uuid: 'last-year' }],
    ['in-draft', { visit_plan_uuid: 'draft', status_id: VisitStatus.PLANNED }],
    ['taken-over', { visit_plan_uuid: 'of a colleague', status_id: VisitStatus.PLANNED, sort_order: 2 }],
    ['not-approved-yet', { visit_plan_uuid: 'of a colleague', status_id: VisitStatus.DRAFT }],
    ['rejected', { rejection_reason_id: 1 }],
    ['of-other', { owner_id: 2 }],
  ];
  await get(VisitService).upsertLocalP(cases.map(([uuid, values]) => ({ uuid, owner_id: 1, ...values })));
  const day = dayjs().format('YYYY-MM-DD');
  const allDay = { start: `${day} 00:00:00`, end: dayjs(day).add(1, 'day').format('YYYY-MM-DD 00:00:00') };
  await get(CalendarEventService).upsertLocalP(cases.map(([uuid]) => ({ eventable_uuid: uuid, ...allDay })));
  const agenda = async (date: dayjs.Dayjs, period?: 'month') =>
    (await get(VisitService).findSfaPeriodhAgenda({ date, period })).map(({ uuid }) => uuid);
  expect(await agenda(dayjs())).toEqual(['moved', 'planned', 'taken-over', 'free']);
  expect(await agenda(dayjs(), 'month')).toEqual(['moved', 'planned', 'taken-over', 'free']);
  expect(await agenda(dayjs().add(1, 'day'))).toEqual([]);
  expect(await agenda(dayjs().subtract(1, 'day'))).toEqual([]);
  await backend.close();
});

test('a check-in completes the visits that were left open today', async () => {
  const { get, rows, backend } = await startVisits();
  const open = { owner_id: 1, status_id: VisitStatus.IN_PROGRESS, checkin_datetime: utcNow() };
  await get(VisitService).upsertLocalP([
    { uuid: 'current', id: 1, ...open },
    { uuid: 'left', id: 2, ...open, checkin_latitude: '52.1' },
    { uuid: 'reopened', id: 4, ...open, checkout_datetime: open.checkin_datetime },
    { uuid: 'yesterday', id: 3, ...open, checkin_datetime: addSeconds(utcNow(), -86400) },
    { uuid: 'unsent', ...open },
  ]);
  expect(await get(VisitService).completePreviousCheckedInVisits(open.checkin_datetime, null)).toEqual([]);
  const completed = await get(VisitService).completePreviousCheckedInVisits(noon, 1);
  expect(completed.map(({ uuid }) => uuid)).toEqual(['left', 'reopened', 'unsent']);
  const changed = (await rows(Visit)).filter(({ status_id }) => status_id === VisitStatus.COMPLETED);
  expect(changed).toMatchObject([
    { uuid: 'left', checked_out_automatically: 1, checkout_datetime: noon, checkin_latitude: '52.1' },
    { uuid: 'reopened', checkout_datetime: open.checkin_datetime },
    { uuid: 'unsent', checked_out_automatically: 1, checkout_datetime: noon },
  ]);
  await backend.close();
});

test('drafts of an approved plan become planned', async () => {
  const { get, rows, backend } = await startVisits();
  const { APPROVED, IN_APPROVAL } = VisitPlanApprovalStatus;
  await get(VisitPlanService).upsertLocalP([
    { uuid: 'p1', id: 1, approval_status_id: APPROVED },
    { uuid: 'p2', id: 2, approval_status_id: IN_APPROVAL },
  ]);
  await get(VisitService).upsertLocalP([1, 2].map(id => ({ visit_plan_id: id, status_id: VisitStatus.DRAFT })));
  expect(await get(VisitService).updateIncorrectDraftVisitsStatus()).toMatchObject([{ visit_plan_id: 1 }]);
  const statuses = (await rows(Visit)).map(({ visit_plan_id, status_id }) => [visit_plan_id, status_id]);
  expect(Object.fromEntries(statuses)).toEqual({ 1: VisitStatus.PLANNED, 2: VisitStatus.DRAFT });
  expect(await get(VisitService).updateIncorrectDraftVisitsStatus()).toBeNull();
  await backend.close();
});

test('before its approval the plan has the same visits on the server', async () => {
  const inPlan = { visit_plan_uuid: 'plan' };
  const visits = ['changed', 'deleted', 'foreign'].map((uuid, index) =>
    serverVisit(uuid, { id: index + 1, ...inPlan }),
  );
  const { get, backend } = await startVisits({ visits });
  const service = get(VisitService);
  await service.storeFromServer(visits.slice(0, 2));
  await service.updateLocal('changed', { location: 'Delft' });
  await service.deleteP([{ uuid: 'deleted' }]);
  await service.upsertLocalP({ uuid: 'new', owner_id: 1, ...inPlan });
  const removed = [
    'modified_by_id',
    'synced_at',
    'updated_at',
    'created_by_id',
    'deleted_at',
    'created_at',
    'owner_id',
  ];
  const { allUuids, allIds } = await service.updateVisistsAndRelated('plan', removed);
  expect(allUuids.sort()).toEqual(['changed', 'deleted', 'foreign', 'new']);
  expect(allIds.sort()).toEqual([1, 2, 3, 4]);
  const onServer = backend.store.rows('visits', 'deleted_at IS NULL').map(({ uuid, location }) => [uuid, location]);
  expect(Object.fromEntries(onServer)).toMatchObject({ changed: 'Delft', new: null });
  expect(onServer).toHaveLength(2);
  expect(await service.findOneLocalP({ uuid: 'new' })).toMatchObject({ id: expect.any(Number) });
  await backend.close();
});
