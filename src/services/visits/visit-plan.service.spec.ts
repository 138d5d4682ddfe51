import { addSeconds, utcNow } from '../../core/dates';
import { AssortmentPlan } from '../../data/entities/tasks';
import {
  ApprovalStepStatus,
  CalendarEvent,
  Visit,
  VisitPlan,
  VisitPlanApprovalStatus,
  VisitPlanTemplate,
  VisitStatus,
} from '../../data/entities/visits';
import { DatabaseService } from '../../data/database.service';
import { anAccount } from '../../testing/builders';
import { AccountService } from '../accounts/account.service';
import { ApprovalService } from '../approvals/approval.service';
import { ModelClassName } from '../common/model-classes';
import { SfaVisitplanTemplateService } from './sfa-visitplan-template.service';
import { StoreCalendarEventService } from './store-calendar-event.service';
import { StoreVisitService } from './store-visit.service';
import { startVisits } from './testing';
import { VisitPlanTemplateService } from './visit-plan-template.service';
import { VisitPlanService } from './visit-plan.service';

const shop = { id: 5, name: 'Shop', primary_address: null };

test('visits of a plan: their days, their figures and their end', async () => {
  const { get, rows, backend } = await startVisits({}, 'sfa');
  const [plans, events, visits] = [get(VisitPlanService), get(StoreCalendarEventService), get(StoreVisitService)];
  const plan = await plans.upsertLocalP({ uuid: 'plan', owner_id: null, created_by_id: 1, month: 12, year: 2024 });
  const target = { id: 5, uuid: 'a', owner_id: 1, engagement_target: 2, is_prospect: 1 };
  await get(AccountService).upsertLocalP(anAccount(target));
  const planned = { account: shop, visitPlanUuid: 'plan', syncToO365: true };
  const last = await events.createVisitPlanEvent({ ...planned, date: '2024-12-31', isAllDayEvent: true, order: 2 });
  await events.createVisitPlanEvent({ ...planned, date: '2024-12-31', order: 1 });
  await events.createVisitPlanEvent({ ...planned, date: '2024-12-02', order: 0 });
  const adHoc = await events.createVisitPlanEvent({
    ...planned,
    visitPlanUuid: null,
    date: '2024-12-02',
    isAdHoc: true,
  });
  expect(last.visit).toMatchObject({ status_id: VisitStatus.DRAFT, location: 'addStoresQUENTA.noMainAddress' });
  expect(last.calendarEvent).toMatchObject({ start: '2024-12-31 00:00:00', end: '2025-01-01 00:00:00' });
  expect(adHoc.visit).toMatchObject({ status_id: VisitStatus.PLANNED, visit_plan_uuid: null });

  const day = await visits.findLocalDayByVisitPlan({ visitPlan: plan, date: '2024-12-31' });
  expect(day.map(({ sort_order }) => sort_order)).toEqual([1, 2]);
  expect(await visits.findLocalByVisitPlan(plan, '2024-12-02')).toHaveLength(1);
  expect(await visits.findLocalByVisitPlan(plan, '2024-12-02', '2024-12-31')).toHaveLength(3);
  expect(await events.countTotalDaysPlanned('plan')).toBe(2);

  expect(await plans.countNumberOfVisitsByPlan(plan)).toBe(0);
  const stored = (await rows(CalendarEvent)).map(({ uuid }, index) => ({ uuid, id: index + 1 }));
  await events.upsertLocalP(stored);
  expect(await plans.countNumberOfVisitsByPlan(plan)).toBe(3);
  expect(await plans.countNumberOfEngagementVisitsByPlan(plan)).toBe(2);
  expect(await plans.countNumberOfProspectVisitsByPlan(plan)).toBe(3);
  expect(await plans.countNumberOfUnplannedAccountsByPlan(plan)).toBe(0);

  await visits.deleteP(last.visit);
  expect(await events.countTotalDaysPlanned('plan')).toBe(2);
  await plans.deleteP(plan);
  expect(await rows(VisitPlan)).toEqual([]);
  expect((await rows(Visit)).map(({ uuid }) => uuid)).toEqual([adHoc.visit.uuid]);
  await backend.close();
});

test('a plan is filled from an earlier one, weekday on weekday, for as long as both months last', async () => {
  const { get, rows, backend } = await startVisits({}, 'sfa');
  await get(AccountService).upsertLocalP([anAccount({ id: 5, uuid: 'a', name: 'Shop' })]);
  const february = { uuid: 'february', start_date: '2024-02-01' };
  const march = { uuid: 'march', start_date: '2024-03-01' };
  const planned = { account: shop, visitPlanUuid: 'february', isAllDayEvent: true };
  const gone = { ...shop, id: 6 };
  const events = get(StoreCalendarEventService);
  await events.createVisitPlanEvents([
    { ...planned, date: '2024-02-01' },
    { ...planned, date: '2024-02-02', account: gone },
    { ...planned, date: '2024-02-02', order: 1 },
    { ...planned, date: '2024-02-29' },
  ]);
  await get(SfaVisitplanTemplateService).createVisitsFromTemplate({ visitPlan: march, template: february });
  const copies = (await rows(Visit)).filter(visit => visit.visit_plan_uuid === 'march');
  const eventOf = new Map((await rows(CalendarEvent)).map(event => [event.eventable_uuid, event]));
  expect(copies.map(({ uuid }) => eventOf.get(uuid)!.start)).toEqual(['2024-03-01 00:00:00', '2024-03-28 00:00:00']);
  expect(copies[0]).toMatchObject({ account_id: 5, sort_order: 0, sync_to_o365: 1, status_id: VisitStatus.DRAFT });
  await backend.close();
});

