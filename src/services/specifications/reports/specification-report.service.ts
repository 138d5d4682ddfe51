import { Injectable, inject } from '@angular/core';
import { addressBelow } from '../../../core/address';
import { environment } from '../../../core/environment';
import { Feedback } from '../../../core/feedback';
import { maskSecrets } from '../../../core/mask';
import { serializeError } from '../../../core/serialize-error';
import { type AuthToken, authorization, TOKEN_KEY } from '../../../core/signed-in-user';
import { Translator } from '../../../core/translator';
import { Specification } from '../../../data/entities/projects';
import { Attachment, SpecificationAttachmentType } from '../../../data/entities/tasks';
import { type Approval, ApprovalStatus, ApprovalStepStatus } from '../../../data/entities/visits';
import type { RemoteFindParams } from '../../../data/remote-params';
import type { RuleGroup } from '../../../data/sql/rule-query';
import { allOf, is, live } from '../../../data/sql/rules';
import type { HttpHeaders, HttpResponse } from '../../../platform/http-client';
import { RemoteModelService } from '../../../sync/remote-model.service';
import { all, equal } from '../../../sync/remote-queries';
import { reasonOf } from '../../../sync/refusal';
import type { Row } from '../../../sync/remote-resource';
import { metaText } from '../../attachments/meta-text';
import { ApprovalService } from '../../approvals/approval.service';
import { liveValues } from '../../live-values';
import { included } from '../../common/included';
import { ModelClassName } from '../../common/model-classes';
import { generationRequest } from './generation-request';
import { DOCUMENT_LIMIT, OrderedDocument } from './ordered-document.service';
import { type DgsError, ReportDataFailure, toDgsError } from './dgs-error';
import type { GenerationAnswer, ReportChapter, ReportData, ReportDocument, ReportEmail } from './report-records';

export interface ReportOrder {
  specification: Specification;
  template: ReportDocument;
  reportChapters: ReportChapter[];
  attachments: ReportDocument[];
  uiFeedback?: boolean;
  /** The same when an order is carried out anew. */
  syncId?: string;
}

type Parameters = Record<string, unknown>;

const isReport = is('type_id', SpecificationAttachmentType.SPECIFICATION_REPORT);
const IN_APPROVAL = allOf(live(), is('approval_status_id', ApprovalStatus.IN_APPROVAL), isReport);
const decisions: unknown[] = [ApprovalStatus.APPROVED, ApprovalStatus.REJECTED];

/** Reports are made and kept by the back ends; the device holds their records, without the files. */
@Injectable({ providedIn: 'root' })
export class SpecificationReportService extends RemoteModelService<Attachment> {
  readonly modelType = Attachment;
  readonly tableAlias = 'attachments';
  readonly modelApiPath = 'attachments';
  /** The name under which devices already keep the date of the last sync. */
  override readonly modelStorageKey = 'null';

  private readonly approvalService = inject(ApprovalService);
  private readonly feedback = inject(Feedback);
  private readonly orderedDocument = inject(OrderedDocument);
  private readonly translator = inject(Translator);

  // Generation

  /** Fails with a `DgsError`. */
  async generateReport(order: ReportOrder): Promise<GenerationAnswer> {
    const { specification, template, reportChapters, attachments, uiFeedback = false, syncId = '' } = order;
    try {
      const { id: template_id, name: template_name, url: template_url } = template;
      const details = { specification_id: specification.id, template_id, template_name, template_url };
      this.logGeneration('debug', details, 'Report generation started.');
      const asked = this.getSpecificationTypesParams(specification, reportChapters);
      const data = await this.getSpecificationRemoteDataP(specification.uuid, asked);
      Object.assign(data, this.getSpecificationTypesParams(specification, reportChapters, 'dgs_param'));
      const title = data.adviceNumber ?? '';
      const answer =
        (await this.orderedDocument.make(
          syncId,
          async () => (await this.findReportsP(title)).map(({ uuid }) => uuid as string),
          () => this.generateSpecificationReportP(data, template, attachments),
        )) ?? {};
      if (uiFeedback) {
        await this.keepRecord(title);
        this.events.publish('report:generated', answer);
      }
      return answer;
    } catch (error) {
      const details = { specification_id: specification?.id, error_message: (error as Error)?.message };
      this.logGeneration('error', { ...details, ...stringified(error) }, 'Error generating specification report');
      throw this.handleDGSError(error, uiFeedback);
    }
  }

