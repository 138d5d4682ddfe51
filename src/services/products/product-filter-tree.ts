import type { ProductFilter } from '../../data/entities/orders';

/** What lies below a root filter, so that screens walk it without queries. */
export interface ProductFilterTree {
  /** Each filter to its children, by name. */
  graph: Map<number, number[]>;
  /** Each filter to the way from the root down to it, both included. */
  parentPaths: Map<number, number[]>;
}

type Node = Pick<ProductFilter, 'id' | 'parent_id'>;

/** The filters come in the order that the children shall have. */
export function buildFilterTree(rootId: number, filters: Node[]): ProductFilterTree {
  const byParent = Map.groupBy(filters, filter => filter.parent_id);
  const tree: ProductFilterTree = { graph: new Map(), parentPaths: new Map() };
  const visit = (id: number, above: number[]) => {
    if (tree.graph.has(id)) return;
    const children = (byParent.get(id) ?? []).map(child => child.id!);
    const path = [...above, id];
    tree.graph.set(id, children);
    tree.parentPaths.set(id, path);
    for (const child of children) visit(child, path);
  };
  visit(rootId, []);
  return tree;
}

/** The filter and all below it, depth first, the last child first. */
export function filtersBelow(filterId: number, graph: ProductFilterTree['graph']): number[] {
  const found = new Set<number>();
  for (const stack = [filterId]; stack.length;) {
    const id = stack.pop()!;
    if (found.has(id)) continue;
    found.add(id);
    stack.push(...(graph.get(id) ?? []));
  }
  return [...found];
}
