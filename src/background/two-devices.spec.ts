import { VisitPlanApprovalStatus } from '../data/entities/visits';
import { AccountService } from '../services/accounts/account.service';
import { StoreCalendarEventService } from '../services/visits/store-calendar-event.service';
import { StoreVisitService } from '../services/visits/store-visit.service';
import { VisitPlanService } from '../services/visits/visit-plan.service';
import { VisitService } from '../services/visits/visit.service';
import { JobQueueService } from '../sync/job-queue/job-queue.service';
import { joinDemo, startDemo } from './testing';

vi.setConfig({ testTimeout: 60_000 });

/** Two devices of one user after their first syncs. `send` waits for all that the work has queued. */
async function start(edition: 'crm' | 'sfa', username: string) {
  const tablet = await startDemo(edition, username);
  const phone = await joinDemo(tablet, username);
  for (const { get, jobs, sync } of [tablet, phone]) {
    await sync.synchroniseP();
    await get(JobQueueService).boot(jobs);
  }
  const sent = async (...devices: (typeof phone)[]) => {
    for (const { get, sync } of devices) {
      await vi.waitFor(() => expect(get(JobQueueService).pendingJobs).toBe(0), 15_000);
      await sync.synchroniseP();
    }
  };
  return { tablet, phone, sent };
}

test.each([
  ['crm', 'joris'],
  ['sfa', 'khoa'],
] as const)(
  '%s: what is taken out of a draft plan goes from the other device, and so does the plan',
  async (edition, username) => {
    const { tablet, phone, sent } = await start(edition, username);
    const queue = tablet.get(JobQueueService);
    const [plans, visits] = [tablet.get(VisitPlanService), tablet.get(StoreVisitService)];
    const { id: owner_id } = (await plans.getAuthenticatedUserP())!;
    const period = { start_date: '2027-04-01', end_date: '2027-04-30', month: 4, year: 2027 };
    const draft = { name: 'April', owner_id, approval_status_id: VisitPlanApprovalStatus.DRAFT, ...period };
    const { uuid } = await queue.create(plans, draft);
    const accounts = (await tablet.get(AccountService).findLocalP()).slice(0, 2);
    const planned = accounts.map(account => ({ account, date: '2027-04-05', visitPlanUuid: uuid }));
    const made = await tablet
      .get(StoreCalendarEventService)
      .createVisitPlanEvents(planned, rows => queue.create(visits, rows));
    await sent(tablet, phone);
    const onPhone = async () => [
      (await phone.get(VisitPlanService).findLocalP({ uuid, deleted_at: null })).length,
      (await phone.get(VisitService).findLocalP({ visit_plan_uuid: uuid, deleted_at: null })).length,
    ];
    expect(await onPhone()).toEqual([1, 2]);

    await queue.remove(visits, made[0].visit);
    await sent(tablet, phone);
    expect(await onPhone()).toEqual([1, 1]);
    await queue.remove(plans, (await plans.findOneLocalP({ uuid }))!);
    await sent(tablet);
    phone.writes();
    await sent(phone);
    expect(await onPhone()).toEqual([0, 0]);
    await sent(phone);
    expect(phone.writes()).toEqual([]);
  },
);