  /** The report exists by now; its record also comes with the next full sync. */
  private async keepRecord(title: string): Promise<void> {
    try {
      await this.saveGeneratedReport(title);
    } catch (error) {
      this.logGeneration('warn', { title, ...stringified(error) }, 'The record of the new report cannot be read.');
    }
  }

  /** Which chapters the report has, under the names of one of the two back ends. */
  getSpecificationTypesParams(
    _specification: Specification,
    chapters: ReportChapter[],
    key: 'id' | 'dgs_param' = 'id',
  ): Record<string, boolean> {
    return { kis: true, ...Object.fromEntries(chapters.map(chapter => [chapter[key], chapter.value])) };
  }

  async getSpecificationRemoteDataP(uuid: string, parameters: Parameters): Promise<ReportData> {
    const url = addressBelow(this.apiUrl('specifications'), uuid, 'report-data');
    const params = this.parseParams(parameters);
    const details = { url, method: 'GET', params: JSON.stringify(params) };
    this.logGeneration('debug', details, 'Getting specification report data');
    try {
      const get = (headers: HttpHeaders) => this.httpNative.get(url, params, { ...headers, Localize: 'true' });
      return (await this.read<ReportData | undefined>(get)) || {};
    } catch (error) {
      throw new ReportDataFailure(url, error);
    }
  }

  parseParams(parameters: Parameters): Record<string, string> {
    const texts = Object.entries(parameters).map(([name, value]) => [
      name,
      typeof value === 'string' ? value : JSON.stringify(value),
    ]);
    return Object.fromEntries(texts);
  }

  async generateSpecificationReportP(
    data: ReportData,
    template: ReportDocument,
    attachments: ReportDocument[],
  ): Promise<GenerationAnswer> {
    const { baseUrl, prefix, version, serviceToken } = environment.dgs;
    const url = `${baseUrl}/${prefix}/${version}/document/generate`;
    const headers = { Authorization: `Bearer ${serviceToken}`, 'Content-Type': 'application/json' };
    const token = await this.storage.get<AuthToken>(TOKEN_KEY);
    const body = generationRequest(data, template, attachments, token ? authorization(token) : '');
    const details = { template_url: template.url, dgs_url: url, method: 'POST', specification_id: data.id };
    const sent = { params: JSON.stringify(maskSecrets(body)), headers: maskSecrets(headers) };
    this.logGeneration('info', { ...details, ...sent }, 'Generating report at DGS');
    return (
      (await this.read<GenerationAnswer | undefined>(() => this.httpNative.post(url, body, headers, DOCUMENT_LIMIT))) ||
      {}
    );
  }

  /** Earlier versions carry the same title and are refreshed with the new one. */
  async saveGeneratedReport(title: string): Promise<void> {
    await this.storeReports(await this.findReportsP(title));
  }

  private findReportsP(title: string): Promise<Row[]> {
    return this.findRemoteP({ query: all(equal('title', 'string', title)), include: ['specifications'] });
  }

  handleDGSError(error: unknown, uiFeedback = false): DgsError {
    const dgsError = toDgsError(error, unreadable =>
      this.logGeneration(
        'error',
        { error: serializeError(unreadable), ...stringified(unreadable) },
        'Could not convert the DGS error to JSON Object.',
      ),
    );
    const { summary, explanation, errors } = dgsError;
    const details = { error_summary: summary, error_explanation: explanation, error_list: errors };
    this.logGeneration('error', details, 'Error from DGS server');
    if (uiFeedback) this.createReportErrorModal(dgsError);
    return dgsError;
  }

