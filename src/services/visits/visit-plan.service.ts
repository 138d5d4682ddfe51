import { Injectable, inject } from '@angular/core';
import dayjs, { type ConfigType } from 'dayjs';
import { DATE_FORMAT } from '../../core/dates';
import type { Account } from '../../data/entities/accounts';
import { type Visit, VisitPlan, VisitPlanApprovalStatus, VisitStatus } from '../../data/entities/visits';
import { asList, type OneOrMany, type Writable } from '../../data/local-model.service';
import { writeColumns } from '../../data/record-writer';
import type { RemoteFindParams } from '../../data/remote-params';
import type { OrderBy, Rule, RuleGroup } from '../../data/sql/rule-query';
import { allOf, among, anyOf, is, live, where } from '../../data/sql/rules';
import { RemoteModelService } from '../../sync/remote-model.service';
import { all, changedSince, equal, from } from '../../sync/remote-queries';
import type { Row } from '../../sync/remote-resource';
import type { WithJoined } from '../common/joined-columns';
import { calendarEvent, liveAccount, user } from '../common/joins';
import { AppName, AppStateService } from '../users/app-state.service';
import { MyVisitsService } from './my-visits.service';
import { countAccountsBelowTarget, countTargetVisits, isOnPlannedDay } from './plan-figures';
import { StoreVisitService } from './store-visit.service';
import { VisitAttendeeService } from './visit-attendee.service';
import { VisitService } from './visit.service';

/** One user's figures on the dashboard of visit plans. */
export interface VisitPlanDashboardRow {
  user_id: number;
  number_completed_visits_today: number;
  number_completed_visits_month: number;
  number_completed_prospect_visits_month: number;
  number_completed_visits_month_with_engagement_strategy: number;
  number_completed_visits_current_visit_plan: number;
  number_unvisited_accounts: number;
  current_visit_plan: Partial<VisitPlan> | null;
}

export interface VisitPlanListOptions {
  searchQuery?: string;
  orderBy?: { query: OrderBy };
  filterBy?: Rule | RuleGroup;
}

type Plan = Pick<VisitPlan, 'uuid' | 'owner_id' | 'created_by_id'>;
type AccountInPlan = { visitPlanUuid: string; accountId: number };

const FIRST_MONTH_ID = 3500001;

const visitsOf = (planUuid: string, ...rules: Rule[]): RuleGroup =>
  allOf(is('visit_plan_uuid', planUuid), live(), ...rules);

/** Only an event that the server knows counts. */
const WITH_EVENT = where('calendar_event.id', '!=', null);
const COMPLETED = is('status_id', VisitStatus.COMPLETED);

const localDate = (date: ConfigType): string => dayjs(date).format(DATE_FORMAT);

/** What a user wants to visit in a month; his manager approves it. */
@Injectable({ providedIn: 'root' })
export class VisitPlanService extends RemoteModelService<VisitPlan> {
  readonly modelType = VisitPlan;
  readonly tableAlias = 'visit_plan';
  readonly modelApiPath = 'visit-plans';
  readonly dashBoardModelApiPath = 'mobile-app/visit-plan-dashboard-data';
  override readonly modelStorageKey = 'visit-plans';
  override readonly copyBackFields = ['id', 'approval_status_id'];
  override readonly neverUploaded = ['approval_status_id'];
  override readonly requestFlags = ['request_approval', 'recall_approval'];
  private readonly appState = inject(AppStateService);
  private readonly storeVisits = inject(StoreVisitService);
  private readonly attendees = inject(VisitAttendeeService);
  /** Who approves plans gets the visits of his team, others their own. */
  private readonly visits = [inject(VisitService), inject(MyVisitsService)];

  override getRemoteParams(since: string): RemoteFindParams {
    const yearAgo = localDate(dayjs(Date.now()).subtract(1, 'year'));
    return { appends: ['false'], query: all(from('end_date', yearAgo), changedSince(since)) };
  }

