import { Injectable, inject } from '@angular/core';
import { addressBelow } from '../../core/address';
import { isUnprocessable } from '../../core/failure';
import { Feedback } from '../../core/feedback';
import { parseJson } from '../../core/json';
import { serializeError } from '../../core/serialize-error';
import type { DirectOrder } from '../../data/entities/orders';
import {
  Approval,
  ApprovalStatus,
  ApprovalStepStatus,
  ApprovalType,
  type VisitPlan,
  VisitPlanApprovalStatus,
} from '../../data/entities/visits';
import type { OneOrMany } from '../../data/local-model.service';
import type { RemoteFindParams } from '../../data/remote-params';
import type { LocalRuleQuery } from '../../data/sql/rule-query';
import { allOf, among, anyOf, is, live } from '../../data/sql/rules';
import type { HttpFailure } from '../../platform/http-client';
import { RemoteModelService, type SingleSyncOptions } from '../../sync/remote-model.service';
import { all, changedSince, equal, isIn, notIn } from '../../sync/remote-queries';
import type { Row } from '../../sync/remote-resource';
import { DirectOrderService } from '../orders/direct-order.service';
import { related, user } from '../common/joins';
import { ModelClassName } from '../common/model-classes';
import { columnsToSend, requestAction } from '../common/server-action';
import { VisitPlanService } from '../visits/visit-plan.service';

export interface ApprovalOptions {
  showUiFeedback?: boolean;
}

interface ActionContext {
  logSection?: string;
  options?: ApprovalOptions;
}

export type VisitPlanStep = Approval & { visit_plan_name: string | null; approver_fullname: string | null };

const LATEST_FIRST = { sort: 'updated_at', order: 'DESC' } as const;
const NOT_OPEN = 'Approval status is not open';
const EMAILS_ORDERS = 'order_integration_email_direct_orders';
const FULL_SYNC = 'full-sync';

function isNotOpen(error: unknown): boolean {
  if (!isUnprocessable(error)) return false;
  const answer = parseJson<{ message?: string; status_code?: number }>((error as HttpFailure).error, {});
  return answer.message === NOT_OPEN && answer.status_code === 422;
}

/** The live records whose approval was requested or recalled here and not sent yet. */
const waitingForAction = (uuid?: string): LocalRuleQuery =>
  allOf(live(), anyOf(is('request_approval', 1), is('recall_approval', 1)), ...(uuid ? [is('uuid', uuid)] : []));

/** The steps by which managers approve plans, orders and reports, and the user's part in it. */
@Injectable({ providedIn: 'root' })
export class ApprovalService extends RemoteModelService<Approval> {
  readonly modelType = Approval;
  readonly tableAlias = 'approval';
  readonly modelApiPath = 'approvals';
  override readonly modelStorageKey: string = 'approvals';

  protected readonly directOrderService = inject(DirectOrderService);
  protected readonly feedback = inject(Feedback);
  private readonly visitPlanService = inject(VisitPlanService);
  private singleUploads = 0;

  override async getRemoteParams(since: string): Promise<OneOrMany<RemoteFindParams>> {
    // Those decided on, too: who made the plan wants to know why it was rejected.
    const plans = await this.visitPlanService.findLocalP();
    const ids = plans.map(({ id }) => id).filter(id => id);
    const changes = await this.changesBelow('approvable_id', 'integer', ids, since);
    const ofPlans = equal('approvable_type', 'string', ModelClassName.VISIT_PLAN);
    return changes.map(({ rules }) => ({ query: all(ofPlans, ...rules) }));
  }

  /** A rejection that is new to this device ends the work on its plan. */
  override async adaptRemoteRows(rows: Row[]): Promise<Row[]> {
    const isRejection = ({ status_id, approvable_type }: Partial<Approval>) =>
      status_id === ApprovalStepStatus.REJECTED && approvable_type === ModelClassName.VISIT_PLAN;
    const steps = rows.filter(isRejection) as (Row & Partial<Approval>)[];
    if (!steps.length) return rows;
    const known = await this.findLocalWhereP(
      allOf(
        among(
          'uuid',
          steps.map(({ uuid }) => uuid),
        ),
        is('status_id', ApprovalStepStatus.REJECTED),
      ),
    );
    const fresh = steps.filter(step => !known.some(({ uuid }) => uuid === step.uuid));
    await this.visitPlanService.rejectDrafts(fresh.map(({ approvable_id }) => approvable_id!));
    return rows;
  }

