/*
 * Keeps the local copy of the product clusters, fetched by what changed since the given moment,
 * and finds their pictures.
 */
import { Injectable } from '@angular/core';
import { ProductCluster } from '../../data/entities/orders';
import type { RemoteFindParams } from '../../data/remote-params';
import { RemoteModelService } from '../../sync/remote-model.service';
import { changedSince } from '../../sync/remote-queries';
import { clusterImages } from './product-cluster-data';

@Injectable({ providedIn: 'root' })
export class ProductClusterService extends RemoteModelService<ProductCluster> {
  readonly modelType = ProductCluster;
  readonly tableAlias = 'product_clusters';
  readonly modelApiPath = 'product-clusters';
  override readonly modelStorageKey = 'product-clusters';

  override getRemoteParams(since: string): RemoteFindParams {
    return { query: changedSince(since), appends: ['false'], limit: 1000 };
  }

  /**
   * Gives the bare file name without its folder: "Wall Putty" leads to "7.Wall Putty.jpg". The
   * name must match exactly, including case; otherwise the result is undefined.
   */
  getImage(clusterName: string): string | undefined {
    return clusterImages[clusterName];
  }
}
