import { Injectable } from '@angular/core';
import { Campaign, CampaignProduct } from '../../data/entities/surveys';
import type { RemoteFindParams } from '../../data/remote-params';
import { RemoteModelService } from '../../sync/remote-model.service';
import { all, changedSince, isIn } from '../../sync/remote-queries';
import { liveValues } from '../live-values';

@Injectable({ providedIn: 'root' })
export class CampaignProductService extends RemoteModelService<CampaignProduct> {
  readonly modelType = CampaignProduct;
  readonly tableAlias = 'campaign_product';
  readonly modelApiPath = 'campaign-products';
  override readonly modelStorageKey = 'campaign-products';

  override async getRemoteParams(since: string): Promise<RemoteFindParams> {
    const ids = await liveValues(this.databaseService, Campaign, 'id');
    return { query: all(isIn('campaign_id', 'integer', ids), changedSince(since)) };
  }
}
