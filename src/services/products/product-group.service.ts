/*
 * Keeps the local copy of the product groups, whose parent_id links the price calculation climbs
 * to find rules for a group's ancestors. The request is limited by time of change, not by country.
 */
import { Injectable } from '@angular/core';
import { ProductGroup } from '../../data/entities/orders';
import type { RemoteFindParams } from '../../data/remote-params';
import { changedSince } from '../../sync/remote-queries';
import { ValidityModelService } from '../../sync/validity-model.service';

@Injectable({ providedIn: 'root' })
export class ProductGroupService extends ValidityModelService<ProductGroup> {
  readonly modelType = ProductGroup;
  readonly tableAlias = 'product_group';
  readonly modelApiPath = 'product-groups';
  override readonly modelStorageKey = 'product-groups';

  override getRemoteParams(since: string): RemoteFindParams {
    return { query: changedSince(since), appends: ['false'], limit: 1000 };
  }
}
