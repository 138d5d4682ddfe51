/*
 * Checks which server resources the job of a table writes to, and in which order. `uploadEach`
 * makes the records of a demo device look changed, runs one job per case and notes what it sent;
 * the cases hold the expected resources next to the options that widen or narrow the work. The
 * last expectation compares the tables covered with the keys of `singleEntityWork`, so a new table
 * without a case fails.
 */
import { DatabaseService } from '../../data/database.service';
import { startDemo } from '../testing';
import { singleEntityWork } from './single-entity-work';

vi.setConfig({ testTimeout: 60_000 });

type Stored = Record<string, unknown> & { uuid: string };
/**
 * `sent` names the resources in the order of their first write, parted by spaces. Options may be
 * built from the record found, and `condition` is SQL that narrows the choice of that record.
 */
type Case = [table: string, sent: string, options?: object | ((record: Stored) => object), condition?: string];

/** Synchronises a device, changes every record on it, and tells which resources a job of each table then writes to. */
async function uploadEach(edition: 'sfa' | 'crm', cases: Case[]): Promise<string[]> {
  const app = await startDemo(edition);
  await app.sync.synchroniseP();
  const connection = app.get(DatabaseService).getConnection();
  // Score cards have no work of their own but go up with their score, so they have to be marked as
  // changed too.
  for (const table of [...Object.keys(singleEntityWork), 'specification_nen_score_cards']) {
    // One second after `synced_at` makes the row newer than its last synchronisation, which is
    // what the query below looks for.
    await connection.query(`UPDATE "${table}" SET updated_at = datetime(synced_at, '+1 second')`);
  }
  app.writes();
  const results: string[] = [];
  for (const [table, , options, condition = 'true'] of cases) {
    const sql = `SELECT * FROM "${table}" WHERE deleted_at IS NULL AND updated_at > synced_at AND ${condition} LIMIT 1`;
    const [record]: Stored[] = await connection.query(sql);
    const given = typeof options === 'function' ? options(record) : options;
    await app.jobs.singleEntitySync({ table, uuid: record.uuid, options: { ...given } });
    // `DELETE direct-orders/1` splits into three pieces, of which the second is the resource. The
    // Set keeps the first of equal names, so two lines of an order count once.
    const resources = app.writes().map(write => write.split(/[ /]/)[1]);
    results.push(`${table}: ${[...new Set(resources)].join(' ')}`);
  }
  expect(app.problems()).toEqual([]);
  return results;
}

/**
 * The way to a score leads over the `base_id` of the catalogue part, as in the upload itself.
 * `building_part_id` without a table name belongs to the row of the outer query.
 */
const WITH_SCORE = `EXISTS (
  SELECT 1 FROM building_parts part
  JOIN specification_nen2767_scores score ON score.base_id = part.base_id
  WHERE part.id = building_part_id AND score.specification_id = specification_building_part.specification_id)`;

/**
 * Pairs for one table show what an option changes: `syncVisits: false` keeps a visit plan from
 * taking its visits, their calendar events and attendees along.
 */
const inCrm: Case[] = [
  ['visits', 'visits calendar-events attendees', {}, 'visit_plan_uuid IS NULL'],
  ['visits', 'visits', { syncCalendarEvent: false, syncAttendees: false }, 'visit_plan_uuid IS NULL'],
  ['visit_plans', 'visit-plans', { syncVisits: false }, 'uuid IN (SELECT visit_plan_uuid FROM visits)'],
  ['visit_plans', 'visit-plans visits calendar-events attendees', {}, 'uuid IN (SELECT visit_plan_uuid FROM visits)'],
  ['survey_responses', 'survey-responses'],
  ['survey_responses', 'survey-responses survey-answers', { syncAnswers: true }],
  ['survey_answers', 'survey-answers'],
  ['attachments', 'attachments', {}, 'type_id = 220042'],
  [
    'specification_building_part',
    'specification-building-parts specification-nen2767-scores',
    ({ specification_id: specificationId }) => ({ syncNenScore: true, specificationId }),
    WITH_SCORE,
  ],
  ['specification_building_part', 'specification-building-parts', {}, WITH_SCORE],
  ['specification_nen2767_scores', 'specification-nen2767-scores specification-nen-score-cards'],
  ['specification_surfaces', 'specification-surfaces specification-surface-filters surface-pre-treatments'],
  ['specification_surface_filters', 'specification-surface-filters'],
  ['specification_surface_pre_treatment', 'surface-pre-treatments'],
  ['specification_section', 'specification-sections'],
  ['specifications', 'specifications'],
  ['user_section', 'user-sections'],
  ['user_painting_system', 'user-painting-systems'],
  ['user_pre_treatment', 'user-pre-treatments'],
  ['approvals', 'approvals'],
  ['direct_orders', 'direct-orders', { syncProducts: false }],
  ['direct_orders', 'direct-orders direct-order-products'],
  ['direct_order_products', 'direct-order-products'],
  ['attendees', 'attendees'],
  ['calendar_events', 'calendar-events visits attendees'],
];

const expected = (cases: Case[]) => cases.map(([table, sent]) => `${table}: ${sent}`);

test('the job of each table sends the record and then what belongs to it', async () => {
  const inSalesForce: Case[] = [['account_product_cluster', 'account-product-clusters']];
  expect(await uploadEach('crm', inCrm)).toEqual(expected(inCrm));
  expect(await uploadEach('sfa', inSalesForce)).toEqual(expected(inSalesForce));
  const tables = new Set([...inCrm, ...inSalesForce].map(([table]) => table));
  expect([...tables].sort()).toEqual(Object.keys(singleEntityWork).sort());
});
