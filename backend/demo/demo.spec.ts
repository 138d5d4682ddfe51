/*
 * Checks the generated demo data as a whole instead of testing its builders one by one. For each
 * edition the data is built once while the tests are collected, flattened into named tables, and
 * then read by the tests, which must not change it because they share it. The checks cover unique
 * keys, links between rows, columns a device needs, dates, coded values, repeatability and the
 * large data set. A separate run builds the sfa edition at awkward moments of the calendar and
 * looks at the visits of that day.
 */
import { buildDemo } from './index.ts';
import type { DemoData, Row } from './types.ts';

/**
 * Fixed, because the data is built relative to this moment and the date test compares rows with
 * it.
 */
const now = new Date('2025-03-19T14:20:00Z');

/** Column to the resource whose `id` or `uuid` it holds; 0 and null stand for none. */
const links: Record<string, string> = {
  account_id: 'accounts',
  rel_account_id: 'accounts',
  wholesaler_id: 'accounts',
  contact_id: 'contacts',
  address_id: 'addresses',
  delivery_address_id: 'addresses',
  owner_id: 'users',
  created_by_id: 'users',
  manager_id: 'users',
  user_id: 'users',
  approver_id: 'users',
  source_user_id: 'users',
  target_user_id: 'users',
  reporter_uuid: 'users',
  account_group_id: 'account-groups',
  relationship_type_id: 'relationship-types',
  owner_delegation_id: 'owner-delegations',
  campaign_id: 'campaigns',
  campaign_visit_id: 'campaign-visits',
  pricelist_id: 'pricelists',
  product_id: 'products',
  product_color_id: 'product-colors',
  product_filter_id: 'product-filters',
  product_group_id: 'product-groups',
  product_cluster_id: 'product-clusters',
  direct_order_id: 'direct-orders',
  direct_order_uuid: 'direct-orders',
  visit_id: 'visits',
  visit_plan_id: 'visit-plans',
  visit_plan_uuid: 'visit-plans',
  survey_id: 'surveys',
  survey_section_id: 'survey-sections',
  survey_question_id: 'survey-questions',
  survey_response_uuid: 'survey-responses',
  survey_answer_uuid: 'survey-answers',
  project_id: 'projects',
  specification_id: 'specifications',
  specification_building_part_uuid: 'specification-building-parts',
  specification_surface_uuid: 'specification-surfaces',
  specification_nen2767_score_id: 'specification-nen2767-scores',
  account_opportunity_id: 'account-opportunities',
  competitor_brand_id: 'competitors',
  unit_type_id: 'unit-types',
  folder_id: 'document-folders',
  parent_folder_id: 'document-folders',
  distribution_survey_id: 'distribution-surveys',
  pricing_survey_id: 'pricing-surveys',
  building_part_id: 'building_parts',
  painting_system_id: 'painting_systems',
  alternative_painting_system_id: 'painting_systems',
  pre_treatment_id: 'pre_treatments',
  section_id: 'sections',
  section_group_id: 'section_groups',
  painting_system_filter_option_id: 'painting_system_filter_options',
  painting_system_layer_id: 'painting_system_layers',
  varuredid_product_id: 'varuredid_products',
  nen2767_score_item_id: 'nen2767_score_items',
};

/**
 * Links whose target table varies: the column ending in _type names a model and the one ending in
 * _id holds the id of the row, so they cannot stand in the links list above.
 */
const typed = ['targetable', 'eventable', 'attendable', 'respondable', 'taskable', 'approvable'];
/**
 * Keyed by the last part of the type name. A type that is absent here finds no table, so its link
 * is reported as broken; a new linkable model has to be added.
 */
const models: Record<string, string> = {
  Account: 'accounts',
  Attachment: 'attachments',
  Contact: 'contacts',
  DirectOrder: 'direct-orders',
  User: 'users',
  Visit: 'visits',
  VisitPlan: 'visit-plans',
};

