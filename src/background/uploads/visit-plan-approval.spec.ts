import {
  type Approval,
  ApprovalStepStatus,
  type Visit,
  VisitPlanApprovalStatus,
  VisitStatus,
} from '../../data/entities/visits';
import { AccountService } from '../../services/accounts/account.service';
import { ApprovalService } from '../../services/approvals/approval.service';
import { ModelClassName } from '../../services/common/model-classes';
import { StoreCalendarEventService } from '../../services/visits/store-calendar-event.service';
import { VisitAttendeeService } from '../../services/visits/visit-attendee.service';
import { VisitPlanService } from '../../services/visits/visit-plan.service';
import { VisitService } from '../../services/visits/visit.service';
import { RecordDraft } from '../../ui/base/record-draft';
import { JobQueueService } from '../../sync/job-queue/job-queue.service';
import { joinDemo, startDemo } from '../testing';

vi.setConfig({ testTimeout: 60_000 });

const { DRAFT, IN_APPROVAL, APPROVED, REJECTED } = VisitPlanApprovalStatus;
const NOT_UPDATED = 'visitPlanDetail.message.approvalDataNotUpdated';

type Device = Awaited<ReturnType<typeof joinDemo>>;

const planOn = async ({ get }: Device) => (await get(VisitPlanService).findOneLocalP({ uuid: 'plan' }))!;
const visitsOn = ({ get }: Device): Promise<Visit[]> => get(VisitService).findLocalP({ visit_plan_uuid: 'plan' });

/** A representative with a plan of two visits that has never left his device. */
async function startPlanning(edition: 'sfa' | 'crm' = 'sfa') {
  const rep = await startDemo(edition, edition === 'sfa' ? 'khoa' : 'pieter');
  await rep.sync.synchroniseP();
  const start_date = '2999-01-01';
  const plan = { uuid: 'plan', name: 'January', start_date, end_date: '2999-01-31', approval_status_id: DRAFT };
  const user = (await rep.get(VisitPlanService).getAuthenticatedUserP())!;
  await rep.get(VisitPlanService).upsertLocalP({ ...plan, month: 1, year: 2999, owner_id: user.id });
  const accounts = await rep.get(AccountService).findLocalP();
  for (const account of accounts.slice(0, 2)) {
    const planned = { account, date: start_date, visitPlanUuid: 'plan' };
    const { visit } = await rep.get(StoreCalendarEventService).createVisitPlanEvent(planned);
    await rep.get(VisitAttendeeService).upsertLocalP({
      targetable_type: ModelClassName.VISIT,
      targetable_uuid: visit.uuid,
      attendable_type: ModelClassName.CONTACT,
      attendable_id: 1,
    });
  }
  rep.writes();
  const ask = async (flags: object) => {
    await rep.get(VisitPlanService).upsertLocalP({ uuid: 'plan', ...flags, noRefreshUpdateAt: true } as never);
    const options = { syncVisits: false, syncApproval: true };
    return rep.jobs.singleEntitySync({ table: 'visit_plans', uuid: 'plan', options });
  };
  return { rep, submit: () => ask({ request_approval: 1 }), recall: () => ask({ recall_approval: 1 }) };
}

/** Decides as the manager's screen does and answers what the jobs of the step and of the plan's visits told. */
async function decide(manager: Device, step: ApprovalStepStatus, status: VisitPlanApprovalStatus) {
  const approvals = manager.get(ApprovalService);
  const { id } = await planOn(manager);
  const pending = { approvable_type: ModelClassName.VISIT_PLAN, approvable_id: id, status_id: 580003 };
  const approval = (await approvals.findOneLocalP(pending)) as Approval;
  await approvals.updateLocal(approval.uuid, { status_id: step });
  await manager.get(VisitPlanService).updateLocal('plan', { approval_status_id: status });
  const visits = (await manager.get(VisitService).updateIncorrectDraftVisitsStatus()) ?? [];
  await manager.jobs.singleEntitySync({ table: 'approvals', uuid: approval.uuid });
  await manager.jobs.singleEntitySync({ table: 'visit_plans', uuid: 'plan' });
  for (const { uuid } of visits) await manager.jobs.singleEntitySync({ table: 'visits', uuid });
  return manager.feedback.shown.splice(0);
}