  /**
   * A rejected plan that its owner adjusts is a draft on his device only. It stays one until its next rejection, whose
   * step tells of it.
   */
  override async adaptRemoteRows(rows: Row[]): Promise<Row[]> {
    if (this.appState.state.appInfo?.name !== AppName.SFA) return rows;
    const rejected = rows.filter(row => row['approval_status_id'] === VisitPlanApprovalStatus.REJECTED);
    if (!rejected.length) return rows;
    const uuids = rejected.map(({ uuid }) => uuid);
    const drafts = await this.findLocalWhereP(
      allOf(among('uuid', uuids), is('approval_status_id', VisitPlanApprovalStatus.DRAFT)),
    );
    const adjusted = new Set(drafts.map(({ uuid }) => uuid));
    for (const row of rejected) {
      if (adjusted.has(row.uuid)) row['approval_status_id'] = VisitPlanApprovalStatus.DRAFT;
    }
    return rows;
  }

  /**
   * Whether plans are here with their visits and the people in these. What is missing before may well be on the server:
   * a month would get a second plan, or a submitted one lose its visits there.
   */
  async haveCome(): Promise<boolean> {
    const haveCome = (tables: { checkIsSyncedP(): Promise<boolean> }[]) =>
      Promise.all(tables.map(table => table.checkIsSyncedP()));
    return (await haveCome([this, this.attendees])).every(Boolean) && (await haveCome(this.visits)).some(Boolean);
  }

  /** Those that were submitted and rejected between two syncs. */
  async rejectDrafts(ids: number[]): Promise<void> {
    const drafts = allOf(among('id', ids), is('approval_status_id', VisitPlanApprovalStatus.DRAFT));
    const rejected = (await this.findLocalWhereP(drafts)).map(({ uuid }) => ({
      uuid,
      approval_status_id: VisitPlanApprovalStatus.REJECTED,
    }));
    await writeColumns(this.connection, VisitPlan, rejected);
  }

  override async findOneRemoteP({
    uuid,
    params = {},
    options = {},
  }: {
    uuid: string;
    params?: RemoteFindParams;
    options?: { findVisits?: boolean };
  }): Promise<Row & { visits?: Row[] }> {
    const plan = await super.findOneRemoteP({ uuid, params });
    if (!options.findVisits) return plan;
    const visits = await this.storeVisits.findRemoteP({ query: all(equal('visit_plan_id', 'integer', plan['id'])) });
    return { ...plan, visits };
  }

  override syncToRemoteP(uuid: string, plan: Writable<VisitPlan>): Promise<VisitPlan> {
    return super.syncToRemoteP(uuid, plan, this.copyBackFields);
  }

  /** The visits go with their plan. */
  override async deleteP(data: OneOrMany<Writable<VisitPlan>>): Promise<OneOrMany<VisitPlan> | undefined> {
    for (const { uuid } of asList(data)) await this.storeVisits.deleteP(await this.findVisits(uuid!));
    return super.deleteP(data);
  }

  // Lists

  async findVisitPlans(
    { endsAfter, endsBefore }: { endsAfter?: ConfigType; endsBefore?: ConfigType },
    { searchQuery, orderBy, filterBy }: VisitPlanListOptions = {},
  ): Promise<WithJoined<VisitPlan, 'owner', { fullname: string }>[]> {
    const signedIn = await this.getAuthenticatedUserP();
    const query = allOf(
      live(),
      ...(endsAfter ? [where('end_date', '>=', localDate(endsAfter))] : []),
      ...(endsBefore ? [where('end_date', '<=', localDate(endsBefore))] : []),
      ...(searchQuery ? [where('name', 'LIKE', `%${searchQuery}%`)] : []),
      ...(filterBy ? [filterBy] : []),
      // Drafts are their owner's business until he asks for approval; he finds his own, also when he approves others.
      ...(signedIn?.hasPermissions(['visit_plan_approval_brisco_app'])
        ? [anyOf(where('approval_status_id', '!=', VisitPlanApprovalStatus.DRAFT), is('owner_id', signedIn.id!))]
        : []),
    );
    return this.findLocalWhereP({ ...query, orderBy: orderBy?.query }, [user('owner', 'owner_id')]) as never;
  }

  // Planning figures

  countNumberOfVisitsByPlan({ uuid }: Plan): Promise<number> {
    return this.storeVisits.countWhereP(visitsOf(uuid, WITH_EVENT), [calendarEvent]);
  }

