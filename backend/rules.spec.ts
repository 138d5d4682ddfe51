/*
 * Runs compiled rule queries against a real `Store` filled with a few linked records, so the
 * generated SQL is tested by what it finds. `matching` compiles a query, runs it and joins the
 * uuids of the hits into one string for comparison. The store is filled once and the tests only
 * read it, so they don't depend on each other's order.
 */
import type { RuleGroup } from './rules.ts';
import { RuleCompiler } from './rules.ts';
import { Store } from './store.ts';

const store = new Store();
// Together with the products this forms the path `product.owner.country_id`: row `a` leads to
// product 10, user 1 and country 152, row `b` to product 11, user 2 and country 21. Row `c` has no
// product and so never matches the path.
store.put('users', { uuid: 'u1', id: 1, country_id: 152 }, { uuid: 'u2', id: 2, country_id: 21 });
store.put('products', { uuid: 'p1', id: 10, owner_id: 1 }, { uuid: 'p2', id: 11, owner_id: 2 });
// The values differ in type on purpose of the cases below: `amount` is a number or text, and
// `note` is null in `a`, missing in `b` and set in `c`.
store.put(
  'product-product-colors',
  { uuid: 'a', id: 1, product_id: 10, name: 'Red', amount: 5, active: true, note: null, day: '2024-03-05 10:00:00' },
  { uuid: 'b', id: 2, product_id: 11, name: "O'Neil", amount: '12', active: false, day: '2024-03-06 10:00:00' },
  { uuid: 'c', id: 3, product_id: null, name: 'Blue', amount: 7.5, note: 'x', day: '2024-04-01 00:00:00' },
);
store.put('surveys', { uuid: 's1', id: 1 }, { uuid: 's2', id: 2 });
// Visit 8 is deleted, yet its link to survey 2 still stands.
store.put('visits', { uuid: 'v1', id: 7 }, { uuid: 'v2', id: 8, deleted_at: '2024-01-01 00:00:00' });
store.put('visit-surveys', { uuid: 'l1', survey_id: 1, visit_id: 7 }, { uuid: 'l2', survey_id: 2, visit_id: 8 });

/**
 * With one-letter uuids `ac` means that rows `a` and `c` matched; an empty string means no match.
 */
function matching(resource: string, query: RuleGroup): string {
  const compiler = new RuleCompiler(store);
  const condition = compiler.group(resource, query);
  return store
    .rows(resource, condition, ...compiler.params)
    .map(row => row.uuid)
    .join('');
}

const rule = (field: string, operator: string, value?: unknown) => ({ field, operator, value });
const and = (...rules: RuleGroup['rules']): RuleGroup => ({ condition: 'AND', rules });
const or = (...rules: RuleGroup['rules']): RuleGroup => ({ condition: 'OR', rules });

describe('rule queries', () => {
  // Each entry holds a title, a query and the expected uuids. In the nested groups, id 1 brings
  // `a`, and an id above 1 with amount 7.5 brings `c`.
  it.each<[string, RuleGroup, string]>([
    ['no rules', and(), 'abc'],
    ['equal', and(rule('amount', 'equal', 5)), 'a'],
    ['a number sent as text', and(rule('amount', 'equal', '5')), 'a'],
    ['a text that is a number', and(rule('amount', 'equal', 12)), 'b'],
    ['a quote in a value', and(rule('name', 'equal', "O'Neil")), 'b'],
    ['a flag', and(rule('active', 'equal', 1)), 'a'],
    ['equal null, stored or missing', and(rule('note', 'equal', null)), 'ab'],
    ['not equal null', and(rule('note', 'not_equal', null)), 'c'],
    ['not equal', and(rule('name', 'not_equal', 'Red')), 'bc'],
    ['in', and(rule('id', 'in', [1, '3', 99])), 'ac'],
    ['in on a column of its own', and(rule('amount', 'in', ['5', 12])), 'ab'],
    ['in nothing', and(rule('id', 'in', [])), ''],
    ['not in', and(rule('id', 'not_in', [1, 3])), 'b'],
    ['not in nothing', and(rule('id', 'not_in', [])), 'abc'],
    ['greater or equal', and(rule('day', 'greater_or_equal', '2024-03-06 10:00:00')), 'bc'],
    ['less', and(rule('amount', 'less', 7.5)), 'a'],
    ['less or equal', and(rule('amount', 'less_or_equal', 7.5)), 'ac'],
    ['greater', and(rule('amount', 'greater', 7.5)), 'b'],
    ['groups in groups', or(rule('id', 'equal', 1), and(rule('id', 'greater', 1), rule('amount', 'equal', 7.5))), 'ac'],
    ['a path of relations', and(rule('product.owner.country_id', 'equal', 152)), 'a'],
    ['a path beside a plain rule', and(rule('id', 'less', 3), rule('product.owner.country_id', 'in', [21, 152])), 'ab'],
  ])('%s', (_name, query, uuids) => {
    expect(matching('product-product-colors', query)).toBe(uuids);
  });

  it('follows links of many to many, but not to deleted records', () => {
    // Both visits are asked for, but survey 2 hangs on the deleted one.
    expect(matching('surveys', and(rule('visits.id', 'in', ['7', '8'])))).toBe('s1');
  });

  // The first two fail the pattern for column names, the third names no known relation, the fourth
  // no known operator.
  it.each([
    rule('name" OR 1=1 --', 'equal', 1),
    rule("name') --", 'equal', 1),
    rule('nothing.id', 'equal', 1),
    rule('name', 'sounds_like', 'x'),
  ])('refuses $field $operator', wrong => {
    expect(() => matching('product-product-colors', and(wrong))).toThrow(/^Unknown/);
  });
});