test('the manager sees how many visits a plan has that was made and submitted offline', async () => {
  const { rep, submit } = await startPlanning();
  await rep.get(VisitPlanService).updateLocal('plan', { number_total_visits: 0, number_planned_visits: 0 });
  await submit();
  const manager = await joinDemo(rep, 'demo');
  await manager.sync.synchroniseP();
  expect(await planOn(manager)).toMatchObject({ number_total_visits: 2 });
});

test.each([
  ['approved', ApprovalStepStatus.APPROVED, APPROVED, 2],
  ['rejected', ApprovalStepStatus.REJECTED, REJECTED, 0],
])('a plan goes up with everything in it and comes back %s', async (text, step, status, plannedVisits) => {
  const { rep, submit } = await startPlanning();
  expect(await submit()).toBeUndefined();
  expect(await planOn(rep)).toMatchObject({ approval_status_id: IN_APPROVAL, request_approval: 0 });
  const resources = rep.writes().map(write => write.split(/[ /]/)[1]);
  expect([...new Set(resources)]).toEqual(['visit-plans', 'visits', 'calendar-events', 'attendees']);

  const manager = await joinDemo(rep, 'demo');
  await manager.sync.synchroniseP();
  expect(await decide(manager, step, status)).toEqual([`visitPlanListTeam.message.info.${text}`]);

  await rep.sync.synchroniseP();
  expect(await planOn(rep)).toMatchObject({ approval_status_id: status });
  const planned = (await rep.get(VisitService).updateIncorrectDraftVisitsStatus()) ?? [];
  expect(planned.filter(({ visit_plan_uuid }) => visit_plan_uuid === 'plan')).toHaveLength(plannedVisits);
});

test('a rejected plan that is submitted again unchanged is only asked for', async () => {
  const { rep, submit } = await startPlanning();
  await submit();
  rep.switches.put({ resource: 'visit-plans', rows: [{ uuid: 'plan', approval_status_id: REJECTED }] });
  // Somebody whose attendance this device never downloads stays invited.
  const [{ id: targetable_id }] = await visitsOn(rep);
  const guest = { targetable_type: ModelClassName.VISIT, attendable_type: ModelClassName.USER, attendable_id: 9999 };
  rep.switches.put({ resource: 'attendees', rows: [{ uuid: 'guest', targetable_id, ...guest }] });
  await rep.sync.synchroniseP();
  rep.writes();
  await submit();
  expect(rep.writes()).toEqual(['PUT visit-plans/plan/request-approval']);
});

test('a recalled plan is a draft again; the decision that comes too late changes nothing and says so', async () => {
  const { rep, submit, recall } = await startPlanning('crm');
  await submit();
  const manager = await joinDemo(rep, 'demo');
  await manager.sync.synchroniseP();
  expect(await visitsOn(manager)).toHaveLength(2);
  await recall();
  expect(await planOn(rep)).toMatchObject({ approval_status_id: DRAFT, recall_approval: 0 });
  rep.writes();
  expect(await decide(manager, ApprovalStepStatus.APPROVED, APPROVED)).toEqual([NOT_UPDATED]);
  expect(await planOn(manager)).toMatchObject({ approval_status_id: DRAFT });
  expect((await visitsOn(manager)).map(({ status_id }) => status_id)).toEqual([VisitStatus.DRAFT, VisitStatus.DRAFT]);
  expect(rep.writes()).toHaveLength(1);
});

