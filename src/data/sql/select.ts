import { column, qualify, quote } from './identifiers';
import { buildJoin, join, type LeftJoinSpec, type OrderBy, type SqlPart } from './rule-query';

export interface TableShape {
  name: string;
  alias: string;
  columns: ReadonlySet<string>;
}

export interface SelectOptions {
  joins?: LeftJoinSpec[];
  where?: SqlPart | null;
  orderBy?: OrderBy;
  limit?: number;
  offset?: number;
  groupBy?: string;
  selection?: string[];
  columns?: string[];
}

const text = (value: string): SqlPart => ({ text: value, values: [] });

function selectList(
  main: TableShape,
  { joins = [], selection = [], columns }: SelectOptions,
  columnsOf: (table: string) => Iterable<string>,
): string {
  const own = [...(columns ?? (joins.length || !selection.length ? main.columns : selection))].map(name =>
    column(name, main.alias),
  );
  const named = joins.length
    ? selection.map(name => `${column(name, main.alias)} AS ${quote(`${main.alias}_${name}`)}`)
    : [];
  // `project` + `id` would take the place of the own `project_id`, and empty it where no project is stored.
  const joined = joins.flatMap(({ table, alias, columns = columnsOf(table) }) =>
    [...columns]
      .filter(name => !main.columns.has(`${alias}_${name}`))
      .map(name => `${column(name, alias)} AS ${quote(`${alias}_${name}`)}`),
  );
  return [...own, ...named, ...joined].join(', ');
}

function orderText({ sort, order = 'ASC', nulls, caseInsensitive }: OrderBy, main: TableShape): string {
  const sorted = qualify(sort, main.alias, main.columns);
  return ` ORDER BY ${caseInsensitive ? `LOWER(${sorted})` : sorted} ${order}${nulls ? ` ${nulls}` : ''}`;
}

const from = ({ name, alias }: TableShape, joins: LeftJoinSpec[]): SqlPart =>
  join([text(` FROM ${quote(name)} AS ${quote(alias)}`), ...joins.map(spec => buildJoin(spec, alias))], ' ');

const whereText = (where?: SqlPart | null): SqlPart =>
  where ? { text: ` WHERE ${where.text}`, values: where.values } : text('');

const RECORD_KEYS = ['id', 'uuid'];
/** Tells records apart by their place in the file, also those that have no server id yet. */
const ROW = 'rowid';

/** The joins on which a part of the query depends, and those on which these depend. */
function joinsNamedIn(expression: string, joins: LeftJoinSpec[]): LeftJoinSpec[] {
  let named: LeftJoinSpec[] = [];
  for (;;) {
    const conditions = named.map(({ joinProperty, onExtraQuery }) => `${joinProperty} ${onExtraQuery}`);
    const all = [expression, ...conditions].join(' ');
    const next = joins.filter(({ alias }) => all.includes(`${alias}.`) || all.includes(`"${alias}".`));
    if (next.length === named.length) return named;
    named = next;
  }
}

/** The records of the page alone: grouping and sorting all rows with all their joins takes many times as long. */
function pageCondition(main: TableShape, options: SelectOptions): SqlPart {
  const { joins = [], where, orderBy } = options;
  const needed = joinsNamedIn(`${where?.text} ${orderBy?.sort}`, joins);
  const row = column(ROW, main.alias);
  const page = buildTail(main, { ...options, joins: needed, groupBy: needed.length ? ROW : undefined });
  return join([text(`${row} IN (SELECT ${row}`), page, text(')')], '');
}

/** All of a query behind its columns. */
function buildTail(main: TableShape, options: SelectOptions): SqlPart {
  const { joins = [], where, orderBy, limit, offset, groupBy } = options;
  const parts = [from(main, joins), whereText(where)];
  if (groupBy) parts.push(text(` GROUP BY ${column(groupBy, main.alias)}`));
  if (orderBy) parts.push(text(orderText(orderBy, main)));
  if (limit || offset) parts.push({ text: ' LIMIT ? OFFSET ?', values: [limit || -1, offset || 0] });
  return join(parts, '');
}

export function buildSelect(
  main: TableShape,
  options: SelectOptions,
  columnsOf: (table: string) => Iterable<string>,
): SqlPart {
  const { joins = [], where, orderBy, limit, groupBy = '' } = options;
  const columns = text(`SELECT ${selectList(main, options, columnsOf)}`);
  // Only the whole query knows the names that it gives to joined columns.
  const isSortedByName = joins.some(({ alias }) => orderBy?.sort.includes(`${alias}_`));
  if (!limit || !joins.length || !RECORD_KEYS.includes(groupBy) || isSortedByName) {
    return join([columns, buildTail(main, options)], '');
  }
  const ofJoined = where && joinsNamedIn(where.text, joins).length ? [where] : [];
  const conditions = [pageCondition(main, options), ...ofJoined];
  const page = { ...options, where: join(conditions, ' AND '), groupBy: ROW, limit: undefined, offset: undefined };
  return join([columns, buildTail(main, page)], '');
}

/**
 * Joins only multiply rows; unless the condition names them, the count needs none. Rows are told apart by their place in
 * the file: by any column they would be read in the order of its index, which takes many times as long.
 */
export function buildCount(main: TableShape, { joins = [], where }: SelectOptions): SqlPart {
  const needed = joinsNamedIn(where?.text ?? '', joins);
  const counted = needed.length ? `DISTINCT ${column(ROW, main.alias)}` : '*';
  return join([text(`SELECT COUNT(${counted}) AS total`), from(main, needed), whereText(where)], '');
}
