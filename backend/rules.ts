/*
 * Compiles nested rule queries, as clients send them, into SQL conditions. `group` joins its parts
 * with AND or OR, `rule` follows a dotted path through the relations, `related` wraps each step in
 * a subquery, and `comparison` ends the path at a column. Names are written into the SQL text
 * after a check or lookup, while values are bound through `params`, so text and parameters have to
 * grow in the same order.
 */
import type { SQLInputValue } from 'node:sqlite';
import { Failure } from './failure.ts';
import { relationsNamed, type Relation } from './relations.ts';
import type { Store } from './store.ts';

export interface Rule {
  field: string;
  operator: string;
  value?: unknown;
}

export interface RuleGroup {
  condition: string;
  rules: (Rule | RuleGroup)[];
}

const comparisons: Record<string, string> = {
  equal: '=',
  not_equal: '<>',
  less: '<',
  less_or_equal: '<=',
  greater: '>',
  greater_or_equal: '>=',
};

/**
 * Anchored at both ends, so quotes, spaces, dots and capitals are refused.
 */
const columnName = /^[a-z][a-z0-9_]*$/;

export function checkColumn(name: string): string {
  if (!columnName.test(name)) throw new Failure(422, `Unknown column "${name}"`);
  return name;
}

/**
 * SQLite has no boolean type, so true and false are bound as 1 and 0.
 */
const sqlValue = (value: unknown): SQLInputValue =>
  typeof value === 'boolean' ? Number(value) : ((value ?? null) as SQLInputValue);

/** Turns rule queries into SQL conditions; values go to `params` in the order of their marks. */
export class RuleCompiler {
  /**
   * Never reset, so a compiler serves one statement; several groups may share it if they appear
   * there in the order of compilation.
   */
  readonly params: SQLInputValue[] = [];
  private readonly store: Store;

  constructor(store: Store) {
    this.store = store;
  }

  group(resource: string, group: RuleGroup | null | undefined): string {
    const rules = group?.rules ?? [];
    if (!Array.isArray(rules)) throw new Failure(422, 'The rules of a query are a list');
    // A condition that always holds lets callers append the result after AND without a special
    // case.
    if (rules.length === 0) return 'true';
    const joint = String(group?.condition ?? 'AND').toUpperCase();
    if (joint !== 'AND' && joint !== 'OR') throw new Failure(422, `Unknown condition "${joint}"`);
    const parts = rules.map(rule =>
      'rules' in rule ? this.group(resource, rule) : this.rule(resource, rule, String(rule.field).split('.')),
    );
    return `(${parts.join(` ${joint} `)})`;
  }

  /**
   * The last name is a column, those before it are relations. For `product.owner.country_id`,
   * `product` and then `owner` each add a subquery, and `country_id` is compared in the innermost
   * one.
   */
  private rule(resource: string, rule: Rule, path: string[]): string {
    const [name = '', ...rest] = path;
    if (rest.length === 0) return this.comparison(resource, rule, checkColumn(name));
    const ways = relationsNamed(resource, name);
    if (ways.length === 0) throw new Failure(422, `Unknown relation "${name}" of "${resource}"`);
    return `(${ways.map(way => this.related(resource, way, rule, rest)).join(' OR ')})`;
  }

  private related(resource: string, way: Relation, rule: Rule, path: string[]): string {
    const { to, from, by, through, only = {} } = way;
    // These values are pushed before the nested rule is compiled, because their marks also stand
    // before it in the text.
    const types = Object.entries(only).map(([column, value]) => {
      this.params.push(value);
      return `${this.store.column(resource, column)} = ? AND `;
    });
    const own = this.store.column(resource, from, true);
    const found = `SELECT ${this.store.column(to, by, true)} FROM ${this.store.table(to)}
      WHERE deleted_at IS NULL AND ${this.rule(to, rule, path)}`;
    if (!through) return `${types.join('')}${own} IN (${found})`;
    const link = this.store.table(through.resource);
    return `${types.join('')}${own} IN (SELECT ${this.store.column(through.resource, through.own, true)} FROM ${link}
      WHERE deleted_at IS NULL AND ${this.store.column(through.resource, through.other, true)} IN (${found}))`;
  }

  private comparison(resource: string, { operator, value }: Rule, name: string): string {
    const column = this.store.column(resource, name, operator === 'equal' || operator === 'in');
    if (operator === 'is_null' || (operator === 'equal' && value == null)) return `${column} IS NULL`;
    if (operator === 'is_not_null' || (operator === 'not_equal' && value == null)) return `${column} IS NOT NULL`;
    if (operator === 'in' || operator === 'not_in') {
      // The whole list is bound as one JSON text, so its length doesn't change the number of
      // marks. A single 5 becomes `[5]` and null becomes `[]`, which `in` never matches.
      this.params.push(JSON.stringify([value ?? []].flat()));
      return `${column} ${operator === 'in' ? 'IN' : 'NOT IN'} (SELECT value FROM json_each(?))`;
    }
    const sign = comparisons[operator];
    if (!sign) throw new Failure(422, `Unknown operator "${operator}"`);
    this.params.push(sqlValue(value));
    return `${column} ${sign} ?`;
  }
}
