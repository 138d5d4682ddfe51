import { Injectable, inject } from '@angular/core';
import { formatUtc, parseUtc, utcToday } from '../../core/dates';
import { environment } from '../../core/environment';
import { parseJson } from '../../core/json';
import {
  Product,
  ProductProductColor,
  ProductProductFilter,
  ProductProductGroup,
  ProductStatus,
} from '../../data/entities/orders';
import { asList, type OneOrMany, type Writable } from '../../data/local-model.service';
import type { RemoteFindParams } from '../../data/remote-params';
import { all, changedSince, notEqual } from '../../sync/remote-queries';
import type { Row } from '../../sync/remote-resource';
import { ValidityModelService } from '../../sync/validity-model.service';
import { findDependants, removeRows } from '../common/cascade';
import { AppName, AppStateService } from '../users/app-state.service';
import { PricelistService } from './pricelist.service';
import { type ProductFilterMatch, type ProductSearch, productSearchQuery } from './product-search';

/** Its store type only where the user's products depend on it. */
export interface OrderingAccount {
  id: number | null;
  store_type_id?: number | null;
}

const LINKS = [ProductProductGroup, ProductProductFilter, ProductProductColor];

@Injectable({ providedIn: 'root' })
export class ProductService extends ValidityModelService<Product> {
  readonly modelType = Product;
  readonly tableAlias = 'product';
  readonly modelApiPath = 'products';
  override readonly modelStorageKey = 'products';
  private readonly appState = inject(AppStateService);
  private readonly pricelistService = inject(PricelistService);

  override getMobileApiPath(): string {
    return 'mobile-app/my-products';
  }

  /** The products of a price list that is new to this device may all be older than the last download. */
  override async getRemoteParams(since: string): Promise<RemoteFindParams[]> {
    const { initialDate } = environment.synchronisation;
    // A device that reads all anew may have products that have become inactive since its last download.
    const isFirst = since === initialDate && (await this.getLatestSyncDateP()) !== initialDate;
    const active = isFirst ? [notEqual('status_id', 'integer', ProductStatus.INACTIVE)] : [];
    const pricelists = await this.findWantedPricelists();
    const changes = pricelists.length
      ? await this.changesBelow('pricelist_id', 'integer', pricelists, since)
      : [all(changedSince(since))];
    return changes.map(query => ({ query: all(...query.rules, ...active), appends: ['false'], limit: 1000 }));
  }

  override getRemoteDataP(since: string = environment.synchronisation.initialDate): Promise<Row[]> {
    return super.getRemoteDataP(since);
  }

  /** The first download leaves inactive products out, so only later ones can bring any. */
  override async synchroniseOneWayP(): Promise<void> {
    const wasSynced = await this.checkIsSyncedP();
    await super.synchroniseOneWayP();
    if (wasSynced) await this.deleteInactiveProducts();
  }

  async deleteInactiveProducts(section = 'full-sync'): Promise<void> {
    const inactive = await this.findLocalP({ deleted_at: null, status_id: ProductStatus.INACTIVE });
    if (!inactive.length) return;
    this.slog('debug', { number: inactive.length }, 'Inactive products found. Deleting those.', section);
    await this.deleteLocalP(inactive);
  }

  override async deleteLocalP(data: OneOrMany<Writable<Product>>): Promise<OneOrMany<Product> | undefined> {
    const values = asList(data).map(({ id }) => id);
    const links = await Promise.all(
      LINKS.map(type => findDependants(this.databaseService, { type, column: 'product_id', values })),
    );
    const [groups, filters, colors] = links.map(({ length }) => length);
    this.slog(
      'debug',
      { ids: values, products: values.length, groups, filters, colors },
      'Delete products',
      'delete-local',
    );
    const [deleted] = await Promise.all([
      super.deleteLocalP(data),
      ...LINKS.map((type, at) => removeRows(this.databaseService, type, links[at])),
    ]);
    return deleted;
  }

  /** The products that match, with the filters and colours by which they can be narrowed further. */
  async getProductFilters(search: ProductSearch): Promise<ProductFilterMatch> {
    const { text, values } = productSearchQuery(search);
    const [lists]: Record<keyof ProductFilterMatch, string>[] = await this.connection.query(text, values);
    return {
      productIds: parseJson(lists.productIds, []),
      filterIds: parseJson(lists.filterIds, []),
      colorIds: parseJson(lists.colorIds, []),
    };
  }

  /** What the account ordered in the last three months. */
  getRecentlyOrderedProductIds({ id, store_type_id }: OrderingAccount): Promise<number[]> {
    const today = parseUtc(utcToday());
    const bounds = [today.subtract(3, 'month').startOf('day'), today.endOf('day')].map(formatUtc);
    return this.findOfferedIds(
      `SELECT line.product_id FROM direct_orders direct_order
       INNER JOIN direct_order_products line ON line.direct_order_id = direct_order.id
       WHERE direct_order.account_id = ? AND direct_order.deleted_at IS NULL
         AND direct_order.updated_at BETWEEN ? AND ?`,
      [id, ...bounds],
      store_type_id,
    );
  }

  /** Products that no filter leads to. */
  getUnfilteredProductsIds({ store_type_id }: Pick<OrderingAccount, 'store_type_id'>): Promise<number[]> {
    return this.findOfferedIds(
      'SELECT id FROM products EXCEPT SELECT product_id FROM product_product_filters',
      [],
      store_type_id,
    );
  }

  /** Of these products those that some kind of store is offered, or the given one. */
  private async findOfferedIds(ids: string, values: unknown[], storeTypeId?: number | null): Promise<number[]> {
    const rows: { id: number }[] = await this.connection.query(
      `SELECT DISTINCT product_id AS id FROM product_store_types
       WHERE product_id IN (${ids})${storeTypeId ? ' AND store_type_id = ?' : ''}`,
      [...values, ...(storeTypeId ? [storeTypeId] : [])],
    );
    return rows.map(({ id }) => id);
  }

  async getAllProductGroups(): Promise<number[]> {
    const rows: { id: number }[] = await this.connection.query('SELECT DISTINCT product_group_id AS id FROM products');
    return rows.map(({ id }) => id);
  }

  /** Sales-force users order from one price list; surveys may ask about products of others. None: no restriction. */
  private async findWantedPricelists(): Promise<number[]> {
    if (this.appState.state.appInfo?.name !== AppName.SFA) return [];
    const own = await this.pricelistService.findSalesForcePricelist();
    if (!own) return [];
    const asked: { id: number }[] = await this.connection.query(
      'SELECT DISTINCT pricelist_id AS id FROM survey_questions WHERE pricelist_id IS NOT NULL',
    );
    const coming = await this.pricelistService.findComingSalesForcePricelists();
    return [...new Set([own.id!, ...coming, ...asked.map(({ id }) => id)])];
  }
}
