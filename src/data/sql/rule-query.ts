import { column, quoteAliases } from './identifiers';

export type RuleOperator = '=' | '!=' | '<>' | '>' | '>=' | '<' | '<=' | 'like' | 'LIKE' | 'is not' | 'in' | 'not in';
export type RuleValue =
  number | string | boolean | null | undefined | readonly (number | string | boolean | null | undefined)[];
export type Condition = 'AND' | 'OR';

export interface Rule {
  property: string;
  operator: RuleOperator;
  value: RuleValue;
  type?: string;
}

export interface RuleGroup {
  condition: Condition;
  rules: (Rule | RuleGroup)[];
}

export interface OrderBy {
  sort: string;
  order?: 'ASC' | 'DESC';
  nulls?: 'NULLS FIRST' | 'NULLS LAST';
  caseInsensitive?: boolean;
}

export interface LocalRuleQuery extends RuleGroup {
  orderBy?: OrderBy;
  limit?: number;
  offset?: number;
  groupBy?: string;
  selection?: string[];
  /** The table's own columns that are needed; without it all are read. */
  columns?: string[];
}

export interface LeftJoinSpec {
  table: string;
  alias: string;
  property: string;
  joinProperty: string;
  onExtraQuery?: string;
  /** Values that `onExtraQuery` names as `:name`. */
  onExtraParams?: Record<string, RuleValue>;
  /** What long lists read of the joined table; without it all columns. */
  columns?: string[];
}

/** SQL text with one `?` for each value, in order. */
export interface SqlPart {
  text: string;
  values: unknown[];
}

/** The database takes only so many bound values; longer lists travel as one JSON text. */
const LONGEST_LIST = 100;

const isRule = (member: Rule | RuleGroup): member is Rule => 'property' in member;
const isGroup = (member: Rule | RuleGroup): member is RuleGroup => !('property' in member) && 'condition' in member;

export const join = (parts: SqlPart[], separator: string): SqlPart => ({
  text: parts.map(part => part.text).join(separator),
  values: parts.flatMap(part => part.values),
});

export function listCondition(name: string, operator: string, list: readonly unknown[]): SqlPart {
  const values = list.filter(
    value => value !== null && value !== undefined && value !== 0 && value !== false && value !== '',
  );
  if (!values.length) return { text: operator === 'in' ? '1 = 0' : '1 = 1', values: [] };
  if (values.length > LONGEST_LIST) {
    // Texts match integer, decimal and text columns alike; numbers would miss text columns.
    return {
      text: `${name} ${operator} (SELECT value FROM json_each(?))`,
      values: [JSON.stringify(values.map(String))],
    };
  }
  return { text: `${name} ${operator} (${values.map(() => '?').join(', ')})`, values };
}

const PATTERN: Record<string, string> = { '%': '*', _: '?', '*': '[*]', '?': '[?]', '[': '[[]' };

function inEitherCase(letter: string): string {
  const forms = [letter.toLowerCase(), letter.toUpperCase()].filter(form => [...form].length === 1 && form !== letter);
  return forms.length ? `[${letter}${forms.join('')}]` : letter;
}

/** LIKE takes "d" for "D" but not "đ" for "Đ": texts with such letters are compared by lists of both forms. */
export function likeCondition(name: string, pattern: unknown): SqlPart {
  if (!/\P{ASCII}/u.test(String(pattern))) return { text: `${name} LIKE ?`, values: [pattern] };
  const letters = [...String(pattern)];
  return { text: `${name} GLOB ?`, values: [letters.map(letter => PATTERN[letter] ?? inEitherCase(letter)).join('')] };
}

function buildRule({ property, operator, value }: Rule, alias: string): SqlPart | null {
  const name = column(property, alias);
  if (operator === 'in' || operator === 'not in') return listCondition(name, operator, (value ?? []) as unknown[]);
  if (value === null || value === undefined) {
    if (operator === '=') return { text: `${name} IS NULL`, values: [] };
    const excludes = operator === '!=' || operator === '<>' || operator === 'is not';
    return excludes ? { text: `${name} IS NOT NULL`, values: [] } : null;
  }
  if (operator === 'like' || operator === 'LIKE') return likeCondition(name, value);
  return { text: `${name} ${operator} ?`, values: [value] };
}

/** A group without any condition says nothing, so it adds nothing. */
export function buildWhere({ condition, rules }: RuleGroup, alias: string): SqlPart | null {
  const parts = rules
    .map(member => (isRule(member) ? buildRule(member, alias) : isGroup(member) ? buildWhere(member, alias) : null))
    .filter(part => part !== null);
  if (!parts.length) return null;
  const { text, values } = join(parts, ` ${condition} `);
  return { text: `(${text})`, values };
}

export function buildColumnMap(map: Record<string, unknown>, alias: string): SqlPart | null {
  const rules = Object.entries(map).map(([property, value]) => ({ property, operator: '=', value }) as Rule);
  const parts = rules.map(rule => buildRule(rule, alias)!);
  return parts.length ? join(parts, ' AND ') : null;
}

/** Turns `:name` into `?` and puts the values in order; a list becomes one `?` a member. */
export function bindNamed(text: string, params: Record<string, unknown> = {}): SqlPart {
  const values: unknown[] = [];
  const bound = text.replace(/:(?:\.\.\.)?(\w+)/g, (match, name: string) => {
    if (!(name in params)) return match;
    const value = params[name];
    const members = Array.isArray(value) ? value : [value];
    values.push(...members);
    return members.map(() => '?').join(', ');
  });
  return { text: bound, values };
}

export function buildJoin(
  { table, alias, property, joinProperty, onExtraQuery, onExtraParams }: LeftJoinSpec,
  main: string,
): SqlPart {
  const on = `${column(property, alias)} = ${column(joinProperty, main)}`;
  const extra = onExtraQuery
    ? bindNamed(` AND ${quoteAliases(onExtraQuery)}`, onExtraParams)
    : { text: '', values: [] };
  return { text: `LEFT JOIN ${column(table)} AS ${column(alias)} ON ${on}${extra.text}`, values: extra.values };
}