test('a plan that was submitted on one device is neither deleted nor changed by another that did not hear of it', async () => {
  const { rep, submit } = await startPlanning();
  await rep.jobs.singleEntitySync({ table: 'visit_plans', uuid: 'plan' });
  const other = await joinDemo(rep, 'khoa');
  await other.sync.synchroniseP();
  const [added] = await visitsOn(rep);
  await rep
    .get(VisitService)
    .upsertLocalP({ visit_plan_uuid: 'plan', account_id: added.account_id, owner_id: added.owner_id });
  await submit();
  rep.writes();

  const plans = other.get(VisitPlanService);
  await plans.updateLocal('plan', { request_approval: 1 });
  await other.jobs.singleEntitySync({ table: 'visit_plans', uuid: 'plan', options: { syncApproval: true } });
  expect([rep.writes(), other.feedback.shown.splice(0), (await visitsOn(other)).length]).toEqual([
    [],
    [NOT_UPDATED],
    3,
  ]);

  await plans.deleteP(await planOn(other));
  await other.jobs.singleEntitySync({ table: 'visit_plans', uuid: 'plan' });
  await other.sync.synchroniseP();
  expect([rep.writes(), other.feedback.shown]).toEqual([[], [NOT_UPDATED]]);
  expect(await planOn(other)).toMatchObject({ approval_status_id: IN_APPROVAL, deleted_at: null });
  const visits = await visitsOn(other);
  expect(visits.filter(({ deleted_at }) => !deleted_at)).toHaveLength(3);
  const attendees = await Promise.all(
    visits.map(visit => other.get(VisitAttendeeService).getVisitAttendeesP({ visit })),
  );
  expect(attendees.flat()).toHaveLength(2);
});

/** Another device of the same user, which has the plan as a draft while this one submits it. */
async function submitBehind(edition: 'sfa' | 'crm') {
  const { rep, submit } = await startPlanning(edition);
  await rep.jobs.singleEntitySync({ table: 'visit_plans', uuid: 'plan' });
  const other = await joinDemo(rep, edition === 'sfa' ? 'khoa' : 'pieter');
  await other.sync.synchroniseP();
  await submit();
  rep.writes();
  const [account] = await other.get(AccountService).findLocalP();
  const planned = { account, date: '2999-01-02', visitPlanUuid: 'plan' };
  const { visit } = await other.get(StoreCalendarEventService).createVisitPlanEvent(planned);
  const [removed] = (await visitsOn(other)).filter(({ uuid }) => uuid !== visit.uuid);
  await other.get(VisitService).deleteP(removed);
  return { rep, other, added: visit.uuid, removed: removed.uuid };
}

test.each([
  ['its visits', 'sfa'],
  ['its plan', 'crm'],
  ['a full sync', 'crm'],
] as const)('nobody adds or removes a visit of a plan that is being judged: %s', async (way, edition) => {
  const { rep, other, added, removed } = await submitBehind(edition);
  if (way === 'a full sync') await other.sync.synchroniseP();
  else if (way === 'its plan') await other.jobs.singleEntitySync({ table: 'visit_plans', uuid: 'plan' });
  else for (const uuid of [added, removed]) await other.jobs.singleEntitySync({ table: 'visits', uuid });
  expect([rep.writes(), other.feedback.shown]).toEqual([[], [NOT_UPDATED]]);
  expect(await planOn(other)).toMatchObject({ approval_status_id: IN_APPROVAL });
  const visits = await visitsOn(other);
  expect(visits.map(({ uuid, deleted_at }) => [uuid === added, deleted_at])).toEqual(Array(2).fill([false, null]));
  const events = await other.get(StoreCalendarEventService).findLocalP({ deleted_at: null });
  const ofPlan = [added, ...visits.map(({ uuid }) => uuid)];
  expect(events.filter(({ eventable_uuid }) => ofPlan.includes(eventable_uuid!))).toHaveLength(2);
});

test('what was noted for a visit goes up although its plan was submitted on another device', async () => {
  const { rep, other, added, removed } = await submitBehind('sfa');
  const { uuid } = (await visitsOn(other)).find(visit => ![added, removed].includes(visit.uuid))!;
  await other.get(VisitService).updateLocal(uuid, { visit_notes: 'Bring samples' });
  for (const [table, record] of [
    ['visit_plans', 'plan'],
    ['visits', uuid],
  ]) {
    await other.jobs.singleEntitySync({ table, uuid: record });
  }
  expect(rep.writes()).toEqual([`PATCH visits/${uuid}`]);
  expect(rep.server('visits', uuid)).toMatchObject({ visit_notes: 'Bring samples' });
});

