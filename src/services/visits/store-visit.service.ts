import { Injectable } from '@angular/core';
import dayjs from 'dayjs';
import { DATE_FORMAT, DATETIME_FORMAT, localNow } from '../../core/dates';
import type { Account } from '../../data/entities/accounts';
import { NOT_YET, type Visit, type VisitPlan, VisitPlanApprovalStatus, VisitStatus } from '../../data/entities/visits';
import type { RemoteFindParams } from '../../data/remote-params';
import type { OrderBy, RuleGroup } from '../../data/sql/rule-query';
import { allOf, among, anyOf, is, live, where } from '../../data/sql/rules';
import { all, changedSince, equal } from '../../sync/remote-queries';
import { uniqueBy } from '../common/included';
import { calendarEvent, liveAccount, mainAddress, mainContact, user } from '../common/joins';
import { isOnDays, startsNear, type VisitWithEvent } from './event-window';
import { VisitService } from './visit.service';

type Plan = Pick<VisitPlan, 'uuid' | 'start_date' | 'end_date'>;

const PLAN_JOINS = [calendarEvent, liveAccount(), user('owner', 'owner_id'), mainContact(), mainAddress('account.id')];
const BY_PLACE = { sort: 'sort_order', order: 'ASC' } as const;
const LATEST_FIRST = { sort: 'calendar_event.end', order: 'DESC' } as const;

/** Visits that ended in the last year; the query joins their calendar events. */
export const completedInLastYear = (accountId: number): RuleGroup =>
  allOf(
    live(),
    is('status_id', VisitStatus.COMPLETED),
    is('account_id', accountId),
    where('calendar_event.end', '>=', dayjs(Date.now()).subtract(1, 'year').format(DATETIME_FORMAT)),
  );

/** Plans write noon for the day, wherever that is: no time to convert. */
const isAtNoon = ({ calendar_event_start: start, calendar_event_end: end }: VisitWithEvent): boolean =>
  start.endsWith('12:00:00') && !!end?.endsWith('13:00:00');

/** The visits in visit plans. */
@Injectable({ providedIn: 'root' })
export class StoreVisitService extends VisitService {
  override readonly modelStorageKey = 'store-visits';
  override readonly apiIncludes: string[] = [];

  override getMobileApiPath(): string {
    return 'mobile-app/store-visits';
  }

  override async getRemoteParams(since: string): Promise<RemoteFindParams> {
    return { limit: 500, query: changedSince(since) };
  }

  override async getLocalRules(): Promise<RuleGroup> {
    return allOf(where('visit_plan_uuid', '!=', null));
  }

  /** The visit as it is on the server by now. */
  async fetchOne(id: number): Promise<Visit | undefined> {
    const [visit] = await this.storeFromServer(await this.findRemoteP({ query: all(equal('id', 'integer', id)) }));
    return visit;
  }

  /** Visits of store plans take place at noon of their day. */
  findLocalByVisitPlanBetween(plan: Pick<VisitPlan, 'uuid'>, first: string, last: string): Promise<VisitWithEvent[]> {
    const days = allOf(
      is('visit_plan_uuid', plan.uuid),
      where('calendar_event.start', '>=', `${first} 12:00:00`),
      where('calendar_event.start', '<=', `${last} 12:00:00`),
      live(),
    );
    return this.findPlanned(days);
  }

  findLocalByVisitPlan(plan: Plan, first?: string, last?: string): Promise<VisitWithEvent[]> {
    if (first) return this.findLocalByVisitPlanBetween(plan, first, last ?? first);
    return this.findLocalByVisitPlanBetween(plan, plan.start_date!, plan.end_date!);
  }

  async findLocalDayByVisitPlan({
    visitPlan,
    date,
  }: {
    visitPlan: Pick<VisitPlan, 'uuid'>;
    date: string;
  }): Promise<VisitWithEvent[]> {
    const near = await this.findPlanned(allOf(is('visit_plan_uuid', visitPlan.uuid), startsNear(date, date), live()));
    return near.filter(isOnDays(date, date));
  }

  /** What everybody does on a day, as far as it is planned and not refused. */
  async findLocalByDate(day: string): Promise<VisitWithEvent[]> {
    const planned = allOf(
      startsNear(day, day),
      where('status_id', '!=', VisitStatus.DRAFT),
      where('visit_plan.approval_status_id', '!=', VisitPlanApprovalStatus.REJECTED),
      live(),
    );
    const plan = { table: 'visit_plans', alias: 'visit_plan', property: 'uuid', joinProperty: 'visit_plan_uuid' };
    const isOnDay = isOnDays(day, day);
    return (await this.findPlanned(planned, [...PLAN_JOINS, plan])).filter(visit =>
      isAtNoon(visit) ? visit.calendar_event_start.startsWith(day) : isOnDay(visit),
    );
  }

