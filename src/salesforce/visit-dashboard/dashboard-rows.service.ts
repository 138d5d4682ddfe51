/*
 * Stores a user's dashboard rows and the time of their download under two keys, and tells when
 * they are too old. `read` and `download` give the same shape, so a caller can show stored rows
 * first and swap in newer ones.
 */
import { inject, Injectable } from '@angular/core';
import dayjs from 'dayjs';
import { localNow } from '../../core/dates';
import { parseJson } from '../../core/json';
import { userKey } from '../../core/signed-in-user';
import { KeyValueStorage } from '../../platform/key-value-storage';
import { type VisitPlanDashboardRow, VisitPlanService } from '../../services/visits/visit-plan.service';

export interface DashboardRows {
  rows: VisitPlanDashboardRow[];
  /** In the device's time. */
  fetchedAt: string;
}

const [DATA, FETCHED_AT] = ['data', 'latestSyncDate'].map(name => `dashboard.${name}`) as [string, string];
const FRESH_HOURS = 2;

/**
 * The `true` keeps fractions: 2 hours and 6 minutes is 2.1 and outdated, while exactly 2 is not.
 */
export const isOutdated = ({ fetchedAt }: DashboardRows): boolean =>
  dayjs(localNow()).diff(fetchedAt, 'hour', true) > FRESH_HOURS;

/** The figures that the back end has counted, kept on the device between downloads. */
@Injectable({ providedIn: 'root' })
export class DashboardRowsService {
  private readonly storage = inject(KeyValueStorage);
  private readonly visitPlanService = inject(VisitPlanService);

  async read(username: string): Promise<DashboardRows | null> {
    const [rows, fetchedAt] = await Promise.all(
      [DATA, FETCHED_AT].map(name => this.storage.get<string>(userKey(username, name))),
    );
    // One value without the other counts as nothing stored.
    return rows && fetchedAt ? { rows: parseJson(rows, []), fetchedAt } : null;
  }

  async download(username: string): Promise<DashboardRows | null> {
    const rows = await this.visitPlanService.getDashboardData();
    if (!rows) return null;
    const fetchedAt = localNow();
    // Rows go first: if the second write fails, new rows carry the older time and are merely
    // downloaded again sooner.
    await this.storage.set(userKey(username, DATA), JSON.stringify(rows));
    await this.storage.set(userKey(username, FETCHED_AT), fetchedAt);
    return { rows, fetchedAt };
  }
}