  /** Whoever has a screen shows it. */
  createReportErrorModal(dgsError: DgsError): void {
    this.events.publish('report:failed', dgsError);
  }

  // Sending and listing

  sendReportEmail(specificationUuid: string, email: ReportEmail): Promise<HttpResponse> {
    const endpoint = addressBelow(this.apiUrl('specifications'), specificationUuid, 'send-report');
    const details = {
      section: 'send-specification-report-email',
      specification_uuid: specificationUuid,
      report_uuid: email.report_uuid,
      endpoint,
      mail_data: email,
      mail_data_object_stringified: JSON.stringify(email),
    };
    void this.logger.debug(details, 'Send specification report email.');
    return this.getRequestOptionsHeaderObject().then(({ headers }) => this.httpNative.post(endpoint, email, headers));
  }

  async findRemoteReportsP(specificationUuid: string): Promise<Row[]> {
    const url = addressBelow(this.apiUrl('specifications'), specificationUuid, 'attachments');
    const details = { section: 'find-reports-remote', url, method: 'GET' };
    void this.logger.debug(details, 'Getting the list of all remote reports');
    return (await this.read<Row[] | undefined>(headers => this.httpNative.get(url, {}, headers))) || [];
  }

  // Approval

  /**
   * The server also refuses a second request, when only its answer to the first was lost: then the report takes its way.
   * Else the user hears why.
   */
  async settleRefusedRequest(uuid: string, error: unknown): Promise<void> {
    const server = await this.findOneRemoteP({ uuid, params: { include: ['specifications'] } });
    const [report] = await this.storeReports([server]);
    this.events.publish('report:updated', report!);
    if (![ApprovalStatus.OPEN, ApprovalStatus.REJECTED].includes(report!.approval_status_id!)) return;
    const reason = reasonOf(error) || (await this.translator.translate('orderDetail.message.warning.noReason'));
    const specName = included(server, 'specifications')[0]?.['name'];
    const params = { id: report!.id, specName, reason };
    this.feedback.presentI18nToast('reports.message.info.reportNotAccepted', 'warning', true, 'OK', params);
  }

  async countInApprovalReports(): Promise<boolean> {
    return (await this.countWhereP(IN_APPROVAL)) > 0;
  }

  /** Nothing holds the polling back at present. */
  checkLockAutoSyncExpired(): boolean {
    return true;
  }

  /** One report that cannot be read must not keep the others from being asked for. */
  async updateReportsInAprroval({
    reportIds,
    uiFeedback = false,
  }: {
    reportIds: string[];
    uiFeedback?: boolean;
  }): Promise<void> {
    const details = { section: 'updating-orders-in-approval', number: reportIds.length };
    void this.logger.debug(details, 'Fething for specification reports with in approval status.');
    const failures: unknown[] = [];
    for (const uuid of reportIds) {
      try {
        const report = await this.checkForReportApprovalStatusRemotely(uuid);
        if (report) {
          const name = included(report, 'specifications')[0]?.['name'] as string | undefined;
          await this.announceDecision(report as unknown as Attachment, name, uiFeedback);
        }
      } catch (error) {
        if (!(await this.hideIfGone(uuid, error))) failures.push(error);
      }
    }
    if (failures.length) throw failures[0];
  }

  /** The server's report once it is decided, else null. */
  async checkForReportApprovalStatusRemotely(uuid: string, headers?: HttpHeaders): Promise<Row | null> {
    const url = addressBelow(this.apiUrl('attachments'), uuid);
    const report = await this.read<Row>(own => this.httpNative.get(url, { include: 'specifications' }, headers ?? own));
    if (!decisions.includes(report['approval_status_id'])) return null;
    await this.storeReports([report]);
    return report;
  }