  async findLastPlannedByAccount(accountId: number): Promise<VisitWithEvent | null> {
    const statuses = [VisitStatus.COMPLETED, VisitStatus.PLANNED, VisitStatus.IN_PROGRESS];
    const query = allOf(live(), among('status_id', statuses), is('account_id', accountId));
    const [last] = await this.findLocalWhereP({ ...query, orderBy: LATEST_FIRST, limit: 1 }, [calendarEvent]);
    return (last as VisitWithEvent | undefined) ?? null;
  }

  /** End of the last completed visit, as stored, of each account that has one. */
  async findLatestByAccounts(accountIds: (number | null | undefined)[]): Promise<Map<number, string | null>> {
    const rows: { account_id: number; end: string | null }[] = await this.connection.query(
      `SELECT latest.account_id, event."end" FROM (
         SELECT account_id, uuid, MAX(checkout_datetime) FROM visits
         WHERE account_id IN (SELECT value FROM json_each(?)) AND +status_id = ? AND deleted_at IS NULL
           AND checkout_datetime NOT IN (SELECT value FROM json_each(?))
         GROUP BY account_id) latest
       LEFT JOIN calendar_events event ON event.eventable_uuid = latest.uuid`,
      [JSON.stringify(accountIds), VisitStatus.COMPLETED, JSON.stringify(NOT_YET)],
    );
    return new Map(rows.map(({ account_id, end }) => [account_id, end]));
  }

  /** `column` holds the account's server id: `id` in rows of accounts, `account_id` in those of visits. */
  async addLastVisits<T extends object>(
    rows: T[],
    column: 'id' | 'account_id' = 'id',
  ): Promise<(T & { last_visit?: string })[]> {
    const idOf = (row: T) => (row as Partial<Record<typeof column, number | null>>)[column];
    const ends = await this.findLatestByAccounts(rows.map(idOf));
    return rows.map(row => Object.assign(row, { last_visit: ends.get(idOf(row)!)?.slice(0, 10) }));
  }

  countLatestByAccount(accountId: number): Promise<number> {
    return this.countWhereP(completedInLastYear(accountId), [calendarEvent]);
  }

  findLatestsByAccount(accountId: number): Promise<VisitWithEvent[]> {
    const query = { ...completedInLastYear(accountId), orderBy: LATEST_FIRST };
    return this.findLocalWhereP(query, [calendarEvent]) as Promise<VisitWithEvent[]>;
  }

  /** The owner was not there in the last 30 days and has no visit ahead. */
  async isUnvisitedAccount({ id, owner_id }: Pick<Account, 'id' | 'owner_id'>): Promise<boolean> {
    const ofOwner = [live(), is('account_id', id), is('owner_id', owner_id)];
    const recently = dayjs(Date.now()).startOf('day').subtract(30, 'day').format(DATETIME_FORMAT);
    if (await this.countWhereP(allOf(...ofOwner, where('checkin_datetime', '>=', recently)))) return false;
    const coming = allOf(...ofOwner, where('calendar_event.start', '>=', localNow()));
    const event = { ...calendarEvent, property: 'eventable_id', joinProperty: 'id' };
    return !(await this.countWhereP(coming, [event]));
  }

  /** Visits of the last week that were begun and never ended, whatever they lack. */
  findLeftOpen(today: string): Promise<VisitWithEvent[]> {
    const first = dayjs(today).subtract(1, 'week').format(DATE_FORMAT);
    const begun = allOf(
      live(),
      where('visit_plan_uuid', '!=', null),
      is('status_id', VisitStatus.IN_PROGRESS),
      where('calendar_event.start', '>=', `${first} 12:00:00`),
      where('calendar_event.start', '<=', `${today} 12:00:00`),
      anyOf(is('checkout_datetime', null), among('checkout_datetime', NOT_YET)),
    );
    return this.findPlanned(begun, PLAN_JOINS, { sort: 'calendar_event.start', order: 'ASC' });
  }

  /** An account with two main contacts or addresses gives its visit twice. */
  private async findPlanned(
    query: RuleGroup,
    joins = PLAN_JOINS,
    orderBy: OrderBy = BY_PLACE,
  ): Promise<VisitWithEvent[]> {
    return uniqueBy((await this.findLocalWhereP({ ...query, orderBy }, joins)) as VisitWithEvent[], 'uuid');
  }
}
