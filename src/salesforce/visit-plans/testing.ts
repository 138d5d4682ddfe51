/*
 * Supplies rows and sync dates for tests that deal with visit plans. plansOf and visitsOf make
 * rows to be laid in the store when a screen is opened, while letPlansCome works on a screen that
 * is already open. visitsOf links its rows by position: the first visit is 'v0' with id 1, and its
 * calendar event 'e0' points back to 'v0'.
 */
import { SyncService } from '../../background/sync.service';
import type { BaseModel } from '../../data/base.model';
import { Account } from '../../data/entities/accounts';
import { CalendarEvent, Visit, VisitPlan, VisitPlanApprovalStatus, VisitStatus } from '../../data/entities/visits';
import { MyVisitsService } from '../../services/visits/my-visits.service';
import { VisitAttendeeService } from '../../services/visits/visit-attendee.service';
import { VisitPlanService } from '../../services/visits/visit-plan.service';
import type { RemoteModelService } from '../../sync/remote-model.service';
import { type openScreen, type Rows, rowsOf } from '../../testing/screen';

/**
 * Plans carry this as both their change time and their sync time, so by default they do not look
 * changed since the last sync.
 */
export const SYNCED = '2024-01-01 08:00:00';

/**
 * The given values come last and override the defaults. A second plan in the same store needs its
 * own uuid and id, or it would share 'plan' and 50 with the first.
 */
const aPlan = (values: Partial<VisitPlan>): Partial<VisitPlan> => ({
  uuid: 'plan',
  id: 50,
  name: 'May 2999',
  owner_id: 7,
  approval_status_id: VisitPlanApprovalStatus.DRAFT,
  start_date: '2999-05-01',
  end_date: '2999-05-31',
  month: 5,
  year: 2999,
  updated_at: SYNCED,
  synced_at: SYNCED,
  ...values,
});

export const plansOf = (...plans: Partial<VisitPlan>[]): Rows => rowsOf(VisitPlan, ...plans.map(aPlan));

/** As after a sync of which only tables that have nothing to do with plans did not come. */
export async function letPlansCome({ get }: Pick<Awaited<ReturnType<typeof openScreen>>, 'get'>): Promise<void> {
  // The overall date goes first, so that only the dates stored below, one for each of the three
  // services, can tell that the plans have come.
  await get(SyncService).removeLatestSyncDate();
  for (const type of [VisitPlanService, VisitAttendeeService, MyVisitsService]) {
    await get<RemoteModelService<BaseModel>>(type as never).storeSyncDate('date', SYNCED);
  }
}

/** Visits of a plan that the server knows, by account and day, with three accounts to choose from. */
export const visitsOf = (plan: string, ...visits: [account: number, day: string][]): Rows[] => [
  rowsOf(
    Account,
    ...['Alpha', 'Beta', 'Gamma'].map((name, at) => ({
      ...{ uuid: name, id: at + 1, name, owner_id: 7, engagement_target: 2, is_prospect: at === 2 ? 1 : 0 },
    })),
  ),
  rowsOf(
    Visit,
    ...visits.map(([account_id], at) => ({
      ...{ uuid: `v${at}`, id: at + 1, account_id, visit_plan_uuid: plan, sort_order: at, owner_id: 7 },
      ...{ status_id: VisitStatus.DRAFT, synced_at: SYNCED },
    })),
  ),
  rowsOf(
    CalendarEvent,
    ...visits.map(([, day], at) => ({
      ...{ uuid: `e${at}`, id: at + 1, eventable_uuid: `v${at}`, synced_at: SYNCED },
      ...{ start: `${day} 00:00:00`, end: `${day.slice(0, 8)}${String(+day.slice(8) + 1).padStart(2, '0')} 00:00:00` },
    })),
  ),
];