  private async announceDecision(
    { id, uuid, approval_status_id }: Attachment,
    specName: string | undefined,
    uiFeedback: boolean,
  ): Promise<void> {
    const steps = await this.readSteps(id!);
    if (uiFeedback) {
      const approved = approval_status_id === ApprovalStatus.APPROVED;
      const refusal = latest(steps.filter(step => step.status_id === ApprovalStepStatus.REJECTED));
      this.feedback.presentI18nToast(
        `reports.message.info.${approved ? 'reportApproved' : 'reportRejected'}`,
        approved ? 'success' : 'warning',
        !approved,
        undefined,
        { id, specName, approvalRejection: refusal?.comment ?? '' },
      );
    }
    this.events.publish('report:updated', { uuid, approval_status_id });
  }

  /** The report is stored by now and not asked for again, so its decision is told also when its steps cannot be read. */
  private async readSteps(reportId: number): Promise<Approval[]> {
    try {
      const steps = await this.approvalService.findApprovalsForModelP([reportId], ModelClassName.ATTACHMENT);
      return await this.approvalService.storeFromServer(steps);
    } catch (error) {
      this.slog('warn', stringified(error), 'The steps of the approval cannot be read.', 'updating-orders-in-approval');
      return [];
    }
  }

  /** What the approver has said last, also about an earlier request. */
  async findApprovalComment(reportId: number | null): Promise<string | null> {
    const ofReport = { approvable_type: ModelClassName.ATTACHMENT, approvable_id: reportId, deleted_at: null };
    const steps = await this.approvalService.findLocalP(ofReport);
    return latest(steps.filter(({ comment }) => comment))?.comment ?? null;
  }

  // Synchronisation

  override async synchroniseP(): Promise<void> {
    const waiting = await this.findLocalWhereP(IN_APPROVAL);
    await super.synchroniseP();
    await this.removeRemoteDeletedLocalData(allOf(isReport));
    for (const { uuid } of waiting) await this.announceIfDecided(uuid);
  }

  /** Nobody asks for a decided report again, so whoever learns of the decision tells it. */
  private async announceIfDecided(uuid: string): Promise<void> {
    const report = await this.findOneLocalP({ uuid, deleted_at: null });
    if (!report || !decisions.includes(report.approval_status_id)) return;
    const specifications = this.databaseService.getRepository(Specification);
    const specification = await specifications.findOneBy({ id: report.specification_id! });
    await this.announceDecision(report, specification?.name ?? undefined, true);
  }

  override async getRemoteParams(since: string): Promise<RemoteFindParams[]> {
    const ids = await liveValues(this.databaseService, Specification, 'id');
    const reports = equal('type_id', 'integer', SpecificationAttachmentType.SPECIFICATION_REPORT);
    const changes = await this.changesBelow('specifications.id', 'integer', ids, since);
    return changes.map(query => ({ query: all(...query.rules, reports), include: ['specifications'], limit: 1000 }));
  }

  override async getLocalRules(): Promise<RuleGroup> {
    return allOf(isReport);
  }

  override adaptRemoteRows(rows: Row[]): Row[] {
    return rows.map(row => this.setSpecificationId({ ...row, ...metaText(row) }));
  }

  setSpecificationId(row: Row): Row {
    const [specification] = included<{ id: number }>(row, 'specifications');
    return specification ? { ...row, specification_id: specification.id } : row;
  }

  /** Nobody edits a report on the device, so the server's record always counts. */
  storeReports(rows: Row[]): Promise<Attachment[]> {
    return this.storeFromServer(this.adaptRemoteRows(rows), { guarded: false });
  }

  private logGeneration(level: 'error' | 'warn' | 'info' | 'debug', details: object, message: string): void {
    void this.logger[level]({ section: 'generate-report', ...details }, message);
  }
}

/** Ids grow with every request and its steps. */
const latest = (steps: Approval[]) => steps.toSorted((a, b) => (b.id ?? 0) - (a.id ?? 0)).at(0);

const stringified = (error: unknown) => ({ error_object_stringified: JSON.stringify(serializeError(error)) });
