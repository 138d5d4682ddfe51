/*
 * Answers list requests and carries out writes for the records of a resource. A list compiles the
 * client's query and the viewer's scope into one SQL statement, cuts out a page, and parses the
 * stored JSON only if relations, computed attributes or chosen fields are asked for. Writes end in
 * `store.put`, with times taken from the shared clock. Deleting only sets `deleted_at`, so reads
 * have to exclude such rows themselves.
 */
import { randomUUID } from 'node:crypto';
import { attachAppends } from './appends.ts';
import { ApprovalStatus } from './approval-codes.ts';
import type { Clock } from './clock.ts';
import type { Row } from './demo/types.ts';
import { Failure } from './failure.ts';
import { attachIncludes, parseIncludes } from './includes.ts';
import { completeLinks } from './links.ts';
import type { Resource, Viewer } from './resources.ts';
import { checkColumn, RuleCompiler, type RuleGroup } from './rules.ts';
import { quote, type Store } from './store.ts';

/**
 * Values come from a query string, so numbers and JSON arrive as text too and are converted where
 * they are used.
 */
export type ListParams = Partial<
  Record<'query' | 'limit' | 'page' | 'include' | 'appends' | 'fields' | 'sort', string>
>;

const DEFAULT_LIMIT = 100;
const MAX_LIMIT = 1000;
/**
 * Removed from the merged row on each save, so neither the body nor an older stored row can keep
 * them.
 */
const DEVICE_COLUMNS = ['synced_at', 'noRefreshUpdateAt'];

/**
 * Dropping `false` lets a client write `appends=false` for none.
 */
const words = (text = ''): string[] => text.split(',').filter(word => word !== '' && word !== 'false');

/**
 * Missing or empty text means no query, which compiles to a condition that is true for each
 * record; malformed text is answered with 422.
 */
function parseJson<T>(text: string | undefined): T | undefined {
  if (!text) return undefined;
  try {
    return JSON.parse(text) as T;
  } catch {
    throw new Failure(422, 'The query is not JSON');
  }
}

/** Reads and writes the records of every resource as the back ends do. */
export class Records {
  readonly store: Store;
  readonly clock: Clock;

  constructor(store: Store, clock: Clock) {
    this.store = store;
    this.clock = clock;
  }

  /** A page of a list as the JSON text of the answer. */
  list(resource: Resource, asked: ListParams, viewer: Viewer, query = parseJson<RuleGroup>(asked.query)): string {
    const { name, scope, include } = resource;
    // An `include` set on the resource replaces the one asked for; the two are not merged.
    const params = include ? { ...asked, include } : asked;
    // Zero or text that is no number falls back to 100, -5 becomes 1 and 5000 becomes 1000.
    const limit = Math.min(Math.max(Number(params.limit) || DEFAULT_LIMIT, 1), MAX_LIMIT);
    const page = Math.max(Number(params.page) || 1, 1);
    const compiler = new RuleCompiler(this.store);
    // Both groups push their values to the same compiler, so the query's values precede the
    // scope's, just as their marks do in the text. Swapping the groups after compiling them would
    // bind values to the wrong marks.
    const condition = [compiler.group(name, query), compiler.group(name, scope?.(viewer))].join(' AND ');
    const sql = `SELECT row FROM ${this.store.table(name)} WHERE deleted_at IS NULL AND ${condition} ORDER BY
      ${this.order(name, params.sort)}`;
    const found = this.store.select(sql, compiler.params);
    // The statement finds all matches, as the total needs them, but texts are fetched for the page
    // alone. With 250 matches, a limit of 100 and page 3, the slice from 200 to 300 yields 50
    // texts, and there are 3 pages.
    const texts = this.store.texts(name, found.slice((page - 1) * limit, page * limit));
    const pagination = {
      total: found.length,
      count: texts.length,
      per_page: limit,
      current_page: page,
      total_pages: Math.max(Math.ceil(found.length / limit), 1),
    };
    // With nothing to add or pick, the stored texts are joined as they are, which spares parsing
    // and serializing them again.
    const data = params.include || words(params.appends).length > 0 || params.fields ? null : `[${texts.join()}]`;
    const rows = () =>
      this.shape(
        name,
        texts.map(text => JSON.parse(text) as Row),
        params,
        query,
      );
    return `{"data":${data ?? JSON.stringify(rows())},"meta":${JSON.stringify({ pagination })}}`;
  }

  private order(name: string, sort: string | undefined): string {
    // Column names become part of the SQL text and can't be bound as parameters, hence
    // `checkColumn`. A sort of `-created_at,name` gives `created_at` descending, then `name`.
    const columns = words(sort?.replaceAll('"', '')).map(word => {
      const down = word.startsWith('-');
      return `${this.store.column(name, checkColumn(down ? word.slice(1) : word))}${down ? ' DESC' : ''}`;
    });
    // The final `row` settles ties, so records with equal sort values don't change places between
    // pages.
    return [...columns, 'row'].join();
  }

  /**
   * Relations and attributes are attached to the given rows in place. Picking comes last because
   * it may name columns that were just attached.
   */
  shape(name: string, rows: Row[], params: ListParams, query?: RuleGroup): Row[] {
    attachIncludes(this.store, name, rows, parseIncludes(params.include ?? ''));
    attachAppends(this.store, name, rows, words(params.appends));
    const fields = words(params.fields);
    return fields.length === 0 ? rows : this.pick(name, rows, fields, query);
  }

