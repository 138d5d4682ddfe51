import { Injectable } from '@angular/core';
import type { Observable } from 'rxjs';
import { streamOf } from '../../core/streams';
import { Account } from '../../data/entities/accounts';
import { Campaign, CampaignTarget } from '../../data/entities/surveys';
import { asList, type OneOrMany, type Writable } from '../../data/local-model.service';
import type { RemoteFindParams } from '../../data/remote-params';
import { RemoteModelService } from '../../sync/remote-model.service';
import { all, equal } from '../../sync/remote-queries';
import { liveValues } from '../live-values';
import { included, uniqueBy } from '../common/included';
import { ModelClassName } from '../common/model-classes';
import { storeServerRows } from '../common/server-rows';

/** Which accounts a campaign is for. */
@Injectable({ providedIn: 'root' })
export class CampaignTargetService extends RemoteModelService<CampaignTarget> {
  readonly modelType = CampaignTarget;
  readonly tableAlias = 'campaign_target';
  readonly modelApiPath = 'campaign-targets';
  override readonly modelStorageKey = 'campaign-targets';
  override readonly apiIncludes = ['campaign'];

  override async getRemoteParams(since: string): Promise<RemoteFindParams[]> {
    const accounts = await liveValues(this.databaseService, Account, 'id');
    const changes = await this.changesBelow('targetable_id', 'integer', accounts, since);
    return changes.map(query => ({
      include: this.apiIncludes,
      appends: ['false'],
      query: all(...query.rules, equal('targetable_type', 'string', ModelClassName.ACCOUNT)),
    }));
  }

  insertCampaignTargetRelatedData(targets: Writable<CampaignTarget>[]): Observable<CampaignTarget[]> {
    return streamOf(this.syncIncludesP(targets) as Promise<CampaignTarget[]>);
  }

  override async syncIncludesP(data: OneOrMany<Writable<CampaignTarget>>): Promise<OneOrMany<CampaignTarget>> {
    const campaigns = asList(data).flatMap(target => included<Writable<Campaign>>(target, 'campaign'));
    await storeServerRows(this.databaseService, Campaign, uniqueBy(campaigns, 'uuid'));
    return data as OneOrMany<CampaignTarget>;
  }
}