/** A device refuses rows in which one of these is missing. */
const required: Record<string, string> = {
  accounts: `name industry_id status_id approval_status_id sap_id axaptaid general_email general_phone fax website
    searchterm vat_number`,
  addresses: 'type_id',
  contacts: `first_name last_name account_main_contact email_opt_in phone email account_id job_title fax email_opt_out
    status_id faxes`,
  users: 'email username firstname lastname fullname country_id',
  teammembers: 'targetable_id targetable_type teammember_id teammember_type',
  'account-team-members': 'account_id user_id access_id',
  'direct-orders': 'account_id pricelist_id campaign_id order_date status_id request_approval recall_approval',
  'direct-order-products': 'product_id quantity',
  pricelists: 'name status_id country_id type_id currency_id',
  products: `name description external_id listprice_currency costprice_currency pricelist_id status_id
    product_group_id`,
  'product-filters': 'name code country_id',
  'product-groups': 'parent_id groupid type_id name',
  'product-clusters': 'name code active',
  visits: `project_id visit_notes activity_type_id pre_visit_checks develop_the_relationship validate_need
    potential_needs actions_description for_who actions_plan make_proposal solve_problem problem_description
    solution_plan information_and_actions objective_achieved_state_id objective_achieved_comments is_o365 sync_to_o365
    distance_check_disabled`,
  'visit-plans': 'request_approval recall_approval',
  approvals: 'type_id status_id order approver_id approvable_type comment',
  campaigns: 'name status_id type_id country_id visibility_id approval_status_id',
  'campaign-targets': 'campaign_id targetable_id status_id',
  'survey-questions': 'survey_id question question_meta type_id required_id',
  projects: 'region_of_sales_id total_paint_value',
  specifications: 'project_id',
  'specification-nen-score-cards': 'nen2767_score_item_id',
  'account-relationships': 'account_id rel_account_id relationship_type_id',
  'relationship-types': 'name country_id from to',
  competitors: 'name status_id country_id visible_for_ids business_area_id',
  tasks: `taskable_id taskable_type subject description notes completion_percentage status_id category_id priority_id
    project_id account_id`,
  attachments: 'type_id entity entity_uuid path',
  documents: 'name path mime folder_id document_full_path',
  building_parts: 'name code',
  nen2767_score_items: 'classification_id base_id description weight',
};

/**
 * Catalog tables come first, so a resource of the same name would replace one. Cases are added by
 * hand because buildDemo returns them apart from the resources.
 */
const everything = ({ resources, catalog, cases }: DemoData): Record<string, Row[]> => ({
  ...catalog,
  ...resources,
  cases,
});