test('the sales plan sums the assortment plans of the month', async () => {
  const { get, backend } = await startVisits();
  await get(VisitPlanService).upsertLocalP({ uuid: 'plan', month: 12, year: 2024 });
  const plans: Partial<AssortmentPlan>[] = [
    { month: 3500012, year: 2024, total_value: 10 },
    { month: 3500012, year: 2024, total_value: 5 },
    { month: 3500012, year: 2023, total_value: 100 },
    { month: 3500011, year: 2024, total_value: 100 },
  ];
  const values = plans.map((row, index) => ({ ...row, account_id: 5, uuid: String(index) }));
  await get(DatabaseService).getRepository(AssortmentPlan).insert(values);
  const sum = (visitPlanUuid: string) =>
    get(VisitPlanService).getAccountSalesPlanByVisitPlan({ visitPlanUuid, accountId: 5 });
  expect([await sum('plan'), await sum('unknown')]).toEqual([15, 0]);
  await backend.close();
});

test('plans and templates come down, and what the manager decides is never sent up', async () => {
  const details = [{ weekday: 1, account_ids: [5, 6] }];
  const end_date = '2999-01-31';
  const { get, rows, backend } = await startVisits({
    'visit-plans': [{ uuid: 'plan', id: 3, owner_id: 1, name: "Ann's January", end_date, approval_status_id: 590002 }],
    'visit-plan-templates': [{ uuid: 't', owner_id: 1, name: 'Weekly', details }],
    visits: [{ uuid: 'v', owner_id: 1, visit_plan_id: 3, visit_plan_uuid: 'plan' }],
  });
  const plans = get(VisitPlanService);
  for (const service of [plans, get(VisitPlanTemplateService)]) await service.synchroniseP();
  expect((await rows(VisitPlanTemplate))[0].weekdays).toEqual(details);
  const search = (searchQuery: string) => plans.findVisitPlans({ endsAfter: '2999-01-31' }, { searchQuery });
  expect([await search("n's"), await search('Feb')].map(found => found.length)).toEqual([1, 0]);

  await plans.upsertLocalP({ uuid: 'plan', name: 'January', approval_status_id: 590003 });
  await plans.synchroniseP();
  expect(backend.store.get('visit-plans', 'plan')).toMatchObject({ name: 'January', approval_status_id: 590002 });
  const remote = await plans.findOneRemoteP({ uuid: 'plan', options: { findVisits: true } });
  expect(remote.visits).toMatchObject([{ uuid: 'v' }]);
  expect(await plans.getDashboardData()).toEqual(expect.any(Array));
  await backend.close();
});

test('an adjusted plan stays a draft until it is rejected anew', async () => {
  const { DRAFT, REJECTED } = VisitPlanApprovalStatus;
  const [created_at, later] = ['2024-03-01 08:00:00', addSeconds(utcNow(), 5)];
  const rejected = { uuid: 'plan', id: 50, owner_id: 1, approval_status_id: REJECTED, end_date: '2999-03-31' };
  const step = { type_id: 570003, status_id: ApprovalStepStatus.REJECTED, order: 1, approver_id: 1, comment: '' };
  const ofPlan = { ...step, approvable_type: ModelClassName.VISIT_PLAN, approvable_id: 50, created_at };
  const { get, backend } = await startVisits(
    {
      'visit-plans': [{ ...rejected, created_at, updated_at: created_at }],
      approvals: [{ ...ofPlan, uuid: 'first', id: 1, updated_at: created_at }],
    },
    'sfa',
  );
  const plans = get(VisitPlanService);
  const receive = async () => {
    await plans.synchroniseOneWayP();
    await get(ApprovalService).synchroniseOneWayP();
    return (await plans.findOneLocalP({ uuid: 'plan' }))!.approval_status_id;
  };
  expect(await receive()).toBe(REJECTED);
  const adjusted = await plans.updateLocal('plan', { approval_status_id: DRAFT });
  await plans.syncToRemoteP('plan', adjusted!);
  expect(await receive()).toBe(DRAFT);
  backend.switches.put({ resource: 'approvals', rows: [{ ...ofPlan, uuid: 'second', id: 2, updated_at: later }] });
  expect(await receive()).toBe(REJECTED);
  await backend.close();
});
