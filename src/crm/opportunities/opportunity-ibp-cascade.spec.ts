/*
 * Checks which items the cascade allows below an owner or a category, and that none is out of
 * reach.
 */
import { allowedBelow, OpportunityIbpCascade } from './opportunity-ibp-cascade';

test.each([
  [8920004, ['8930017', '8930018', '8930019', '8930023']],
  [8930008, ['8940044']],
  [8930021, ['8940090', '8940091', '8940111']],
  [8929999, undefined],
  [null, undefined],
])('below %s may be chosen %j', (id, allowed) => expect(allowedBelow(id)).toEqual(allowed));

test('every category and every sub-category can be reached', () => {
  // Keys that are whole numbers come in ascending order, so the first four counts are the owners
  // and the other 23 the categories. Shared items such as 8940111 count once in the set.
  const counts = Object.keys(OpportunityIbpCascade).map(id => allowedBelow(Number(id))!.length);
  expect(counts).toEqual([9, 6, 7, 4, 8, 6, 8, 4, 9, 5, 3, 1, 1, 3, 3, 5, 3, 3, 1, 3, 11, 12, 15, 6, 3, 3, 1]);
  const reached = new Set(Object.keys(OpportunityIbpCascade).flatMap(id => allowedBelow(Number(id))));
  expect(reached.size).toBe(23 + 112);
});
