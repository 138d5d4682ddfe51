import dayjs from 'dayjs';
import type { EntityManager } from 'typeorm';
import { DATE_FORMAT, utcToLocal } from '../../core/dates';
import type { Account } from '../../data/entities/accounts';
import { NOT_YET, VisitStatus } from '../../data/entities/visits';

export type Warning = 'off' | 'all' | 'serious';

export interface VisitFigures {
  /** Visits that took place or are still to come. */
  visits: number;
  /** End of the last of them, as stored. */
  last_end: string | null;
  last_checkout: string | null;
  /** Visits in the plan, on any day. */
  planned: number;
}

export interface PlanFigures {
  warning_serious: boolean;
  warning_normal: boolean;
  last_visit?: string;
  amount_of_planned_visits: number;
  engagement_data?: boolean[];
  sales_plan: number;
}

/** An account with what the choice for a plan's day depends on. */
export type PlanAccount = Account &
  PlanFigures & {
    isSelected: boolean;
    owner_fullname: string | null;
    currency_i18n_key: string | null;
    specifier_local_segmentation_three_i18n_key: string | null;
  };

const NO_VISITS: VisitFigures = { visits: 0, last_end: null, last_checkout: null, planned: 0 };

/** What the visits say about each of the accounts; accounts without any are missing. */
export async function readVisitFigures(
  manager: EntityManager,
  planUuid: string,
  accountIds: (number | null)[],
): Promise<Map<number | null, VisitFigures>> {
  const { COMPLETED, PLANNED, IN_PROGRESS } = VisitStatus;
  const counts = `visit.status_id IN (${COMPLETED}, ${PLANNED}, ${IN_PROGRESS})`;
  const rows: (VisitFigures & { account_id: number })[] = await manager.query(
    `SELECT visit.account_id, SUM(${counts}) AS visits, MAX(CASE WHEN ${counts} THEN event."end" END) AS last_end,
       MAX(CASE WHEN visit.status_id = ${COMPLETED} AND visit.checkout_datetime NOT IN (SELECT value FROM json_each(?))
         THEN visit.checkout_datetime END) AS last_checkout,
       COUNT(DISTINCT CASE WHEN visit.visit_plan_uuid = ? THEN visit.uuid END) AS planned
     FROM visits visit LEFT JOIN calendar_events event ON event.eventable_uuid = visit.uuid
     WHERE visit.deleted_at IS NULL AND visit.account_id IN (SELECT value FROM json_each(?))
     GROUP BY visit.account_id`,
    [JSON.stringify(NOT_YET), planUuid, JSON.stringify(accountIds)],
  );
  return new Map(rows.map(row => [row.account_id, row]));
}

/** How urgent a visit on that day is; accounts that the plan visits anyway need no warning. */
export function visitWarning({ visits, last_end, planned }: VisitFigures, day: string): Exclude<Warning, 'off'> | null {
  if (planned) return null;
  if (!visits) return 'serious';
  if (!last_end) return null;
  const before = (days: number) => dayjs(day).subtract(days, 'day').format(DATE_FORMAT);
  const end = last_end.slice(0, 10);
  if (end <= before(60)) return 'serious';
  return end < before(30) ? 'all' : null;
}

export function planFigures(
  { engagement_target }: Pick<Account, 'engagement_target'>,
  visits: VisitFigures = NO_VISITS,
  day: string,
): Omit<PlanFigures, 'sales_plan'> {
  const warning = visitWarning(visits, day);
  const target = engagement_target ?? 0;
  const { planned, last_checkout } = visits;
  return {
    warning_serious: warning === 'serious',
    warning_normal: warning === 'all',
    amount_of_planned_visits: planned,
    ...(last_checkout ? { last_visit: utcToLocal(last_checkout).slice(0, 10) } : {}),
    ...(target < 5 ? { engagement_data: Array.from({ length: target }, (_, index) => index < planned) } : {}),
  };
}

type Shown = Pick<PlanAccount, 'warning_serious' | 'warning_normal' | 'amount_of_planned_visits' | 'engagement_target'>;

export const isShown = (account: Shown, warning: Warning, onlyUnplanned: boolean): boolean =>
  (warning === 'off' || account.warning_serious || (warning === 'all' && account.warning_normal)) &&
  (!onlyUnplanned || account.amount_of_planned_visits < (account.engagement_target ?? 0));

export interface EngagementBox {
  isTicked: boolean;
  /** Stands for so many visits. */
  count?: number;
}

/** A box for each visit that the account should get; large targets are told in numbers. */
export function engagementBoxes(
  account: Pick<PlanAccount, 'engagement_data' | 'engagement_target' | 'amount_of_planned_visits'>,
): EngagementBox[] {
  if (account.engagement_data) return account.engagement_data.map(isTicked => ({ isTicked }));
  const planned = account.amount_of_planned_visits;
  const left = (account.engagement_target ?? 0) - planned;
  return [
    ...(planned > 0 ? [{ isTicked: true, count: planned }] : []),
    ...(left ? [{ isTicked: false, count: left }] : []),
  ];
}
