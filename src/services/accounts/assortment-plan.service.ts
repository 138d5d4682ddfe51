import { Injectable } from '@angular/core';
import { Account } from '../../data/entities/accounts';
import { AssortmentPlan } from '../../data/entities/tasks';
import type { RemoteFindParams } from '../../data/remote-params';
import { RemoteModelService } from '../../sync/remote-model.service';
import { liveValues } from '../live-values';
import { hasValues } from '../common/has-values';

const JANUARY = 3500001;

/** What an account is expected to buy of one kind of product in a month. */
@Injectable({ providedIn: 'root' })
export class AssortmentPlanService extends RemoteModelService<AssortmentPlan> {
  readonly modelType = AssortmentPlan;
  readonly tableAlias = 'assortment_plan';
  readonly modelApiPath = 'assortment-plans';
  override readonly modelStorageKey = 'assortment-plans';

  override async getRemoteParams(since: string): Promise<RemoteFindParams[]> {
    const ids = await liveValues(this.databaseService, Account, 'id');
    return this.paramsBelow('account_id', 'integer', ids, since, { limit: 200, appends: ['false'] });
  }

  validate(plan: Partial<AssortmentPlan>): boolean {
    return hasValues(plan, 'unit_type_id');
  }

  /** The standard-list id of a month, counted from 0. */
  getMonthId(index: number): number {
    return JANUARY + Math.min(Math.max(index, 0), 11);
  }
}
