/*
 * Keeps the local copy of the product colours, limited to the country of the signed-in user.
 */
import { Injectable } from '@angular/core';
import { ProductColor } from '../../data/entities/orders';
import type { RemoteFindParams } from '../../data/remote-params';
import { ValidityModelService } from '../../sync/validity-model.service';
import { ofCountry } from './country-queries';

@Injectable({ providedIn: 'root' })
export class ProductColorService extends ValidityModelService<ProductColor> {
  readonly modelType = ProductColor;
  readonly tableAlias = 'product_color';
  readonly modelApiPath = 'product-colors';
  override readonly modelStorageKey = 'product-color';

  override async getRemoteParams(since: string): Promise<RemoteFindParams> {
    // The user is read anew on each call, so a changed country counts from the next request.
    // Without a user, the country passed on is undefined.
    return ofCountry((await this.getAuthenticatedUserP())?.country_id, since);
  }
}
