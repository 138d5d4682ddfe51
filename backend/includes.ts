/*
 * Reads the include parameter into a tree and fills the named relations into rows that are already
 * loaded. The rows are changed in place. Each level collects the keys of its rows, fetches the
 * related records with a single query per relation and groups them by owner. It then calls itself
 * on the records found, so nested includes are filled the same way.
 */
import { attachAppends } from './appends.ts';
import type { Row } from './demo/types.ts';
import { Failure } from './failure.ts';
import { relationsNamed, type Relation } from './relations.ts';
import { checkColumn } from './rules.ts';
import type { Store } from './store.ts';

interface Include {
  name: string;
  /** Condition on the related records: column and value. */
  filter: [string, string][];
  nested: Include[];
}

/** "surveys.questions,lastVisit:status_id(350003)" as a tree. */
export function parseIncludes(text: string): Include[] {
  const tree: Include[] = [];
  for (const path of text.split(',').filter(Boolean)) {
    // Each path starts again at the root, so "surveys.questions,surveys.answers" ends in one
    // "surveys" node with two children.
    let level = tree;
    for (const step of path.trim().split('.')) {
      const [name = '', ...conditions] = step.split(':');
      // "status_id(350003)" becomes the pair "status_id" and "350003"; the value stays text.
      const filter = conditions.map((condition): [string, string] => {
        const [, column = '', value = ''] = /^(\w+)\((.*)\)$/.exec(condition) ?? [];
        return [checkColumn(column), value];
      });
      let include = level.find(known => known.name === name);
      if (!include) level.push((include = { name, filter, nested: [] }));
      level = include.nested;
    }
  }
  return tree;
}

/** Puts the related records under their names, each as an object with `data`; one query an included relation. */
export function attachIncludes(store: Store, resource: string, rows: Row[], includes: Include[]): void {
  for (const include of includes) {
    const ways = relationsNamed(resource, include.name);
    if (ways.length === 0) throw new Failure(422, `Unknown include "${include.name}" of "${resource}"`);
    for (const way of ways) {
      // One name can stand for several relations, each valid only for rows with certain column
      // values. Without `only`, all rows take part.
      const owners = rows.filter(row => Object.entries(way.only ?? {}).every(([name, value]) => row[name] === value));
      attach(store, owners, way, include);
    }
  }
}

function attach(store: Store, rows: Row[], way: Relation, { name, filter, nested }: Include): void {
  const byOwner = relatedRows(store, rows, way, filter);
  const related = new Set([...byOwner.values()].flat());
  const always = (way.with ?? []).map(child => ({ name: child, filter: [], nested: [] }));
  // This runs even when nothing was found, so an unknown nested name is refused regardless of the
  // data.
  attachIncludes(store, way.to, [...related], [...nested, ...always]);
  attachAppends(store, way.to, [...related], way.appends ?? []);
  for (const row of rows) {
    const found = byOwner.get(String(row[way.from])) ?? [];
    // A to-many relation without records gives an empty list, while a to-one relation leaves the
    // name off the row.
    if (way.many) row[name] = { data: found };
    else if (found.length > 0) row[name] = { data: found[0] };
  }
}

function relatedRows(store: Store, rows: Row[], way: Relation, filter: [string, string][]): Map<string, Row[]> {
  const { to, from, by, through, latest } = way;
  // The distinct keys travel as one JSON parameter, so the statement has the same shape for one
  // owner or a thousand. Null keys are dropped, as they link to nothing.
  const keys = JSON.stringify([...new Set(rows.map(row => row[from]))].filter(key => key != null));
  const column = (name: string) => `t.${store.column(to, name, name === by)}`;
  // Newest first, because a to-one relation takes the first record of its group.
  const order = latest ? `${column(latest)} DESC, t.row` : 't.row';
  let source = `${store.table(to)} t`;
  let owner = column(by);
  // Through a link table the owner is read from the link, so a record linked to two owners comes
  // back once for each.
  if (through) {
    owner = `l.${store.column(through.resource, through.own, true)}`;
    const other = store.column(through.resource, through.other, true);
    source = `${store.table(through.resource)} l JOIN ${store.table(to)} t ON ${column(by)} = l.${other} AND l.deleted_at IS NULL`;
  }
  const sql = `SELECT ${owner} AS owner, t.data AS data FROM ${source} WHERE ${owner} IN (SELECT value FROM json_each(?))
    AND t.deleted_at IS NULL ORDER BY ${order}`;
  const groups = new Map<string, Row[]>();
  for (const found of store.all<{ owner: unknown; data: string }>(sql, keys)) {
    const key = String(found.owner);
    const row = JSON.parse(found.data) as Row;
    // Filtering happens before the first record is picked, so "latest" means the latest that
    // matches. Both sides are compared as text.
    if (!filter.every(([name, value]) => String(row[name]) === value)) continue;
    const group = groups.get(key);
    if (group) group.push(row);
    else groups.set(key, [row]);
  }
  return groups;
}