  /** A decision that came too late ends no sync of the whole table; the upload of one record reports it. */
  override async updateRemoteP(uuid: string, record: object): Promise<Row> {
    try {
      return await super.updateRemoteP(uuid, record);
    } catch (error) {
      if (!isNotOpen(error)) throw error;
      this.logRefusal(error, 'update-remote');
      if (this.singleUploads) throw error;
      return undefined as unknown as Row;
    }
  }

  override async singleEntitySync(model: Approval, options?: SingleSyncOptions): Promise<Approval> {
    this.singleUploads++;
    try {
      return await super.singleEntitySync(model, options);
    } finally {
      this.singleUploads--;
    }
  }

  /** Answers the uuids of the plans that the server refused. */
  async synchroniseVisitPlanApprovals({
    visitPlanUuid,
    logSection = FULL_SYNC,
    options = {},
  }: { visitPlanUuid?: string } & ActionContext = {}): Promise<string[]> {
    const plans = await this.visitPlanService.findLocalWhereP(waitingForAction(visitPlanUuid));
    this.slog('debug', { number: plans.length }, 'Visit Plans to be approved', logSection);
    const refused: string[] = [];
    for (const visitPlan of plans) {
      const request = { visitPlan, logSection, options };
      const stored = visitPlan.recall_approval
        ? await this.recallApprovalForVisitPlan(request)
        : await this.requestApprovalForVisitPlan(request);
      if (stored === undefined) refused.push(visitPlan.uuid);
    }
    return refused;
  }

  /** Like every action here: the stored record, null after an empty answer, nothing after a refusal. */
  requestApprovalForVisitPlan({
    visitPlan,
    logSection = FULL_SYNC,
  }: { visitPlan: VisitPlan } & ActionContext): Promise<VisitPlan | null | undefined> {
    return this.unlessRefused('requestApprovalForVisitPlan', async () => {
      const { uuid } = visitPlan;
      const body = columnsToSend(this.visitPlanService, visitPlan);
      const request = { uuid, action: 'request-approval', body };
      const answer = await requestAction(this.httpNative, this.visitPlanService, request);
      if (!answer) return null;
      this.slog('debug', { uuid }, 'Visit Plan approval requested, updating locally', logSection);
      return answer.store({ request_approval: 0 });
    });
  }

  recallApprovalForVisitPlan({
    visitPlan,
    logSection = FULL_SYNC,
    options = {},
  }: { visitPlan: VisitPlan } & ActionContext): Promise<VisitPlan | null | undefined> {
    return this.unlessRefused('recallApprovalForVisitPlan', async () => {
      const { uuid } = visitPlan;
      const request = { uuid, action: 'recall-approval', body: { comment: 'Recall with no comment' } };
      const answer = await requestAction(this.httpNative, this.visitPlanService, request);
      if (!answer) return null;
      this.slog('debug', { uuid }, 'Visit Plan recall approval requested, updating locally', logSection);
      const { id, name, approval_status_id } = answer.row as Row & { id: number };
      if (options.showUiFeedback && approval_status_id !== VisitPlanApprovalStatus.DRAFT) {
        this.tell('visitPlanDetail.message.approvalNotRecalled', 'warning', { visitPlan: name });
        await this.updateLocalVisitPlanApprovalWithRemote({ visitPlanId: id, logSection });
      }
      return answer.store({ recall_approval: 0 });
    });
  }

  /** Answers the uuids of the orders that the server refused. An order can't be recalled. */
  async synchroniseDirectOrderApprovals({
    directOrderUuid,
    logSection = FULL_SYNC,
    options = {},
  }: { directOrderUuid?: string } & ActionContext = {}): Promise<string[]> {
    const orders = await this.directOrderService.findLocalWhereP(waitingForAction(directOrderUuid));
    this.slog('debug', { number: orders.length }, 'Direct Orders to be approved', logSection);
    const refused: string[] = [];
    for (const directOrder of orders.filter(({ recall_approval }) => !recall_approval)) {
      const stored = await this.requestApprovalForDirecOrder({ directOrder, logSection, options });
      if (stored === undefined) refused.push(directOrder.uuid);
    }
    return refused;
  }

  requestApprovalForDirecOrder({
    directOrder,
    logSection = FULL_SYNC,
    options = {},
  }: { directOrder: DirectOrder } & ActionContext): Promise<DirectOrder | null | undefined> {
    const request = async () => {
      const { uuid } = directOrder;
      const body = columnsToSend(this.directOrderService, directOrder);
      const request = { uuid, action: 'request-approval', body };
      const answer = await requestAction(this.httpNative, this.directOrderService, request);
      if (!answer) return null;
      this.slog('debug', { uuid }, 'Direct Order approval requested, updating locally', logSection);
      if (options.showUiFeedback) await this.tellWhatFollows(answer.row['approval_status_id'] as ApprovalStatus);
      return answer.store({ request_approval: 0, approval_refusal: null });
    };
    return this.unlessRefused('requestApprovalForDirecOrder', request, error =>
      this.directOrderService.settleRefusedRequest(directOrder, error),
    );
  }

