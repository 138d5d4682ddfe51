import type { FastifyRequest } from 'fastify';
import { ApprovalStatus } from './approval-codes.ts';
import { visitPlanDashboard } from './dashboard.ts';
import type { Row } from './demo/types.ts';
import { Failure } from './failure.ts';
import type { BackEnd } from './main-api.ts';
import { resources } from './resources.ts';
import { modelClass } from './relations.ts';
import type { Store } from './store.ts';

type Action = (request: FastifyRequest, backEnd: BackEnd) => unknown;

interface SurveyGroup {
  campaign_id: unknown;
  campaign_name: unknown;
  surveys: object[];
}

const ORDER_SENT = 9980003;

const uuidOf = (request: FastifyRequest): string => (request.params as { uuid: string }).uuid;
const bodyOf = (request: FastifyRequest): Partial<Row> => (request.body ?? {}) as Partial<Row>;

const requestApproval =
  (name: string): Action =>
  (request, { approvals }) =>
    approvals.request(resources[name]!, uuidOf(request), bodyOf(request), request.viewer);

const entries = (surveys: Row[]): object[] =>
  [...new Map(surveys.map(survey => [survey.id, survey])).values()].map(survey => ({
    survey_id: survey.id,
    survey_title: survey['title'],
    is_available: true,
  }));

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

/** The surveys of the account's campaigns and those of the visit itself. */
const visitSurveys: Action = (request, { records }) => {
  const include = 'surveys,account.campaigns.visits.surveys';
  const [visit] = records.shape('visits', [records.find('visits', uuidOf(request))], { include });
  const own: SurveyGroup = { campaign_id: null, campaign_name: null, surveys: entries(included(visit, 'surveys')) };
  return [...surveysOf(included(visit, 'account')[0]), own].filter(({ surveys }) => surveys.length > 0);
};

const included = (row: Row | undefined, relation: string): Row[] =>
  [(row?.[relation] as { data?: Row | Row[] } | undefined)?.data ?? []].flat();

/** A visit with its calendar event, made online. */
const createVisit: Action = (request, { records }) => {
  const { start, end, location, body, subject, campaign_visit_id, ...values } = bodyOf(request);
  const [planned] = records.store.rows('campaign-visits', 'id = ?', Number(campaign_visit_id ?? 0));
  const visit = records.create(
    resources['visits']!,
    { status_id: 350001, location, ...values, primary_campaign_id: planned?.['campaign_id'] ?? null },
    request.viewer,
    false,
  );
  const eventable = { eventable_type: modelClass('Visit'), eventable_uuid: visit.uuid };
  const event = { start, end, location, body, subject, ...eventable, owner_id: visit.owner_id };
  records.create(resources['calendar-events']!, event, request.viewer, false);
  const { include = '' } = request.query as { include?: string };
  return records.shape('visits', [visit], { include: ['calendarEvent', include].filter(Boolean).join() })[0];
};

const requestCancellation: Action = (request, { records }) => {
  const order = records.find('direct-orders', uuidOf(request));
  if (order['approval_status_id'] !== ApprovalStatus.approved) throw new Failure(422, 'The order is not approved');
  return records.change('direct-orders', order, {
    cancellation_reason: bodyOf(request)['cancellation_reason'],
    approval_status_id: ApprovalStatus.inCancellation,
    request_cancellation: 0,
  });
};

/** The files that answer survey questions name their answer; it knows them by their file name. */
const answerAttachments: Action = (request, { records: { store } }) => {
  const { user } = request.params as { user: string };
  const { since = '' } = request.query as { since?: string };
  const condition = `deleted_at IS NULL AND owner_id = ? AND updated_at >= ?
    AND ${store.column('attachments', 'entity')} = 'surveys'`;
  return store.rows('attachments', condition, Number(user), since.replaceAll('"', '')).map(row => ({
    ...row,
    survey_answer_uuid:
      row['survey_answer_uuid'] ?? row['related_model_uuid'] ?? answerWith(store, String(row['path'])),
  }));
};

const answerWith = (store: Store, file: string): string | null =>
  store.rows('survey-answers', `instr(${store.column('survey-answers', 'answer')}, ?) > 0`, file)[0]?.uuid ?? null;

const reportData: Action = (request, { records }) => {
  const [specification] = records.shape('specifications', [records.find('specifications', uuidOf(request))], {
    include: 'project',
  });
  return { ...specification, adviceNumber: `ADV-${String(specification!.id).padStart(6, '0')}` };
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
  'PUT /direct-orders/:uuid/request-cancellation': requestCancellation,
  'POST /direct-orders/send-to-order-handling': (request, { records }) => {
    const order = records.find('direct-orders', String(bodyOf(request).uuid));
    return records.change('direct-orders', order, { send_status_id: ORDER_SENT });
  },
  'GET /survey-answers/attachments/:user': answerAttachments,
  'GET /specifications/:uuid/report-data': reportData,
  'POST /specifications/:uuid/send-report': (request, { records }) => {
    records.find('specifications', uuidOf(request));
    return null;
  },
};
