import { Injectable, inject } from '@angular/core';
import { AccountProductCluster } from '../../data/entities/links';
import type { ProductCluster } from '../../data/entities/orders';
import type { RemoteFindParams } from '../../data/remote-params';
import { allOf, among } from '../../data/sql/rules';
import { RemoteModelService } from '../../sync/remote-model.service';
import { changedSince } from '../../sync/remote-queries';
import { AccountService } from '../accounts/account.service';
import { clustersOf } from './product-cluster-data';
import { ProductClusterService } from './product-cluster.service';

/** Which product clusters a store had at a visit. */
@Injectable({ providedIn: 'root' })
export class AccountProductClusterService extends RemoteModelService<AccountProductCluster> {
  readonly modelType = AccountProductCluster;
  readonly tableAlias = 'account_product_clusters';
  readonly modelApiPath = 'account-product-clusters';
  override readonly modelStorageKey = 'account-product-clusters';
  private readonly accountService = inject(AccountService);
  private readonly productClusterService = inject(ProductClusterService);

  override getRemoteParams(since: string): RemoteFindParams {
    return { query: changedSince(since), appends: ['false'], limit: 1000 };
  }

  /** The clusters to look for at the account. */
  async getAccountProductClusters(accountId: number): Promise<ProductCluster[]> {
    const account = await this.accountService.findOneLocalP({ id: accountId });
    if (!account) return [];
    const names = clustersOf(account.region_of_sales_id, account.specifier_local_segmentation_three_id);
    const stored = await this.productClusterService.findLocalWhereP({
      ...allOf(among('name', names)),
      orderBy: { sort: 'id' },
    });
    return names.map(name => stored.find(cluster => cluster.name === name)).filter(cluster => cluster !== undefined);
  }
}