  /** Only the named columns. One of a relation ("visits.id") gives a row for each related record that was asked for. */
  private pick(name: string, rows: Row[], fields: string[], query: RuleGroup | undefined): Row[] {
    // In a list of visits, `visits.id` means the same as `id`; what still has a dot afterwards
    // belongs to a relation.
    const own = fields.map(field => (field.startsWith(`${name}.`) ? field.slice(name.length + 1) : field));
    const joined = own.find(field => field.includes('.'));
    const picked = (row: Row): Row =>
      own.includes('*') ? { ...row } : (Object.fromEntries(own.map(field => [field, row[field] ?? null])) as Row);
    if (!joined) return rows.map(picked);
    const [relation = '', column = ''] = joined.split('.');
    // Looks for an `in` rule on the same path at the top level of the query. The query selects
    // whole records, so without this a record would also show related ones that weren't asked for.
    // Values are compared as text, so 7 and `"7"` agree.
    const wanted = query?.rules.find(rule => 'field' in rule && rule.field === joined && rule.operator === 'in');
    const values = wanted && 'value' in wanted ? new Set([wanted.value].flat().map(String)) : null;
    // Copied before the relation is attached; otherwise `*` would carry the related records along.
    const shown = rows.map(picked);
    attachIncludes(this.store, name, rows, parseIncludes(relation));
    // A record with two matching related records gives two rows, one with none gives no row.
    // `flat` treats a single related record like a list.
    return rows.flatMap((row, index) =>
      [(row[relation] as { data?: Row | Row[] } | undefined)?.data ?? []]
        .flat()
        .filter(related => !values || values.has(String(related[column])))
        .map(related => ({ ...shown[index]!, [joined]: related[column] })),
    );
  }

  /** A record that a client may see; without one the answer is 404. */
  find(name: string, uuid: string): Row {
    const row = this.store.get(name, uuid);
    if (!row || row.deleted_at) throw new Failure(404, 'Not found');
    return row;
  }

  /** Creates or updates by uuid. */
  save({ name, lists = [], uuidOnce, approvable }: Resource, uuid: string, body: Partial<Row>, viewer: Viewer): Row {
    const stored = this.store.get(name, uuid);
    // The lookup also returns deleted rows, which is what makes this check possible. The answer
    // has the form of a MySQL duplicate key error.
    if (uuidOnce && stored?.deleted_at) {
      const duplicate = `1062 Duplicate entry '${uuid}' for key 'uuid'`;
      throw new Failure(500, `SQLSTATE[23000]: Integrity constraint violation: ${duplicate}`);
    }
    const now = this.clock.now();
    // Columns missing from the body keep their stored values, and the uuid argument beats one in
    // the body.
    const row: Row = { ...stored, ...body, uuid };
    for (const column of DEVICE_COLUMNS) delete row[column];
    for (const column of lists) {
      // `"[1,2]"` becomes a list and empty text becomes null; values that are already lists stay
      // untouched.
      if (typeof row[column] === 'string') row[column] = row[column] ? JSON.parse(row[column]) : null;
    }
    // The id in a body is ignored. A deleted record that is saved again keeps its old id, creator
    // and creation time.
    row.id = stored?.id ?? this.store.nextId(name);
    row.owner_id = body.owner_id ?? stored?.owner_id ?? viewer.id;
    row['created_by_id'] = stored?.['created_by_id'] ?? viewer.id;
    row['modified_by_id'] = viewer.id;
    row.created_at = stored?.created_at ?? body.created_at ?? now;
    row.updated_at = now;
    // Only a DELETE deletes; a known uuid that was deleted is created anew.
    row.deleted_at = null;
    // Approvals decide this column, not whoever sends an older copy of the record.
    if (approvable) row['approval_status_id'] = stored?.['approval_status_id'] ?? ApprovalStatus.open;
    // Has to run before `put`, so that whatever it fills in on the row is stored as well.
    completeLinks(name, row, (resource, key, value) => this.byKey(resource, key, value));
    this.store.put(name, row);
    return row;
  }

  create(resource: Resource, body: Partial<Row>, viewer: Viewer, keepUuid: boolean): Row {
    // Even with `keepUuid` a body without a uuid gets a random one. A kept uuid that is already
    // known updates that record.
    return this.save(resource, (keepUuid && body.uuid) || randomUUID(), body, viewer);
  }

  /** Changes columns that clients can't set themselves. */
  change(name: string, row: Row, values: Partial<Row>): Row {
    // `updated_at` comes last, so `values` can't override it.
    const changed: Row = { ...row, ...values, updated_at: this.clock.now() };
    this.store.put(name, changed);
    return changed;
  }

  delete(name: string, uuid: string): Row {
    const row = this.store.get(name, uuid);
    if (!row || row.deleted_at) throw new Failure(422, 'The record is already deleted');
    return this.change(name, row, { deleted_at: this.clock.now() });
  }

  deletedSince(name: string, since: string): Row[] {
    // The bound is inclusive: a record deleted exactly at `since` is reported.
    return this.store.rows(name, 'deleted_at >= ?', since);
  }

  private byKey(resource: string, key: 'id' | 'uuid', value: string | number): Row | undefined {
    // Deleted records are found too, as the condition doesn't exclude them.
    return this.store.rows(resource, `${quote(key)} = ?`, value)[0];
  }
}
