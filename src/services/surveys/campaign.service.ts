import { inject, Injectable } from '@angular/core';
import type { Observable } from 'rxjs';
import { streamOf } from '../../core/streams';
import { Campaign, CampaignStatus, type CampaignTarget, type CampaignVisit } from '../../data/entities/surveys';
import { asList, type OneOrMany, type Writable } from '../../data/local-model.service';
import type { RemoteFindParams } from '../../data/remote-params';
import { allOf, among, is, live } from '../../data/sql/rules';
import { RemoteModelService } from '../../sync/remote-model.service';
import { all, changedSince } from '../../sync/remote-queries';
import { included } from '../common/included';
import { related } from '../common/joins';
import { CampaignTargetService } from './campaign-target.service';
import { CampaignVisitService } from './campaign-visit.service';

export type WithCampaignVisits<T> = T & { visits: CampaignVisit[] };

/** Sales actions of the maker. */
@Injectable({ providedIn: 'root' })
export class CampaignService extends RemoteModelService<Campaign> {
  readonly modelType = Campaign;
  readonly tableAlias = 'campaign';
  readonly modelApiPath = 'campaigns';
  override readonly modelStorageKey = 'campaigns';
  override readonly apiIncludes = ['visits'];

  private readonly campaignTargetService = inject(CampaignTargetService);
  private readonly campaignVisitService = inject(CampaignVisitService);

  override getRemoteParams(since: string): RemoteFindParams {
    return { include: this.apiIncludes, appends: ['false'], query: all(changedSince(since)) };
  }

  getCampaignByUuid(uuid: string): Observable<Campaign | null> {
    return streamOf(this.findOneLocalP({ uuid }));
  }

  getActiveCampaignsByAccount(accountId: number): Observable<WithCampaignVisits<CampaignTarget>[]> {
    return streamOf(this.findActiveCampaigns(accountId));
  }

  attachCampaignVisits(targets: CampaignTarget[]): Observable<WithCampaignVisits<CampaignTarget>[]> {
    return streamOf(this.withVisits(targets));
  }

  getCampaignsByAccountId(accountId: number): Observable<Record<string, unknown>[]> {
    return streamOf(
      this.campaignTargetService.innerJoinP(
        ['campaign_target.*'],
        'campaigns',
        'campaign',
        'campaign_target.campaign_id = campaign.id',
        { targetable_id: accountId, deleted_at: null, 'campaign.deleted_at': null },
        { sort: 'campaign.name' },
      ),
    );
  }

  override async syncIncludesP(data: OneOrMany<Writable<Campaign>>): Promise<OneOrMany<Campaign>> {
    const user = await this.getAuthenticatedUserP();
    const visits = asList(data).flatMap(campaign => included(campaign, 'visits'));
    if (visits.length && user?.hasPermissions(['activities_brisco_app'])) {
      await this.campaignVisitService.storeFromServer(visits);
    }
    return data as OneOrMany<Campaign>;
  }

  private async findActiveCampaigns(accountId: number): Promise<WithCampaignVisits<CampaignTarget>[]> {
    const targets = await this.campaignTargetService.findLocalWhereP(
      allOf(live(), is('targetable_id', accountId), is('campaign.status_id', CampaignStatus.ACTIVE)),
      [related('campaigns', 'campaign', 'campaign_id'), related('accounts', 'account', 'targetable_id')],
    );
    return this.withVisits(targets);
  }

  private async withVisits(targets: CampaignTarget[]): Promise<WithCampaignVisits<CampaignTarget>[]> {
    const value = targets.map(({ campaign_id }) => campaign_id);
    const visits = await this.campaignVisitService.findLocalWhereP(allOf(among('campaign_id', value)));
    const byCampaign = Map.groupBy(visits, ({ campaign_id }) => campaign_id);
    return targets.map(target => Object.assign(target, { visits: byCampaign.get(target.campaign_id) ?? [] }));
  }
}
