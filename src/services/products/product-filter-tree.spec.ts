/*
 * Tests building a filter tree and walking it, each time from root 1; filters 8 and 9 belong to
 * another root and must stay out.
 */
import { buildFilterTree, filtersBelow } from './product-filter-tree';

const tree = (...filters: [id: number, parent_id: number | null][]) =>
  buildFilterTree(
    1,
    filters.map(([id, parent_id]) => ({ id, parent_id })),
  );

// In the second case the walk takes 1, then its last child 3 with 5 below it, and only then 2 and
// 4.
test.each([
  ['a root alone', tree([1, null], [9, null]), [1], { 1: [1] }],
  [
    'two levels, the last child first',
    tree([1, null], [2, 1], [4, 2], [3, 1], [5, 3], [9, null], [8, 9]),
    [1, 3, 5, 2, 4],
    { 1: [1], 2: [1, 2], 3: [1, 3], 4: [1, 2, 4], 5: [1, 3, 5] },
  ],
  ['filters below each other', tree([1, 2], [2, 1]), [1, 2], { 1: [1], 2: [1, 2] }],
])('%s', (_name, { graph, parentPaths }, below, paths) => {
  expect(filtersBelow(1, graph)).toEqual(below);
  expect(Object.fromEntries(parentPaths)).toEqual(paths);
});
