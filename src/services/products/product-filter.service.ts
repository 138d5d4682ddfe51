/*
 * Keeps the local copy of the product filters and answers questions about their tree. After each
 * synchronisation a ready-made tree is stored for every root filter, so that screens can fetch it
 * by the root's id and walk it in memory. Other methods read the database directly, for the
 * children of one filter, a freshly built tree or the way up to the root.
 */
import { Injectable } from '@angular/core';
import { userKey } from '../../core/signed-in-user';
import { ProductFilter } from '../../data/entities/orders';
import type { RemoteFindParams } from '../../data/remote-params';
import type { Rule } from '../../data/sql/rule-query';
import { allOf, is, live } from '../../data/sql/rules';
import { ValidityModelService } from '../../sync/validity-model.service';
import { ofCountry } from './country-queries';
import { buildFilterTree, filtersBelow, type ProductFilterTree } from './product-filter-tree';

/** The tree by which representatives narrow the products of an order. */
@Injectable({ providedIn: 'root' })
export class ProductFilterService extends ValidityModelService<ProductFilter> {
  readonly modelType = ProductFilter;
  readonly tableAlias = 'product_filter';
  readonly modelApiPath = 'product-filters';
  override readonly modelStorageKey = 'product-filters';

  override async getRemoteParams(since: string): Promise<RemoteFindParams> {
    return ofCountry((await this.getAuthenticatedUserP())?.country_id, since);
  }

  override async synchroniseOneWayP(): Promise<void> {
    await super.synchroniseOneWayP();
    this.slog('info', {}, 'Creating cache for product filtering');
    // Has to follow the synchronisation, because the trees are built from the rows in the local
    // database; built earlier, they would lack what has just arrived.
    await this.cacheFilterPaths();
  }

  /** Without a parent, the root filters. */
  findFilterChildren(parentId: number | null = null): Promise<ProductFilter[]> {
    return this.findByName(is('parent_id', parentId));
  }

  async findFilterTree({ id }: Pick<ProductFilter, 'id'>): Promise<ProductFilterTree> {
    // Builds the tree from the current rows on each call and works for any filter as the top, not
    // just for a root.
    return buildFilterTree(id!, await this.findByName());
  }

  async cacheFilterPaths(): Promise<void> {
    // One read serves all the roots. Its order by name becomes the order of the children in each
    // tree.
    const filters = await this.findByName();
    for (const { id, parent_id } of filters) {
      if (parent_id === null) await this.storage.set(await this.treeKey(id!), buildFilterTree(id!, filters));
    }
  }

  async getRootFilterMetaData({ filterId }: { filterId: number }): Promise<ProductFilterTree | null> {
    // Trees are stored for root filters only, so the id of a filter further down finds none.
    return this.storage.get<ProductFilterTree>(await this.treeKey(filterId));
  }

  async getFilterTree({ filterId, graph }: Pick<ProductFilterTree, 'graph'> & { filterId: number }): Promise<number[]> {
    return filtersBelow(filterId, graph);
  }

  /** The filter first, its root last. */
  async lookUpFilterPath({ filterId }: { filterId: number | null }): Promise<number[]> {
    // UNION, unlike UNION ALL, drops rows already found, so the recursion ends even if filters are
    // each other's parents. With 4 below 2 and 2 below 1, a start at 4 gives [4, 2, 1]. A null id
    // matches no row and gives an empty path.
    const path: { id: number }[] = await this.connection.query(
      `WITH RECURSIVE path (id, parent_id) AS (
         SELECT id, parent_id FROM product_filters WHERE id = ?
         UNION SELECT above.id, above.parent_id FROM product_filters above JOIN path ON above.id = path.parent_id
       ) SELECT id FROM path`,
      [filterId],
    );
    return path.map(({ id }) => id);
  }

  private findByName(...rules: Rule[]): Promise<ProductFilter[]> {
    return this.findLocalWhereP({ ...allOf(live(), ...rules), orderBy: { sort: 'name', order: 'ASC' } });
  }

  /**
   * The user name is part of the key, so users who share a device do not read each other's trees,
   * which may come from different countries.
   */
  private async treeKey(rootId: number): Promise<string> {
    return userKey((await this.getAuthenticatedUserP())?.username ?? '', `${rootId}`);
  }
}
