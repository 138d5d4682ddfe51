import { DatabaseService } from '../data/database.service';
import { ApprovalStepStatus, Visit, VisitPlanApprovalStatus, VisitStatus } from '../data/entities/visits';
import { ApprovalService } from '../services/approvals/approval.service';
import { UserService } from '../services/users/user.service';
import { VisitPlanService } from '../services/visits/visit-plan.service';
import { VisitService } from '../services/visits/visit.service';
import { JobQueueService } from '../sync/job-queue/job-queue.service';
import { PlanDecisionService } from '../visits/approval/plan-decision.service';
import { joinDemo, startDemo } from './testing';

vi.setConfig({ testTimeout: 60_000 });

type Device = Awaited<ReturnType<typeof joinDemo>>;

const { APPROVED, IN_APPROVAL } = VisitPlanApprovalStatus;

/** A store representative and his manager after their first syncs; one of his plans waits for her. */
async function startTwo() {
  const joris = await startDemo('crm', 'joris');
  await joris.sync.synchroniseP();
  const hanneke = await joinDemo(joris, 'hanneke');
  await hanneke.sync.synchroniseP();
  const [plan] = await hanneke.get(VisitPlanService).findLocalP({ approval_status_id: IN_APPROVAL });
  const visits = ({ get }: Device, where: object = {}) =>
    get(DatabaseService)
      .getRepository(Visit)
      .countBy({ visit_plan_uuid: plan.uuid, ...where });
  return { joris, hanneke, plan, visits };
}

/** Until all that the work has queued is sent. */
async function send(device: Device, work: (decisions: PlanDecisionService) => Promise<unknown>) {
  const queue = device.get(JobQueueService);
  await queue.boot(device.jobs);
  await work(device.get(PlanDecisionService));
  await vi.waitFor(() => expect(queue.pendingJobs).toBe(0), 15_000);
}

test('a decision reaches the server before the visits that it plans, and stays', async () => {
  const { hanneke, plan, visits } = await startTwo();
  hanneke.writes();
  await send(hanneke, decisions => decisions.decide(plan, { action: 'approve', comment: '' }));
  const sent = hanneke.writes();
  expect(sent[0]).toMatch(/^PATCH approvals/);
  expect(sent.filter(line => line.startsWith('PATCH visits')).length).toBeGreaterThan(10);
  await hanneke.sync.synchroniseP();
  expect(await hanneke.get(VisitPlanService).findOneLocalP({ uuid: plan.uuid })).toMatchObject({
    approval_status_id: APPROVED,
  });
  expect(await visits(hanneke, { status_id: VisitStatus.DRAFT })).toBe(0);
});

test('the representative reads why his plan was rejected', async () => {
  const { joris, hanneke, plan } = await startTwo();
  await send(hanneke, decisions => decisions.decide(plan, { action: 'reject', comment: 'Twice, please' }));
  await joris.sync.synchroniseP();
  const step = await joris.get(ApprovalService).findLastVisitPlanStep(plan.id);
  expect(step).toMatchObject({ status_id: ApprovalStepStatus.REJECTED, comment: 'Twice, please' });
});

test('whom a plan was forwarded to has it, whoever he is, and only he decides', async () => {
  const { joris, hanneke, plan, visits } = await startTwo();
  const pieter = await joinDemo(joris, 'pieter');
  await pieter.sync.synchroniseP();
  expect(await visits(pieter)).toBe(0);
  const [from, to] = await Promise.all(
    ['hanneke', 'pieter'].map(username => hanneke.get(UserService).findOneLocalP({ username })),
  );
  await send(hanneke, async decisions => {
    await decisions.forward(plan, (await decisions.findWaitingStep(plan, { approver_id: from!.id! }))!, to!, '');
  });
  for (const device of [hanneke, pieter]) await device.sync.synchroniseP();
  expect(await visits(pieter)).toBe(await visits(hanneke));
  const waitsFor = (device: Device, id: number) =>
    device.get(PlanDecisionService).findWaitingStep(plan, { approver_id: id });
  expect(await waitsFor(hanneke, from!.id!)).toBeNull();
  expect(await waitsFor(pieter, to!.id!)).toMatchObject({ approvable_id: plan.id });
});

test('a store that was taken out of the plan before it was submitted stays out when it is approved', async () => {
  const joris = await startDemo('crm', 'joris');
  await joris.sync.synchroniseP();
  const hanneke = await joinDemo(joris, 'hanneke');
  await hanneke.sync.synchroniseP();
  const [plan] = await joris.get(VisitPlanService).findLocalP({ approval_status_id: VisitPlanApprovalStatus.DRAFT });
  const [removed] = await joris.get(VisitService).findLocalP({ visit_plan_uuid: plan.uuid });
  await joris.get(VisitService).deleteP(removed);
  await joris.get(VisitPlanService).updateLocal(plan.uuid, { request_approval: 1 });
  await joris.jobs.singleEntitySync({ table: 'visit_plans', uuid: plan.uuid, options: { syncApproval: true } });
  await hanneke.sync.synchroniseP();
  await send(hanneke, decisions => decisions.decide(plan, { action: 'approve', comment: '' }));
  expect(joris.server('visit-plans', plan.uuid)).toMatchObject({ approval_status_id: APPROVED });
  expect(joris.server('visits', removed.uuid)).toMatchObject({ deleted_at: expect.any(String) });
});
