import { inject, Injectable } from '@angular/core';
import { forkJoin, type Observable } from 'rxjs';
import { streamOf } from '../../core/streams';
import { Opportunity } from '../../data/entities/links';
import type { StandardListItem } from '../../data/entities/system';
import type { RemoteFindParams } from '../../data/remote-params';
import type { LeftJoinSpec } from '../../data/sql/rule-query';
import { RemoteModelService } from '../../sync/remote-model.service';
import { all, changedSince, equal } from '../../sync/remote-queries';
import type { Row } from '../../sync/remote-resource';
import { related, stdList, user } from '../common/joins';
import { StdListService } from '../standard-lists/std-list.service';

const REQUIRED = [
  'account_id',
  'type_id',
  'planned_closing_date',
  'name',
  'currency_id',
  'estimated_yearly_value',
  'commercial_probability_percentage',
  'ibp_demand_plan_id',
] as const satisfies (keyof Opportunity)[];

const PICKED = [
  'phase',
  'sales_method',
  'market_segment_level_1',
  'currency',
  'volume_unit',
  'ibp_demand_plan',
  'sub_bu_owner',
  'product_category',
  'product_sub_category',
  'function',
  'chemistry',
  'solvent_technology',
  'curing_technology',
  'status',
];

/** Of each joined record only what the screens show. */
export const opportunityJoins: LeftJoinSpec[] = [
  ...PICKED.map(alias => ({ ...stdList(alias, `${alias}_id`), columns: ['value'] })),
  ...['created_by', 'modified_by', 'owner'].map(alias => ({ ...user(alias, `${alias}_id`), columns: ['fullname'] })),
  ...[
    related('accounts', 'account', 'account_id'),
    related('projects', 'project', 'project_id'),
    related('competitors', 'competitor', 'competitor_brand_id'),
    related('accounts', 'originating_lead', 'originating_lead_id'),
  ].map(join => ({ ...join, columns: ['name'] })),
];

/** Possible sales, and risks, on their way to being won or lost. */
@Injectable({ providedIn: 'root' })
export class OpportunityService extends RemoteModelService<Opportunity> {
  readonly modelType = Opportunity;
  readonly tableAlias = 'account_opportunity';
  readonly modelApiPath = 'account-opportunities';
  override readonly modelStorageKey = 'account-opportunities';
  override readonly stepColumns = [
    ...['phase_id', 'commercial_probability_percentage'],
    ...['status_id', 'close_reason_id', 'close_reason', 'lost_to_competitor_id'],
  ];

  private readonly stdListService = inject(StdListService);

  override async getRemoteParams(since: string): Promise<RemoteFindParams> {
    const signedIn = await this.getAuthenticatedUserP();
    return { query: all(equal('owner_id', 'integer', signedIn?.id), changedSince(since)) };
  }

  /** The server takes the competitors as a list. */
  override updateRemoteP(uuid: string, record: Partial<Opportunity>): Promise<Row> {
    return super.updateRemoteP(uuid, { ...record, competitors_ids: this.parseCompetitors(record) });
  }

  validate(opportunity: Partial<Opportunity>): boolean {
    return REQUIRED.every(name => (opportunity[name] ?? null) !== null);
  }

  getOpportunityStdLists(): Observable<
    Record<'SelectionOpportunityType' | 'SelectionOpportunityClassification', StandardListItem[]>
  > {
    return forkJoin({
      SelectionOpportunityType: streamOf(this.stdListService.findLocalStdListP('SelectionOpportunityType')),
      SelectionOpportunityClassification: streamOf(
        this.stdListService.findLocalStdListP('SelectionOpportunityClassification'),
      ),
    });
  }

  findOpportunityByUuidP(uuid: string): Promise<Opportunity | null> {
    return this.findOneLocalP({ uuid }, opportunityJoins);
  }

  private parseCompetitors({ uuid, competitors_ids }: Partial<Opportunity>): unknown {
    if (typeof competitors_ids !== 'string') return competitors_ids;
    try {
      return JSON.parse(competitors_ids);
    } catch {
      this.slog('warn', { uuid, competitors_ids }, 'Unreadable competitors, sending none.', 'update-remote');
      return [];
    }
  }
}
