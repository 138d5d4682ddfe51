/*
 * Keeps the links between products and product filters. The regular request is limited by the
 * country of the filter, while a second one asks only for links of filters stored on the device.
 */
import { Injectable } from '@angular/core';
import { ProductFilter, ProductProductFilter } from '../../data/entities/orders';
import type { RemoteFindParams } from '../../data/remote-params';
import { all, changedSince, isIn } from '../../sync/remote-queries';
import type { Row } from '../../sync/remote-resource';
import { ValidityModelService } from '../../sync/validity-model.service';
import { liveValues } from '../live-values';
import { ofOwnersCountry } from './country-queries';

@Injectable({ providedIn: 'root' })
export class ProductProductFilterService extends ValidityModelService<ProductProductFilter> {
  readonly modelType = ProductProductFilter;
  readonly tableAlias = 'product_product_filter';
  readonly modelApiPath = 'product-product-filters';
  override readonly modelStorageKey = 'product-product-filters';

  override async getRemoteParams(since: string): Promise<RemoteFindParams> {
    return ofOwnersCountry('productFilter', 'product_filters', (await this.getAuthenticatedUserP())?.country_id, since);
  }

  /** The links of the filters that this device knows. */
  async getRemoteProductProductFilters(since?: string): Promise<Row[]> {
    // The filters must have been synchronised before this runs, since their local ids make up the
    // query.
    const filterIds = await liveValues(this.databaseService, ProductFilter, 'id');
    // Without filters there is nothing to ask for, so the server is not called and the result is
    // an empty list.
    if (!filterIds.length) {
      this.slog('debug', {}, 'No product filter found. Skipping ProductProductFilter Sync.');
      return [];
    }
    const query = all(isIn('product_filter_id', 'integer', filterIds), changedSince(since));
    return this.findRemoteP({ query, appends: ['false'], limit: 1000 });
  }
}