describe.each(['sfa', 'crm'] as const)('demo data of the edition %s', edition => {
  // Built in the describe body, so the tests of an edition share one result and a build that
  // throws stops them all.
  const data = buildDemo({ now, edition, size: 'demo' });
  const tables = everything(data);
  // Ids and uuids of a table share one set, since a link may hold either. Sets compare without
  // conversion: a link holding the text 12 does not match the number 12.
  const keys = Object.fromEntries(
    Object.entries(tables).map(([name, rows]) => [name, new Set<unknown>(rows.flatMap(({ id, uuid }) => [id, uuid]))]),
  );
  // The table name travels with the row so that a failure can say where the row belongs.
  const rows = Object.entries(tables).flatMap(([name, list]) => list.map(row => ({ name, row })));

  it('gives every row an id and a uuid of its own', () => {
    // A row contributes two keys, so 3 rows must give 6; a repeated id would leave 5.
    for (const [name, list] of Object.entries(tables)) expect(keys[name]!.size, name).toBe(list.length * 2);
    // Usernames are compared among the logins, not in the users table.
    expect(new Set(data.users.map(({ username }) => username)).size).toBe(data.users.length);
  });

  it('links rows that exist', () => {
    // Collects a text for each broken link, so a failure lists them instead of stopping at the
    // first. Empty columns are skipped by their falsy value. For typed links the part after the
    // last backslash picks the table: a type ending in \Visit looks in visits. A table that the
    // edition does not have counts as broken as soon as a row points to it. For entity, the column
    // itself holds the table name and entity_uuid the key.
    const broken = rows.flatMap(({ name, row }) => [
      ...Object.entries(links)
        .filter(([column, to]) => row[column] && !keys[to]?.has(row[column]))
        .map(([column]) => `${name}.${column} ${row[column]}`),
      ...typed
        .filter(link => row[`${link}_type`])
        .filter(link => !keys[models[String(row[`${link}_type`]).split('\\').pop()!]!]?.has(row[`${link}_id`]))
        .map(link => `${name}.${link} ${row[`${link}_type`]} ${row[`${link}_id`]}`),
      ...(row['entity'] && !keys[String(row['entity'])]?.has(row['entity_uuid'])
        ? [`${name}.entity ${row['entity']}`]
        : []),
    ]);
    expect(broken).toEqual([]);
    // Logins are kept in a list of their own, so they need this separate check that a user row
    // stands behind them.
    expect(data.users.filter(({ uuid }) => !keys['users']!.has(uuid))).toEqual([]);
  });

  it('fills what a device insists on', () => {
    // Splits on any white space because the column lists run over several lines. A table that an
    // edition lacks is passed over, and the loose comparison catches both null and an absent
    // column, while 0, false and an empty text count as filled.
    const missing = Object.entries(required).flatMap(([name, columns]) =>
      columns
        .split(/\s+/)
        .filter(column => tables[name]?.some(row => row[column] == null))
        .map(column => `${name}.${column}`),
    );
    expect(missing).toEqual([]);
  });

  it('dates rows within their life and writes real numbers', () => {
    // Fixed width with the largest unit first, which makes comparing the texts the same as
    // comparing the times.
    const text = /^\d{4}-\d\d-\d\d \d\d:\d\d:\d\d$/;
    // Brings now into the same form: 2025-03-19T14:20:00.000Z becomes 2025-03-19 14:20:00.
    const latest = now.toISOString().slice(0, 19).replace('T', ' ');
    // Requires created_at <= updated_at <= now, where equal times pass. The format is tested
    // first, since the comparisons mean nothing for other texts.
    const wrong = rows.filter(
      ({ row: { created_at, updated_at } }) =>
        !text.test(created_at!) || !text.test(updated_at!) || created_at! > updated_at! || updated_at! > latest,
    );
    expect(wrong.map(({ name, row }) => `${name} ${row.created_at} ${row.updated_at}`)).toEqual([]);
    // Looks at the direct values of a row, not inside arrays. Number.isNaN does not convert, so
    // ordinary texts pass.
    expect(
      rows.filter(({ row }) => Object.values(row).some(value => Number.isNaN(value) || value === undefined)),
    ).toEqual([]);
  });

  it('uses coded values that its standard lists explain', () => {
    // Option ids are object keys and therefore texts, which is why the ids from the rows go
    // through String below.
    const ids = data.stdLists.flatMap(({ options }) => Object.keys(options));
    // Ids must be unique across the lists, because the check below looks a value up in all of them
    // together and does not know which list belongs to a column.
    expect(new Set(ids).size).toBe(ids.length);
    const coded = `country_id currency_id language_id region_of_sales_id store_type_id industry_id approval_status_id
      activity_type_ids rejection_reason_id category_id priority_id phase_id product_category_id system_set_id base_id
      product_sub_category_id specifier_local_segmentation_three_id ocf_account_type_3_id`.split(/\s+/);
    const known = new Set(ids);
    // Wrapping and flattening treats one id and an array of ids alike: 5 gives [5], [1, 2] stays
    // [1, 2], and null or an absent column gives nothing. A 0 is looked up like any other value
    // here, unlike in the link test.
    const unknown = rows.flatMap(({ name, row }) =>
      coded.flatMap(column =>
        [row[column] ?? []]
          .flat()
          .filter(id => !known.has(String(id)))
          .map(id => `${name}.${column} ${id}`),
      ),
    );
    expect(unknown).toEqual([]);
  });

  it('is the same for the same time', () => {
    // Holds as long as the build takes its time and its randomness from the options; a call to
    // Date.now or Math.random that reaches a row would break it.
    expect(buildDemo({ now, edition, size: 'demo' })).toEqual(data);
  });

  it('adds a user with 50,000 records and leaves the others as they are', () => {
    const large = everything(buildDemo({ now, edition, size: 'large' }));
    const count = (of: Record<string, Row[]>) => Object.values(of).reduce((sum, list) => sum + list.length, 0);
    // One more than 50,000, because addLargeUser starts counting after the row of the user itself
    // has been added.
    expect(count(large) - count(tables)).toBe(50_001);
    // The large accounts must come after the normal ones and leave these untouched, so the start
    // of the table has to be equal.
    expect(large['accounts']!.slice(0, tables['accounts']!.length)).toEqual(tables['accounts']);
    // Repeated uuids could slip in when thousands of rows are added, so uniqueness is tested again
    // at this size.
    expect(new Set(large['accounts']!.map(({ uuid }) => uuid)).size).toBe(large['accounts']!.length);
  });
});

// Moments where planning by day or month goes wrong easily: public holidays, a Saturday and
// Sundays, the turn of the year, the last day of a month, and half an hour before or after
// midnight UTC.
it.each([
  '2026-12-25T12:00:00Z',
  '2026-12-26T23:30:00Z',
  '2026-12-31T23:30:00Z',
  '2027-01-01T00:30:00Z',
  '2027-01-31T10:00:00Z',
  '2027-02-28T12:00:00Z',
])('gives every seller with a plan customers to visit today, each once, at %s', time => {
  const { resources } = buildDemo({ now: new Date(time), edition: 'sfa', size: 'demo' });
  // The day in UTC, matched against the start of the event text.
  const today = time.slice(0, 10);
  const events = resources['calendar-events']!.filter(event => String(event['start']).startsWith(today));
  // Events may belong to other things than visits; matching their uuids against the visits table
  // leaves those out.
  const uuids = new Set(events.map(event => event['eventable_uuid']));
  const visits = Map.groupBy(
    resources['visits']!.filter(({ uuid }) => uuids.has(uuid)),
    ({ owner_id }) => owner_id,
  );
  // Without this the loop below would pass on an empty map. Sellers without a visit today are
  // absent from the map, so the number also guards against plans going missing.
  expect(visits.size).toBeGreaterThan(5);
  for (const own of visits.values()) {
    // As many different accounts as visits means that no customer is planned twice for one seller.
    expect(new Set(own.map(visit => visit['account_id'])).size).toBe(own.length);
    expect(own.length).toBeGreaterThanOrEqual(5);
  }
});
