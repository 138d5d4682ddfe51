/*
 * Maps a method and path, written as one string, to the function that does the work for it. Most
 * functions find a record by the uuid in the path, then change it through the records, hand it to
 * the approvals or shape it into an answer. The two survey actions share helpers that flatten the
 * nested relations of a shaped row into groups per campaign. Helpers declared further down as
 * constants are called while a request is handled, when the module has loaded, so their order in
 * the text does no harm.
 */
import type { FastifyRequest } from 'fastify';
import { visitPlanDashboard } from './dashboard.ts';
import { chapterNames, reportData } from './demo/report-text.ts';
import type { Row, StdListOptions } from './demo/types.ts';
import { Failure } from './failure.ts';
import type { BackEnd } from './main-api.ts';
import { resources } from './resources.ts';
import { modelClass } from './relations.ts';
import { catalogResource } from './seed.ts';
import type { Store } from './store.ts';

type Action = (request: FastifyRequest, backEnd: BackEnd) => unknown;

interface SurveyGroup {
  campaign_id: unknown;
  campaign_name: unknown;
  surveys: { survey_id: unknown; survey_title: unknown; is_available: boolean }[];
}

const ORDER_SENT = 9980003;

const uuidOf = (request: FastifyRequest): string => (request.params as { uuid: string }).uuid;
/**
 * Without a body the actions get an empty object, so they can destructure it or read a field
 * without a test first.
 */
const bodyOf = (request: FastifyRequest): Partial<Row> => (request.body ?? {}) as Partial<Row>;

/**
 * Builds the action for one resource. The name must be a key of the resources, as the lookup is
 * used without a test.
 */
const requestApproval =
  (name: string): Action =>
  (request, { approvals }) =>
    approvals.request(resources[name]!, uuidOf(request), bodyOf(request), request.viewer);

/**
 * Keying by id lets a survey that hangs on several visits come out once: ids 4, 7, 4 give two
 * entries, 4 and then 7. Availability starts as true; visitSurveys works out the real value
 * afterwards.
 */
const entries = (surveys: Row[]): SurveyGroup['surveys'] =>
  [...new Map(surveys.map(survey => [survey.id, survey])).values()].map(survey => ({
    survey_id: survey.id,
    survey_title: survey['title'],
    is_available: true,
  }));

/**
 * Without an account the result is an empty list. Campaigns without surveys are still in it, so
 * both callers filter them out.
 */
const surveysOf = (account: Row | undefined): SurveyGroup[] =>
  included(account, 'campaigns').map(campaign => ({
    campaign_id: campaign.id,
    campaign_name: campaign['name'],
    surveys: entries(included(campaign, 'visits').flatMap(visit => included(visit, 'surveys'))),
  }));

const accountSurveys: Action = (request, { records }) => {
  const include = 'campaigns.visits.surveys';
  const [account] = records.shape('accounts', [records.find('accounts', uuidOf(request))], { include });
  return surveysOf(account).filter(({ surveys }) => surveys.length > 0);
};

/** The surveys of the account's campaigns and those of the visit itself; one that was completed can't be had again. */
const visitSurveys: Action = (request, { records }) => {
  const include = 'surveys,account.campaigns.visits.surveys';
  const [visit] = records.shape('visits', [records.find('visits', uuidOf(request))], { include });
  // Surveys on the visit itself belong to no campaign. Campaign 0 stands for that and matches what
  // key makes of a response without a campaign.
  const own: SurveyGroup = { campaign_id: 0, campaign_name: null, surveys: entries(included(visit, 'surveys')) };
  // A null campaign and campaign 0 both give "12 0" for survey 12. The space keeps survey 1 of
  // campaign 23 apart from survey 12 of campaign 3.
  const key = (survey: unknown, campaign: unknown) => `${survey} ${campaign || 0}`;
  const responses = records.store.rows(
    'survey-responses',
    `${records.store.column('survey-responses', 'respondable_id', true)} = ?`,
    visit!.id!,
  );
  // The id alone is not enough: a response to another kind of record can carry the same number, so
  // the type is compared too. Deleted and incomplete responses leave the survey available.
  const complete = new Set(
    responses
      .filter(row => row['complete'] && !row.deleted_at && row['respondable_type'] === modelClass('Visit'))
      .map(row => key(row['survey_id'], row['campaign_id'])),
  );
  // Completion counts per pair of survey and campaign, so a survey completed for one campaign can
  // still be had for another.
  return [...surveysOf(included(visit, 'account')[0]), own]
    .filter(({ surveys }) => surveys.length > 0)
    .map(({ surveys, ...group }) => ({
      ...group,
      surveys: surveys.map(survey => ({
        ...survey,
        is_available: !complete.has(key(survey.survey_id, group.campaign_id)),
      })),
    }));
};

/**
 * A relation sits under data as one row or as a list, and flat makes a list of both. A missing
 * row, relation or data gives an empty list.
 */
const included = (row: Row | undefined, relation: string): Row[] =>
  [(row?.[relation] as { data?: Row | Row[] } | undefined)?.data ?? []].flat();

