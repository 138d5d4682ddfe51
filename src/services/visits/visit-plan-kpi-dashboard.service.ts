import { Injectable, inject } from '@angular/core';
import dayjs from 'dayjs';
import { DATETIME_FORMAT } from '../../core/dates';
import { DatabaseService } from '../../data/database.service';
import { VisitStatus } from '../../data/entities/visits';

/** The months of the current year, as the date library counts them. */
export enum DashboardMonth {
  JAN,
  FEV,
  MAR,
  ABR,
  MAI,
  JUN,
  JUL,
  AGO,
  SET,
  OUT,
  NOV,
  DEZ,
  CURRENT = 100,
}

export interface EngagementAdherence {
  executed: number;
  target: number;
}

const VISITS = 'visits visit INNER JOIN calendar_events event ON event.eventable_id = visit.id';
const OWNERS = '(SELECT value FROM json_each(?))';

/** Figures of visits, from what the device knows. */
@Injectable({ providedIn: 'root' })
export class VisitPlanKPIDashboardService {
  private readonly database = inject(DatabaseService);

  /** Accounts where nobody was in the last 30 days and no visit is ahead. */
  async getUnvisitAccountsNumber({ userIds = [] }: { userIds?: number[] } = {}): Promise<number> {
    const now = dayjs(Date.now());
    const [from, to] = [now.subtract(30, 'day').startOf('day'), now.endOf('day')].map(time =>
      time.format(DATETIME_FORMAT),
    );
    const { COMPLETED, IN_PROGRESS, PLANNED } = VisitStatus;
    const owners = JSON.stringify(userIds);
    const [{ total }] = await this.database.getConnection().query(
      `SELECT COUNT(*) AS total FROM accounts WHERE deleted_at IS NULL AND owner_id IN ${OWNERS} AND id NOT IN (
         SELECT visit.account_id FROM ${VISITS}
         WHERE visit.deleted_at IS NULL AND visit.account_id IS NOT NULL AND visit.owner_id IN ${OWNERS}
           AND (visit.status_id IN (${COMPLETED}, ${IN_PROGRESS}) AND event.start BETWEEN ? AND ?
             OR visit.status_id = ${PLANNED} AND event.start > ?))`,
      [owners, owners, from, to, to],
    );
    return total;
  }

  /** Completed visits of the month that serve the targets of its accounts, and the sum of these targets. */
  async getAdherenceToTheEngagementStrategyData({
    userIds = [],
    month = DashboardMonth.CURRENT,
  }: { userIds?: number[]; month?: DashboardMonth } = {}): Promise<EngagementAdherence> {
    const today = dayjs(Date.now());
    const day = month === DashboardMonth.CURRENT ? today : today.startOf('month').month(month);
    const bounds = [day.startOf('month'), day.endOf('month')].map(time => time.format(DATETIME_FORMAT));
    const [figures] = await this.database.getConnection().query(
      `SELECT COALESCE(SUM(MIN(done, target)), 0) AS executed, COALESCE(SUM(target), 0) AS target FROM (
         SELECT account.engagement_target AS target, SUM(visit.status_id = ${VisitStatus.COMPLETED}) AS done
         FROM ${VISITS} INNER JOIN accounts account ON account.id = visit.account_id
         WHERE event.start BETWEEN ? AND ? AND visit.owner_id IN ${OWNERS}
           AND account.is_prospect = 0 AND account.engagement_target > 0
         GROUP BY visit.account_id)`,
      [...bounds, JSON.stringify(userIds)],
    );
    return figures;
  }
}
