import { Injectable, Injector, inject } from '@angular/core';
import { Events } from '../core/events';
import { isSignedOut } from '../core/failure';
import { Feedback } from '../core/feedback';
import { LoggerService } from '../core/logger.service';
import type { BaseModel } from '../data/base.model';
import { DatabaseService } from '../data/database.service';
import { RECORD_LINKS } from '../data/record-links';
import { toEntity } from '../data/entity-copy';
import type { ModelClass } from '../data/models';
import { SpecificationAttachmentType } from '../data/entities/tasks';
import { ApprovalStatus } from '../data/entities/visits';
import type { UploadedTable } from '../data/uploaded-tables';
import { KeyValueStorage } from '../platform/key-value-storage';
import { ApprovalService } from '../services/approvals/approval.service';
import { DirectOrderApprovalService } from '../services/approvals/direct-order-approval.service';
import { StoreSurveyAnswerAttachmentService } from '../services/attachments/store-survey-answer-attachment.service';
import { VisitAttachmentService } from '../services/attachments/visit-attachment.service';
import {
  type ReportOrder,
  SpecificationReportService,
} from '../services/specifications/reports/specification-report.service';
import { SpecificationService } from '../services/specifications/specification.service';
import { StoreSurveyService } from '../services/surveys/store-survey.service';
import { StoreVisitService } from '../services/visits/store-visit.service';
import { JobQueueService } from '../sync/job-queue/job-queue.service';
import type { JobOutcome } from '../sync/job-queue/job-request';
import { DeleteObjectsService } from './delete-objects.service';
import { ProcessHooksService } from './hooks/process-hooks.service';
import { isRecoverable } from './sync-failure';
import { type SyncModalOptions, SyncType } from './sync-info';
import { SyncService } from './sync.service';
import type { SingleEntitySyncOptions } from './uploads/single-entity-options';
import { type SingleEntityWork, singleEntityWork } from './uploads/single-entity-work';

export interface SingleEntitySyncParams {
  table: string;
  uuid: string;
  options?: SingleEntitySyncOptions;
  syncId?: string;
}

interface ReportJob extends Omit<ReportOrder, 'specification'> {
  specificationId: number;
}

interface SubmitJob {
  reportUuid: string;
  uiFeedback?: boolean;
  syncId?: string;
}

/** Every public method is the handler of the jobs that name it. */
@Injectable({ providedIn: 'root' })
export class SingleEntitySyncService {
  private readonly events = inject(Events);
  private readonly logger = inject(LoggerService);
  private readonly feedback = inject(Feedback);
  private readonly databaseService = inject(DatabaseService);
  private readonly syncService = inject(SyncService);
  private readonly deleteObjects = inject(DeleteObjectsService);
  private readonly hooks = inject(ProcessHooksService);
  private readonly storage = inject(KeyValueStorage);
  private readonly reportService = inject(SpecificationReportService);
  private readonly injector = inject(Injector);

  async fullSync(): Promise<void> {
    await this.syncService.synchroniseP();
  }

  async triggerSync({
    syncType = SyncType.FULL,
    uiFeedback = false,
    syncId,
  }: SyncModalOptions & { syncId?: string } = {}): Promise<JobOutcome> {
    const { failed, error, skipped } = await this.syncService.openSyncModal({ syncType, uiFeedback });
    if (failed && !isSignedOut(error)) {
      const key = `synchronisation.message.error.${isRecoverable(error) ? 'tryLater' : 'syncError'}`;
      await this.feedback.presentErrorToast({ key, options: { syncId } });
    }
    return { refused: failed || skipped };
  }

  triggerQuickSync({ uiFeedback = false, syncId }: SyncModalOptions & { syncId?: string } = {}): Promise<JobOutcome> {
    return this.triggerSync({ uiFeedback, syncId });
  }

  processAppHooks(): Promise<void> {
    return this.hooks.process();
  }

  removeRemoteDeletedObjectsLocaly({ index }: { index: number }): Promise<void> {
    return this.deleteObjects.deleteLocalObjects(index);
  }

  async generateSpecificationReport({ specificationId, ...order }: ReportJob): Promise<void> {
    const specification = await this.injector.get(SpecificationService).findOneLocalP({ id: specificationId });
    await this.reportService.generateReport({ ...order, specification: specification! });
  }

  async submitReportToApproval({ reportUuid, uiFeedback = false }: SubmitJob): Promise<JobOutcome | void> {
    const report = await this.injector.get(ApprovalService).requestApprovalForAttachment({
      reportUuid,
      logSection: SyncType.SINGLE_ENTITY,
      settle: error => this.reportService.settleRefusedRequest(reportUuid, error),
    });
    if (report === undefined) return { refused: true };
    if (!report) return;
    const [stored] = await this.reportService.storeReports([report]);
    if (uiFeedback) this.events.publish('report:updated', stored);
  }

  async checkForApprovalDirectOrders({ uiFeedback = false } = {}): Promise<void> {
    const approvals = this.injector.get(DirectOrderApprovalService);
    const orderIds = (await approvals.findOrdersInApproval()).map(({ uuid }) => uuid);
    await approvals.updateOrdersInAprroval({ orderIds, uiFeedback });
  }

  async checkForApprovalSpecificationReports({ uiFeedback = false } = {}): Promise<void> {
    const reports = await this.reportService.findLocalP({
      deleted_at: null,
      approval_status_id: ApprovalStatus.IN_APPROVAL,
      type_id: SpecificationAttachmentType.SPECIFICATION_REPORT,
    });
    await this.reportService.updateReportsInAprroval({ reportIds: reports.map(({ uuid }) => uuid), uiFeedback });
  }