test('a request whose answer was lost counts as sent, and the plan is shown as submitted', async () => {
  const { rep, submit } = await startPlanning();
  rep.switches.fault({ path: '*/request-approval', loseAnswer: true });
  await expect(submit()).rejects.toThrow();
  rep.writes();
  const retry = { table: 'visit_plans', uuid: 'plan', options: { syncVisits: false, syncApproval: true } };
  expect(await rep.jobs.singleEntitySync(retry)).toBeUndefined();
  expect([rep.writes(), rep.feedback.shown]).toEqual([[], []]);
  expect(await planOn(rep)).toMatchObject({ approval_status_id: IN_APPROVAL, request_approval: 0 });
  expect(await visitsOn(rep)).toHaveLength(2);
});

test('a refused request shows the plan as the server has it and keeps the visits', async () => {
  const { rep, submit } = await startPlanning();
  rep.switches.fault({ path: '*/request-approval', status: 422 });
  expect(await submit()).toEqual({ refused: true });
  expect(rep.feedback.shown).toEqual([NOT_UPDATED]);
  await rep.sync.synchroniseP();
  expect(await planOn(rep)).toMatchObject({ approval_status_id: DRAFT, request_approval: 0 });
  expect(await visitsOn(rep)).toHaveLength(2);
});

test.each([true, false])(
  'a change made while the plan is submitted goes up beside that of a colleague; the server keeps the uuid: %s',
  async keeps => {
    const { rep, submit } = await startPlanning();
    const visits = rep.get(VisitService);
    const queue = rep.get(JobQueueService);
    await queue.boot(rep.jobs);
    queue.pause();
    rep.switches.keepUuid(keeps);
    const insert = visits.insertRemoteP.bind(visits);
    vi.spyOn(visits, 'insertRemoteP').mockImplementationOnce(async visit => {
      const answer = await insert(visit);
      await queue.update(visits, (visit as Visit).uuid, { location: 'Back door' });
      return answer;
    });
    await submit();
    const [changed] = await visits.findLocalP({ location: 'Back door' });
    expect(changed?.needsSync()).toBe(true);
    rep.switches.put({ resource: 'visits', rows: [{ uuid: changed.uuid, visit_notes: 'Ring twice' }] });
    queue.resume();
    await vi.waitFor(() => expect(queue.pendingJobs).toBe(0), 10_000);
    expect(rep.server('visits', changed.uuid)).toMatchObject({ location: 'Back door', visit_notes: 'Ring twice' });
  },
);

test('visits that get another uuid on the server are not doubled and take their events and attendees along', async () => {
  const { rep, submit } = await startPlanning();
  rep.switches.keepUuid(false);
  await submit();
  const uuids = (await visitsOn(rep)).map(({ uuid }) => uuid);
  expect(uuids).toHaveLength(2);
  expect(uuids.every(uuid => rep.server('visits', uuid))).toBe(true);
  const ofVisits = (resource: string, link: string) =>
    rep.switches.rows(resource).filter(row => uuids.includes(row[link] as string));
  expect(ofVisits('calendar-events', 'eventable_uuid')).toHaveLength(2);
  expect(ofVisits('attendees', 'targetable_uuid')).toHaveLength(2);
  const events = await rep.get(StoreCalendarEventService).findLocalP();
  expect(events.filter(({ eventable_uuid }) => uuids.includes(eventable_uuid!))).toHaveLength(2);
});

test('a page that is open on a record goes on with it after the server has given it another uuid', async () => {
  const { rep, submit } = await startPlanning();
  const [opened] = await visitsOn(rep);
  const draft = new RecordDraft(opened);
  const { uuid: old } = opened;
  rep.switches.keepUuid(false);
  await submit();
  draft.record.location = 'Back door';
  await draft.save(rep.get(VisitService));
  await rep.get(VisitAttendeeService).upsertLocalP({
    targetable_type: ModelClassName.VISIT,
    targetable_uuid: old,
    attendable_type: ModelClassName.CONTACT,
    attendable_id: 2,
  });
  const visits = await visitsOn(rep);
  const changed = visits.find(({ location }) => location === 'Back door')!;
  expect(visits).toHaveLength(2);
  expect(changed.uuid).not.toBe(old);
  expect(await rep.get(VisitAttendeeService).getVisitAttendeesP({ visit: changed })).toHaveLength(2);
});