/** A visit with its calendar event, made online. */
const createVisit: Action = (request, { records }) => {
  // The fields of the event are taken out here, so that values holds what belongs to the visit
  // alone; location goes to both records.
  const { start, end, location, body, subject, campaign_visit_id, ...values } = bodyOf(request);
  // When no planned campaign visit is found, the visit gets null as its primary campaign. That
  // column comes after the spread below, so the body can't set it, whereas status_id comes before
  // and is a default.
  const [planned] = records.store.rows('campaign-visits', 'id = ?', Number(campaign_visit_id ?? 0));
  const visit = records.create(
    resources['visits']!,
    { status_id: 350001, location, ...values, primary_campaign_id: planned?.['campaign_id'] ?? null },
    request.viewer,
    false,
  );
  // The visit has to be created first, because the event refers to its uuid and takes over its
  // owner.
  const eventable = { eventable_type: modelClass('Visit'), eventable_uuid: visit.uuid };
  const event = { start, end, location, body, subject, ...eventable, owner_id: visit.owner_id };
  records.create(resources['calendar-events']!, event, request.viewer, false);
  // An include of "account" becomes "calendarEvent,account"; the filter drops an empty one, which
  // would leave a comma at the end.
  const { include = '' } = request.query as { include?: string };
  return records.shape('visits', [visit], { include: ['calendarEvent', include].filter(Boolean).join() })[0];
};

/** Material moves once. */
const confirmTransfer: Action = (request, { records }) => {
  const item = records.find('sap-transfer-orders', uuidOf(request));
  const status_id = bodyOf(request)['status_id'];
  if (item['status_id'] === status_id) throw new Failure(422, `Transfer order ${item['Tanum']} is already confirmed`);
  return records.change('sap-transfer-orders', item, { status_id, processed_at: records.clock.now() });
};

/** The files that answer survey questions name their answer, which lists them. */
const answerAttachments: Action = (request, { records: { store } }) => {
  const { user } = request.params as { user: string };
  const { since = '' } = request.query as { since?: string };
  const condition = `deleted_at IS NULL AND owner_id = ? AND updated_at >= ?
    AND ${store.column('attachments', 'entity')} = 'surveys'`;
  // The search through the answers comes last, as it costs a query for each file that names no
  // answer itself.
  return store.rows('attachments', condition, Number(user), since.replaceAll('"', '')).map(row => ({
    ...row,
    survey_answer_uuid: row['survey_answer_uuid'] ?? row['related_model_uuid'] ?? answerWith(store, row.uuid),
  }));
};

/**
 * The uuid may stand anywhere in the text of the answer column; the first answer found counts.
 */
const answerWith = (store: Store, file: string): string | null =>
  store.rows('survey-answers', `instr(${store.column('survey-answers', 'answer')}, ?) > 0`, file)[0]?.uuid ?? null;

/**
 * An underscore marks a catalogue table; names such as visit-plans have hyphens and are read as
 * they are.
 */
const isCatalogTable = (name: string) => name.includes('_');

const dataOfReport: Action = (request, { records }) => {
  const query = request.query as Record<string, string>;
  // Just the text "true" switches a chapter on; a missing parameter or "1" leaves it off.
  const asked = Object.fromEntries(chapterNames.map(name => [name, query[name] === 'true']));
  const lists = records.store.setting<StdListOptions[]>('stdLists') ?? [];
  const bases = lists.find(({ name }) => name === 'SelectionBuildingPartBase')?.options;
  const rows = (name: string) => records.store.rows(isCatalogTable(name) ? catalogResource(name) : name);
  return reportData(rows, records.find('specifications', uuidOf(request)), asked, bases);
};

/** What the main back end does beyond keeping records. */
export const actions: Record<string, Action> = {
  'GET /accounts/available-surveys/:uuid': accountSurveys,
  'GET /visits/available-surveys/:uuid': visitSurveys,
  'POST /visits/upsert': createVisit,
  'GET /mobile-app/visit-plan-dashboard-data': (request, { records }) => visitPlanDashboard(records, request.viewer),
  'PUT /visit-plans/:uuid/request-approval': requestApproval('visit-plans'),
  'PUT /direct-orders/:uuid/request-approval': requestApproval('direct-orders'),
  'PUT /attachments/:uuid/request-approval': requestApproval('attachments'),
  'PUT /visit-plans/:uuid/recall-approval': (request, { approvals }) =>
    approvals.recall(resources['visit-plans']!, uuidOf(request)),
  'PUT /direct-orders/:uuid/request-cancellation': (request, { approvals }) =>
    approvals.requestCancellation(uuidOf(request), bodyOf(request)['cancellation_reason']),
  'PUT /sap-transfer-orders/:uuid': confirmTransfer,
  'POST /direct-orders/send-to-order-handling': (request, { records }) => {
    // This route has no uuid in its path, so the body names the order.
    const order = records.find('direct-orders', String(bodyOf(request).uuid));
    return records.change('direct-orders', order, { send_status_id: ORDER_SENT });
  },
  'GET /survey-answers/attachments/:user': answerAttachments,
  'GET /specifications/:uuid/report-data': dataOfReport,
  'POST /specifications/:uuid/send-report': (request, { records }) => {
    records.find('specifications', uuidOf(request));
    return null;
  },
};