  /** How far a representative is in a store, and what he has answered and photographed there, for his manager. */
  async requestVisitSalesRepData({ visitId }: { visitId: number }): Promise<void> {
    try {
      const visit = await this.injector.get(StoreVisitService).fetchOne(visitId);
      if (visit) await this.injector.get(VisitAttachmentService).fetchOfVisit(visit.uuid);
      await this.injector.get(StoreSurveyService).syncOneWayStoreSurveyData(visitId);
      await this.injector.get(StoreSurveyAnswerAttachmentService).syncOneWayRemoteDataByVisit(visitId);
      await this.storage.set(`${visitId}.sales-rep-data`, new Date().toISOString());
      // The rest of it is to be fetched once he has left the store.
      const underWay = `${visitId}.sales-rep-data.under-way`;
      if (visit?.is_checkout_done) await this.storage.remove(underWay);
      else await this.storage.set(underWay, true);
    } finally {
      await this.storage.remove(`${visitId}.sales-rep-data.request`);
    }
  }

  /** Uploads one record, as it is now, with those that depend on it. */
  async singleEntitySync({ table, uuid, options, syncId }: SingleEntitySyncParams): Promise<JobOutcome | void> {
    const all: SingleEntitySyncOptions = {
      syncId,
      ...options,
      sync_type: SyncType.SINGLE_ENTITY,
      model_table: table,
      model_uuid: uuid,
    };
    try {
      const record = await this.readRecord(table, uuid);
      if (!record) {
        this.log(
          { table, options: all, uuid },
          'No model found. It was probably deleted from local before being synced.',
        );
        return;
      }
      this.events.publish('single-entity-sync:started', all);
      const outcome = await this.upload(table, record, all);
      this.publishEnd(all);
      this.events.publish('view:update', all);
      return outcome;
    } catch (error) {
      this.publishEnd(all);
      throw error;
    }
  }

  private async upload(table: string, record: BaseModel, options: SingleEntitySyncOptions): Promise<JobOutcome | void> {
    const work: SingleEntityWork | undefined = singleEntityWork[table as UploadedTable];
    const { id, uuid } = record;
    const sync_id = options.syncId;
    const model_name = this.databaseService.getTableDisplayName(table);
    if (!work) {
      const message = 'Single Entity Sync requested for unsupported Model';
      void this.logger.error({ section: SyncType.SINGLE_ENTITY, table, model_name, id, uuid, sync_id }, message);
      throw new Error(message);
    }
    this.events.publish('sync:started', { sync_type: SyncType.SINGLE_ENTITY, entity_being_synced: { table, uuid } });
    this.log({ model_name, model_id: id, model_uuid: uuid, sync_id }, 'Starting single entity sync');
    const isInSpecification = table.startsWith('specification') || table === 'attachments';
    if (isInSpecification && !record.deleted_at) await this.bringBackSpecifications();
    await this.uploadMissingParents(record);
    const outcome = await work(this.injector, (await this.readRecord(table, uuid)) ?? record, options);
    this.log({ model_table: table, id, uuid, sync_id }, 'Finished single entity sync');
    return outcome;
  }

  /** The rest of what is in them has no jobs, and a report would be made without it. */
  private async bringBackSpecifications(): Promise<void> {
    if (!(await this.injector.get(SpecificationService).bringBackWrittenIn())) return;
    const jobQueue = this.injector.get(JobQueueService);
    const work = { event: 'triggerSync', eventParams: { syncType: SyncType.SPECIFICATIONS } };
    if (!jobQueue.isWaiting(work)) await jobQueue.dispatch({ ...work, name: 'specifications_sync' });
  }

  /** The server links a record only to one that it has, and the parent's own upload may have failed. */
  private async uploadMissingParents(record: BaseModel): Promise<void> {
    if (record.deleted_at) return;
    const alone: SingleEntitySyncOptions = { syncCalendarEvent: false, syncAttendees: false, syncProducts: false };
    for (const link of RECORD_LINKS.filter(({ table }) => table === record.table)) {
      const uuid = (record as unknown as Record<string, string | null>)[link.uuid];
      const parent = uuid && (await this.readRecord(link.parent, uuid));
      if (!parent || parent.id || parent.deleted_at) continue;
      this.log({ table: record.table, uuid: record.uuid, parent: uuid }, 'The record it belongs to goes up first');
      await this.uploadMissingParents(parent);
      await singleEntityWork[link.parent](this.injector, parent, { ...alone, syncVisits: false });
    }
  }

  private async readRecord(table: string, uuid: string): Promise<BaseModel | null> {
    const connection = this.databaseService.getConnection();
    const metadata = connection.entityMetadatas.find(({ tableName }) => tableName === table);
    if (!metadata) throw new Error(`There is no table ${table}`);
    const [row] = await connection.query(`SELECT * FROM "${metadata.tableName}" WHERE uuid = ?`, [uuid]);
    return row ? toEntity(metadata.target as ModelClass<BaseModel>, row) : null;
  }

  private publishEnd(payload: SingleEntitySyncOptions): void {
    this.events.publish('sync:finished', payload);
    this.events.publish('single-entity-sync:finished', payload);
  }

  private log(details: object, message: string): void {
    void this.logger.info({ ...details, section: SyncType.SINGLE_ENTITY }, message);
  }
}
