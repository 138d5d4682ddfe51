/*
 * Keeps the links between products and colours and reads them in both directions, as bare ids or
 * as link rows. The readers leave out links marked as deleted.
 */
import { Injectable } from '@angular/core';
import { ProductProductColor } from '../../data/entities/orders';
import type { RemoteFindParams } from '../../data/remote-params';
import { ValidityModelService } from '../../sync/validity-model.service';
import { related } from '../common/joins';
import { allOf, among, live } from '../../data/sql/rules';
import { ofOwnersCountry } from './country-queries';

/** The colours in which a product is made. */
@Injectable({ providedIn: 'root' })
export class ProductProductColorService extends ValidityModelService<ProductProductColor> {
  readonly modelType = ProductProductColor;
  readonly tableAlias = 'product_product_color';
  readonly modelApiPath = 'product-product-colors';
  override readonly modelStorageKey = 'product-product-color';

  override async getRemoteParams(since: string): Promise<RemoteFindParams> {
    // The country is sought through the linked product, whereas the colours themselves are
    // requested by country directly.
    return ofOwnersCountry('product', 'products', (await this.getAuthenticatedUserP())?.country_id, since);
  }

  async findProductColorIdsByProduct({ productId }: { productId: number }): Promise<number[]> {
    const links = await this.findLocalP({ deleted_at: null, product_id: productId });
    return links.map(link => link.product_color_id);
  }

  /** The same for many products at once. */
  async findProductColorIds(productIds: number[]): Promise<Map<number, number[]>> {
    const links = await this.findLocalWhereP(allOf(live(), among('product_id', productIds)));
    // A product without live links is missing from the map instead of having an empty list, so
    // callers must expect undefined. Links 1–5, 1–6 and 2–5 give 1 with [5, 6] and 2 with [5].
    const byProduct = Map.groupBy(links, link => link.product_id);
    return new Map([...byProduct].map(([id, ofProduct]) => [id, ofProduct.map(link => link.product_color_id)]));
  }

  async findProductIdsByColor({ productColorId }: { productColorId: number }): Promise<number[]> {
    const links = await this.findLocalP({ deleted_at: null, product_color_id: productColorId });
    return links.map(link => link.product_id);
  }

  findProductColorsByProduct({ productId }: { productId: number }): Promise<ProductProductColor[]> {
    // Returns whole link rows and asks for the product to be joined through product_id, where the
    // methods above reduce the links to ids.
    return this.findLocalP({ deleted_at: null, product_id: productId }, [related('products', 'product', 'product_id')]);
  }
}
