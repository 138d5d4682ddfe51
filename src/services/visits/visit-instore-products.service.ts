import { Injectable } from '@angular/core';
import { Product } from '../../data/entities/orders';
import { DistributionSurveyItem, PricingSurveyItem } from '../../data/entities/surveys';
import type { RemoteFindParams } from '../../data/remote-params';
import { RemoteModelService } from '../../sync/remote-model.service';
import { liveValues } from '../live-values';

/** The products that in-store surveys ask about. */
@Injectable({ providedIn: 'root' })
export class VisitInstoreProductsService extends RemoteModelService<Product> {
  readonly modelType = Product;
  readonly tableAlias = 'product';
  readonly modelApiPath = 'products';
  override readonly modelStorageKey = 'visit-instore-products';

  override async getRemoteParams(since: string): Promise<RemoteFindParams[]> {
    const distributed = await liveValues(this.databaseService, DistributionSurveyItem, 'product_id');
    const priced = await liveValues(this.databaseService, PricingSurveyItem, 'product_id');
    const ids = [...new Set([...distributed, ...priced])];
    return this.paramsBelow('id', 'integer', ids, since);
  }
}
