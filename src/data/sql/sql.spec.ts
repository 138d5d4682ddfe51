import { column, qualify, quoteAliases } from './identifiers';
import { bindNamed, buildColumnMap, buildJoin, buildWhere, type RuleGroup } from './rule-query';

const group = (condition: 'AND' | 'OR', ...rules: RuleGroup['rules']): RuleGroup => ({ condition, rules });

test.each<[string, RuleGroup, string | undefined, unknown[]?]>([
  [
    'nested groups',
    group(
      'AND',
      { property: 'deleted_at', operator: '=', value: null },
      group(
        'OR',
        { property: 'address.city', operator: 'like', value: '%ams%' },
        { property: 'name', operator: 'like', value: "%o'n%" },
      ),
    ),
    '(account.deleted_at IS NULL AND (address.city LIKE ? OR account.name LIKE ?))',
    ['%ams%', "%o'n%"],
  ],
  ['not null', group('AND', { property: 'id', operator: '!=', value: null }), '(account.id IS NOT NULL)'],
  ['a comparison with nothing says nothing', group('AND', { property: 'id', operator: '>', value: null }), undefined],
  [
    'an empty nested group',
    group('AND', group('OR'), { property: 'id', operator: '=', value: 1 }),
    '(account.id = ?)',
    [1],
  ],
  ['in nothing', group('AND', { property: 'id', operator: 'in', value: [0, null] }), '(1 = 0)'],
  ['not in nothing', group('AND', { property: 'id', operator: 'not in', value: [] }), '(1 = 1)'],
  ['a keyword as alias', group('AND', { property: 'order.id', operator: '=', value: 1 }), '("order".id = ?)', [1]],
])('%s', (_name, query, text, values = []) => {
  expect(buildWhere(query, 'account')).toEqual(text ? { text, values } : null);
});

test('a long list is one value', () => {
  const ids = Array.from({ length: 101 }, (_, index) => index + 1);
  const { text, values } = buildWhere(group('AND', { property: 'id', operator: 'in', value: ids }), 'account')!;
  expect(text).toBe('(account.id in (SELECT value FROM json_each(?)))');
  expect(values).toEqual([JSON.stringify(ids.map(String))]);
});

test('column maps, named values and joins', () => {
  expect(buildColumnMap({ deleted_at: null, id: 5 }, 'a')).toEqual({
    text: 'a.deleted_at IS NULL AND a.id = ?',
    values: [5],
  });
  expect(bindNamed("a.x = :one AND strftime('%H:%M', a.t) IN (:...many)", { one: 1, many: [2, 3] })).toEqual({
    text: "a.x = ? AND strftime('%H:%M', a.t) IN (?, ?)",
    values: [1, 2, 3],
  });
  const spec = { table: 'direct_orders', alias: 'order', property: 'uuid', joinProperty: 'direct_order_uuid' };
  const extra = { onExtraQuery: 'order.type_id = :type', onExtraParams: { type: 7 } };
  expect(buildJoin({ ...spec, ...extra }, 'line')).toEqual({
    text: 'LEFT JOIN direct_orders AS "order" ON "order".uuid = line.direct_order_uuid AND "order".type_id = ?',
    values: [7],
  });
  expect(buildJoin({ ...spec, joinProperty: 'account-team.id' }, 'line').text).toContain('= "account-team".id');
});

test('identifiers', () => {
  const columns = new Set(['name', 'created_at', 'submitted_at']);
  expect(qualify('COALESCE(submitted_at, created_at)', 'p', columns)).toBe('COALESCE(p.submitted_at, p.created_at)');
  expect(qualify('address_name,name', 'p', columns)).toBe('address_name,p.name');
  expect(qualify('x.name', 'p', columns)).toBe('x.name');
  expect(quoteAliases('group.deleted_at IS NULL AND a.x = 1')).toBe('"group".deleted_at IS NULL AND a.x = 1');
  expect(column('end', 'calendar_event')).toBe('calendar_event.end');
});