  /** Answers the report as the server has it now; the caller stores it, and tells of a refusal. */
  requestApprovalForAttachment({
    reportUuid,
    logSection = FULL_SYNC,
    settle,
  }: {
    reportUuid: string;
    logSection?: string;
    settle?: (error: unknown) => Promise<void>;
  }): Promise<Row | null | undefined> {
    const request = async () => {
      const { headers } = await this.getRequestOptionsHeaderObject();
      const url = addressBelow(this.apiUrl('attachments'), reportUuid, 'request-approval');
      const { data } = await this.httpNative.put(url, {}, headers);
      if (!data) return null;
      this.slog('debug', { uuid: reportUuid }, 'Attachment approval requested, updating locally', logSection);
      return JSON.parse(data).data;
    };
    return this.unlessRefused('requestApprovalForAttachment', request, settle);
  }

  /** The server's steps of the plan replace the local ones, unsent decisions included. */
  async updateLocalVisitPlanApprovalWithRemote({
    visitPlanId,
    logSection = 'updateLocalVisitPlanApprovalWithRemote',
  }: {
    visitPlanId: number;
    logSection?: string;
  }): Promise<void> {
    const rows = await this.findRemoteP({
      query: all(
        equal('approvable_type', 'string', ModelClassName.VISIT_PLAN),
        equal('approvable_id', 'integer', visitPlanId),
      ),
    });
    const details = { visit_plan_id: visitPlanId, number: rows.length };
    this.slog('debug', details, 'Updating local approvals for a single visit plan.', logSection);
    await this.storeFromServer(rows, { guarded: false });
  }

  /** The latest step of the plan's approval on this device: who decided, and why. */
  async findLastVisitPlanStep(visitPlanId: number | null, status?: ApprovalStepStatus): Promise<VisitPlanStep | null> {
    const ofPlan = [is('approvable_type', ModelClassName.VISIT_PLAN), among('approvable_id', [visitPlanId])];
    const kind = status ? is('status_id', status) : is('type_id', ApprovalType.APPROVAL);
    const query = { ...allOf(live(), ...ofPlan, kind), orderBy: LATEST_FIRST, limit: 1 };
    const [last] = await this.findLocalWhereP(query, [
      { ...related('visit_plans', 'visit_plan', 'approvable_id'), columns: ['name'] },
      { ...user('approver', 'approver_id'), columns: ['fullname'] },
    ]);
    return (last as VisitPlanStep | undefined) ?? null;
  }

  findApprovalsForModelP(ids: number[], approvableType: string, since?: string): Promise<Row[]> {
    return this.findRemoteP({
      query: all(
        equal('approvable_type', 'string', approvableType),
        isIn('approvable_id', 'integer', ids),
        notIn('status_id', 'integer', [ApprovalStepStatus.IGNORED, ApprovalStepStatus.NONE]),
        changedSince(since),
      ),
    });
  }

  protected tell(key: string, color: 'success' | 'warning', params: Record<string, unknown> = {}): void {
    this.feedback.presentI18nToast(key, color, true, 'OK', params);
  }

  private async tellWhatFollows(status: ApprovalStatus): Promise<void> {
    const prefix = 'orderDetail.message.info.';
    if (status === ApprovalStatus.IN_APPROVAL) this.tell(`${prefix}orderSumbitedForApproval`, 'success');
    if (status !== ApprovalStatus.APPROVED) return;
    const user = await this.getAuthenticatedUserP();
    this.tell(`${prefix}${user?.hasPermissions([EMAILS_ORDERS]) ? 'orderSubmitedEmail' : 'orderSubmited'}`, 'success');
  }

  private async unlessRefused<R>(
    section: string,
    work: () => Promise<R>,
    settle?: (error: unknown) => Promise<void>,
  ): Promise<R | undefined> {
    try {
      return await work();
    } catch (error) {
      if (!isUnprocessable(error)) throw error;
      this.logRefusal(error, section);
      await settle?.(error);
      return undefined;
    }
  }

  private logRefusal(error: unknown, section: string): void {
    const details = { error_object_stringified: JSON.stringify(serializeError(error)) };
    this.slog('warn', details, 'Approval error intercepted', section);
  }
}