  /** The same for a list of plans, by their uuid; plans without visits are missing. */
  async countNumberOfVisitsByPlans(plans: Pick<VisitPlan, 'uuid'>[]): Promise<Map<string, number>> {
    const rows: { uuid: string; visits: number }[] = await this.connection.query(
      `SELECT visit.visit_plan_uuid AS uuid, COUNT(DISTINCT visit.uuid) AS visits FROM visits visit
       INNER JOIN calendar_events event ON event.eventable_uuid = visit.uuid AND event.id IS NOT NULL
       WHERE visit.deleted_at IS NULL AND visit.visit_plan_uuid IN (SELECT value FROM json_each(?))
       GROUP BY visit.visit_plan_uuid`,
      [JSON.stringify(plans.map(({ uuid }) => uuid))],
    );
    return new Map(rows.map(({ uuid, visits }) => [uuid, visits]));
  }

  countNumberOfProspectVisitsByPlan({ uuid }: Plan): Promise<number> {
    return this.storeVisits.countWhereP(visitsOf(uuid, is('account.is_prospect', 1)), [liveAccount()]);
  }

  countNumberOfVisitsInPlanByAccount({ visitPlanUuid, accountId }: AccountInPlan): Promise<number> {
    return this.storeVisits.countWhereP(visitsOf(visitPlanUuid, is('account_id', accountId)));
  }

  async countNumberOfEngagementVisitsByPlan(plan: Plan): Promise<number> {
    const visits = await this.storeVisits.findLocalWhereP(visitsOf(plan.uuid, WITH_EVENT), [calendarEvent]);
    return countTargetVisits(await this.findTargetAccounts(plan, visits), visits);
  }

  async countNumberOfCompletedEngagementVisitsByPlan(plan: Plan): Promise<number> {
    const visits = await this.findVisits(plan.uuid, COMPLETED);
    return countTargetVisits(await this.findTargetAccounts(plan, visits), visits);
  }

  async countNumberOfUnplannedAccountsByPlan(plan: Plan): Promise<number> {
    return countAccountsBelowTarget(await this.findTargetAccounts(plan), await this.findVisits(plan.uuid));
  }

  async countAdheranceVisitPlan({ uuid }: Plan): Promise<number> {
    const visits = await this.storeVisits.findLocalWhereP(visitsOf(uuid, COMPLETED), [calendarEvent]);
    return (visits as WithJoined<Visit, 'calendar_event', { original_start: string }>[]).filter(isOnPlannedDay).length;
  }

  /** What the assortment plans of the plan's month expect the account to buy. */
  async getAccountSalesPlanByVisitPlan({ visitPlanUuid, accountId }: AccountInPlan): Promise<number> {
    const [{ total }] = await this.connection.query(
      `SELECT COALESCE(SUM(assortment.total_value), 0) AS total FROM visit_plans plan
       INNER JOIN assortment_plans assortment ON assortment.month = plan.month + ? AND assortment.year = plan.year
       WHERE plan.uuid = ? AND assortment.account_id = ? AND assortment.deleted_at IS NULL`,
      [FIRST_MONTH_ID - 1, visitPlanUuid, accountId],
    );
    return total;
  }

  // Dashboard

  getDashboardDataEndpointUrl(): string {
    return this.apiUrl(this.dashBoardModelApiPath);
  }

  async getDashboardData(): Promise<VisitPlanDashboardRow[] | null> {
    const url = this.getDashboardDataEndpointUrl();
    return (await this.read<VisitPlanDashboardRow[]>(headers => this.httpNative.get(url, {}, headers))) || null;
  }

  private findVisits(planUuid: string, ...rules: Rule[]): Promise<Visit[]> {
    return this.storeVisits.findLocalWhereP(visitsOf(planUuid, ...rules));
  }

  /** Of all accounts, or of those that the visits go to: there may be thousands. */
  private findTargetAccounts(
    { owner_id, created_by_id }: Plan,
    visits?: Pick<Visit, 'account_id'>[],
  ): Promise<Pick<Account, 'id' | 'engagement_target'>[]> {
    const visited = visits ? 'id IN (SELECT value FROM json_each(?)) AND ' : '';
    return this.connection.query(
      `SELECT id, engagement_target FROM accounts
       WHERE ${visited}owner_id = ? AND engagement_target > 0 AND deleted_at IS NULL`,
      [...(visits ? [JSON.stringify(visits.map(({ account_id }) => account_id))] : []), owner_id || created_by_id],
    );
  }
}
