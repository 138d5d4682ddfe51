import { Injectable } from '@angular/core';
import { ProductStoreType } from '../../data/entities/orders';
import type { RemoteFindParams } from '../../data/remote-params';
import { RemoteModelService } from '../../sync/remote-model.service';
import { changedSince } from '../../sync/remote-queries';

@Injectable({ providedIn: 'root' })
export class ProductStoreTypeService extends RemoteModelService<ProductStoreType> {
  readonly modelType = ProductStoreType;
  readonly tableAlias = 'product_store_types';
  readonly modelApiPath = 'product-store-types';
  override readonly modelStorageKey = 'product-store-type';

  override getRemoteParams(since: string): RemoteFindParams {
    return { query: changedSince(since), appends: ['false'], limit: 1000 };
  }
}
