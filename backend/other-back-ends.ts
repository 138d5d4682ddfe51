/*
 * Registers the routes of three smaller HTTP APIs that share one store: cases, standard lists and
 * the catalog. The first two read a JSON `filter` from the query string; for cases its `where`
 * part becomes a rule group, which `RuleCompiler` turns into an SQL condition with parameters. The
 * catalog routes send the store as an SQLite file, or the rows of one table touched since a given
 * time.
 */
import type { FastifyInstance } from 'fastify';
import { newCase } from './demo/cases.ts';
import type { CaseList } from './demo/types.ts';
import { catalogFile } from './catalog.ts';
import { Failure } from './failure.ts';
import { requireUser, resourceRoutes, type BackEnd } from './main-api.ts';
import { RuleCompiler, type Rule, type RuleGroup } from './rules.ts';
import { catalogResource } from './seed.ts';

type Filter = Record<string, unknown>;

/** The filter form of the case-management back end as a rule query. */
export function filterRules(filter: Filter): RuleGroup {
  const rules = Object.entries(filter).map(([key, value]): Rule | RuleGroup => {
    if (key !== 'and' && key !== 'or') return { field: key, operator: 'equal', value };
    const parts = value as Filter[];
    const fields = new Set(parts.flatMap(part => Object.keys(part)));
    // The default matters for an empty `or`: it becomes `id in []`, which matches nothing, while a
    // group without rules would match everything. With `[{"id":1},{"id":2}]` the result is `id in
    // [1, 2]`.
    const [field = 'id'] = fields;
    // One list in place of hundreds of alternatives, and nothing for none.
    if (key === 'or' && fields.size <= 1 && !['and', 'or'].includes(field)) {
      return { field, operator: 'in', value: parts.map(part => part[field]) };
    }
    return { condition: key, rules: parts.map(filterRules) };
  });
  return { condition: 'AND', rules };
}

const whereOf = (query: unknown): Filter =>
  (JSON.parse((query as { filter?: string }).filter ?? '{}') as { where?: Filter }).where ?? {};

export function caseApi(app: FastifyInstance, backEnd: BackEnd): void {
  const { store } = backEnd.records;
  requireUser(app, backEnd.signOn);
  app.get('/cases', request => {
    // A compiler collects parameters as it goes, so each request needs its own.
    const compiler = new RuleCompiler(store);
    const condition = compiler.group('cases', filterRules(whereOf(request.query)));
    return { data: store.rows('cases', `deleted_at IS NULL AND ${condition}`, ...compiler.params) };
  });
  // The defaults are spread first, so values sent by the client win.
  app.addHook('preHandler', async request => {
    if (request.method === 'POST') request.body = { ...newCase, ...(request.body as object) };
  });
  resourceRoutes(app, backEnd, '', name => (name === 'cases' ? { name } : undefined));
}

export function standardListApi(app: FastifyInstance, { records, signOn }: BackEnd): void {
  requireUser(app, signOn);
  app.get('/stdlists', request => {
    // Without an `or` this stays undefined and the lists come back unfiltered.
    const wanted = (whereOf(request.query)['or'] as { name: string }[] | undefined)?.map(({ name }) => name);
    const lists = records.store.setting<CaseList[]>('caseLists') ?? [];
    return { data: lists.filter(({ name }) => !wanted || wanted.includes(name)) };
  });
}

export function catalogApi(app: FastifyInstance, { records: { store } }: BackEnd): void {
  app.get('/export/sqlite', (_request, reply) => reply.type('application/vnd.sqlite3').send(catalogFile(store)));
  app.get('/changes/:table', request => {
    const { table } = request.params as { table: string };
    if (!store.setting<string[]>('catalogTables')?.includes(table)) throw new Failure(404, `No table "${table}"`);
    const { since = '' } = request.query as { since?: string };
    // Cuts `2024-03-05T10:00:00.000Z` to `2024-03-05 10:00:00`, since the columns are compared as
    // text.
    const from = since.slice(0, 19).replace('T', ' ');
    // Deleted rows are included on purpose of the condition: `deleted_at` counts as a change like
    // the other two.
    const condition = 'created_at >= ? OR updated_at >= ? OR deleted_at >= ?';
    return { data: store.rows(catalogResource(table), condition, from, from, from) };
  });
}
