/*
 * Keeps the local copy of the links between products and product groups. It adds no queries of its
 * own: it names the model, the table and the server path, and asks for the rows changed since the
 * given moment.
 */
import { Injectable } from '@angular/core';
import { ProductProductGroup } from '../../data/entities/orders';
import type { RemoteFindParams } from '../../data/remote-params';
import { RemoteModelService } from '../../sync/remote-model.service';
import { changedSince } from '../../sync/remote-queries';

@Injectable({ providedIn: 'root' })
export class ProductProductGroupService extends RemoteModelService<ProductProductGroup> {
  readonly modelType = ProductProductGroup;
  readonly tableAlias = 'product_product_group';
  readonly modelApiPath = 'product-product-groups';
  override readonly modelStorageKey = 'product-product-groups';

  override getRemoteParams(since: string): RemoteFindParams {
    return { query: changedSince(since), appends: ['false'], limit: 1000 };
  }
}
