/**
 * Describes as data how records of one resource lead to records of another. Small builder
 * functions produce the `Relation` entries of a table keyed by resource and relation name, and
 * `relationsNamed` looks a name up there, then among relations common to all resources.
 * `RuleCompiler` turns each entry found into a nested SQL query. `modelClass` builds the full type
 * names that tell apart records which may point to several resources.
 */
export const modelClass = (name: string): string => `TarvikPackages\\CrmModel\\Models\\${name}`;

/** Records of `to` whose column `by` equals the own column `from`. */
export interface Relation {
  to: string;
  from: string;
  by: string;
  /**
   * Marks that several records may be related. A rule on a path needs just one of them to match.
   */
  many?: boolean;
  /** Links of many to many: `from` equals its column `own`, its column `other` equals `by`. */
  through?: { resource: string; own: string; other: string };
  /** Holds only for own records with these values. */
  only?: Record<string, string | number>;
  /** Of several, the one with the greatest value here. */
  latest?: string;
  /** Relations that always come along. */
  with?: string[];
  /** Computed attributes that always come along. */
  appends?: string[];
}

/**
 * By default the own record holds the key, as `account_id` does for `account`. `more` is spread
 * last, so it can turn this round: `primaryAddress` compares the own `id` with `account_id` of the
 * address.
 */
const one = (to: string, from: string, more: Partial<Relation> = {}): Relation => ({ to, from, by: 'id', ...more });
/**
 * The related records hold the key: `contacts` of an account are those whose `account_id` equals
 * its `id`. Pass `from` where the key refers to a uuid instead.
 */
const many = (to: string, by: string, from = 'id'): Relation => ({ to, from, by, many: true });
/**
 * Goes through a link resource. For the `surveys` of a visit, `visit-surveys` rows are matched by
 * `visit_id` to the visit's `id`, and their `survey_id` gives the `id` of the survey.
 */
const linked = (to: string, resource: string, own: string, other: string): Relation => ({
  ...many(to, 'id'),
  through: { resource, own, other },
});
/**
 * `entity_uuid` can point to several resources. The relation name decides which one is searched,
 * and an attachment of another kind of record finds no match there.
 */
const attached = (to: string): Relation => many(to, 'uuid', 'entity_uuid');
/**
 * Runs the opposite way to `attached`, from the own `uuid` to `entity_uuid`. Both uses share this
 * link and differ in `type_id` alone.
 */
const reportFiles = (type_id: number): Relation => ({
  ...many('attachments', 'entity_uuid', 'uuid'),
  only: { type_id },
  appends: ['links'],
});

/**
 * These objects are shared by several entries and by `common`, so a change to one applies wherever
 * it stands.
 */
const account = one('accounts', 'account_id');
const campaign = one('campaigns', 'campaign_id');
const product = one('products', 'product_id');
const project = one('projects', 'project_id');
const specification = one('specifications', 'specification_id');
const survey = one('surveys', 'survey_id');
const visit = one('visits', 'visit_id');
const owner = one('users', 'owner_id');

/**
 * The outer key is the resource a path starts from, the inner key the name used in the path. A
 * list stands for a relation that leads to different resources: `attendable` is a user or a
 * contact, depending on `attendable_type`. Both alternatives use `attendable_id`, so without
 * `only` a contact could match a user with the same id.
 */
const relations: Record<string, Record<string, Relation | Relation[]>> = {
  accounts: {
    primaryAddress: one('addresses', 'id', { by: 'account_id' }),
    parent: one('accounts', 'parent_id'),
    lastVisit: one('visits', 'id', { by: 'account_id', latest: 'checkout_datetime', with: ['calendarEvent'] }),
    lastDirectOrder: one('direct-orders', 'id', { by: 'account_id', latest: 'created_at' }),
    ownerDelegations: linked('owner-delegations', 'account-owner-delegations', 'account_id', 'owner_delegation_id'),
    accountTeammembers: many('account-team-members', 'account_id'),
    teammembers: many('teammembers', 'targetable_id'),
    campaigns: linked('campaigns', 'campaign-targets', 'targetable_id', 'campaign_id'),
    contacts: many('contacts', 'account_id'),
    addresses: many('addresses', 'account_id'),
  },
  attachments: {
    visits: attached('visits'),
    surveys: attached('surveys'),
    specifications: attached('specifications'),
    specificationSurfaces: attached('specification-surfaces'),
    accountProductCluster: attached('account-product-clusters'),
  },
  attendees: {
    attendable: [
      one('users', 'attendable_id', { only: { attendable_type: modelClass('User') } }),
      one('contacts', 'attendable_id', { only: { attendable_type: modelClass('Contact') } }),
    ],
    visit: one('visits', 'targetable_id'),
  },
  'calendar-events': { visit: one('visits', 'eventable_uuid', { by: 'uuid' }) },
  'campaign-targets': { campaign, account: one('accounts', 'targetable_id') },
  'campaign-visits': {
    campaign,
    surveys: linked('surveys', 'campaign-visit-surveys', 'campaign_visit_id', 'survey_id'),
  },
  campaigns: { visits: many('campaign-visits', 'campaign_id') },
  'direct-orders': { account, campaign, products: many('direct-order-products', 'direct_order_uuid', 'uuid') },
  'direct-order-products': { product, directOrder: one('direct-orders', 'direct_order_uuid', { by: 'uuid' }) },
  'document-folders': { parentFolder: one('document-folders', 'parent_folder_id') },
  documents: { folder: one('document-folders', 'folder_id') },
  'product-product-colors': { product, productColor: one('product-colors', 'product_color_id') },
  'product-product-filters': { product, productFilter: one('product-filters', 'product_filter_id') },
  'specification-documents': {
    templates: reportFiles(5500001),
    specificationAttachments: reportFiles(5500002),
  },
  surveys: {
    visits: linked('visits', 'visit-surveys', 'survey_id', 'visit_id'),
    questions: many('survey-questions', 'survey_id'),
    sections: many('survey-sections', 'survey_id'),
    responses: many('survey-responses', 'survey_id'),
  },
  'survey-answers': { surveyResponse: one('survey-responses', 'survey_response_uuid', { by: 'uuid' }) },
  tasks: { taskables: many('tasks', 'uuid', 'uuid') },
  visits: {
    calendarEvent: one('calendar-events', 'uuid', { by: 'eventable_uuid' }),
    primaryCampaign: one('campaigns', 'primary_campaign_id'),
    distributionSurveys: many('distribution-surveys', 'visit_id'),
    pricingSurveys: many('pricing-surveys', 'visit_id'),
    surveys: linked('surveys', 'visit-surveys', 'visit_id', 'survey_id'),
    attendees: many('attendees', 'targetable_uuid', 'uuid'),
    visitPlan: one('visit-plans', 'visit_plan_uuid', { by: 'uuid' }),
  },
};

/**
 * Used for resources without an entry of their own, such as `owner` of `products`. It isn't
 * checked here that the resource has the key column.
 */
const common: Record<string, Relation> = { owner, account, project, specification, survey, visit };

/** The ways in which a relation can hold: one, or one for each type of record that it may lead to. */
export function relationsNamed(resource: string, name: string): Relation[] {
  // An entry of the resource itself takes precedence over a common one of the same name.
  const found = relations[resource]?.[name] ?? common[name];
  // An unknown name gives an empty list, which `RuleCompiler` answers with 422.
  return found === undefined ? [] : [found].flat();
}
