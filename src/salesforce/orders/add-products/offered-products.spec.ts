/*
 * Checks, on plain arrays and maps, how the id sets are intersected and which filters stay on
 * offer.
 */
import { leadingFilters, offeredIds } from './offered-products';

const matching = [1, 2, 3];
test.each([
  [{ matching }, false, [1, 2, 3]],
  [{ matching, recent: [3, 4] }, false, [3, 4]],
  [{ matching, recent: [3, 4], unfiltered: [4, 5] }, false, [4]],
  [{ matching, recent: [3, 4] }, true, [3]],
  [{ matching, recent: [2, 3], unfiltered: [3, 5] }, true, [3]],
])('of %j, with a colour %s, %j are listed', (sets, isColorChosen, ids) => {
  expect(offeredIds(sets, isColorChosen)).toEqual(ids);
});

test('only filters that lead to a matching product are offered, and all when none has any', () => {
  const filters = [{ id: 1 }, { id: 2 }];
  // Id 99 is in neither tree and adds nothing; 6 yields the path [2, 6], of which just 2 is the id
  // of a filter.
  const trees = [{ parentPaths: new Map([[5, [1, 5]]]) }, { parentPaths: new Map([[6, [2, 6]]]) }];
  expect(leadingFilters(filters, [6, 99], trees)).toEqual([{ id: 2 }]);
  expect(leadingFilters(filters, [], trees)).toEqual(filters);
});
