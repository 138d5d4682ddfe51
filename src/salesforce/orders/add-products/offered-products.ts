import type { ProductFilter } from '../../../data/entities/orders';
import type { ProductFilterTree } from '../../../services/products/product-filter-tree';

export interface ProductSets {
  /** Found by term, filters, colour and kind of store. */
  matching: number[];
  /** Set while their switch is on. */
  recent?: number[];
  unfiltered?: number[];
}

/** The products that may be listed. Without a colour the switches look at all products. */
export function offeredIds({ matching, recent, unfiltered }: ProductSets, isColorChosen: boolean): number[] {
  const switched = [recent, unfiltered].filter(ids => ids !== undefined);
  const [first, ...others] = isColorChosen || !switched.length ? [matching, ...switched] : switched;
  const sets = others.map(ids => new Set(ids));
  return first.filter(id => sets.every(set => set.has(id)));
}

/** The filters that lead on to a matching product; all of them where no product has any. */
export function leadingFilters<F extends Pick<ProductFilter, 'id'>>(
  filters: F[],
  matching: number[],
  trees: Pick<ProductFilterTree, 'parentPaths'>[],
): F[] {
  const leading = new Set(matching.flatMap(id => trees.flatMap(tree => tree.parentPaths.get(id) ?? [])));
  return leading.size ? filters.filter(({ id }) => leading.has(id!)) : filters;
}
