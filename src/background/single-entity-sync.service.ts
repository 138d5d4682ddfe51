import { Injectable, Injector, inject } from '@angular/core';
import { Events } from '../core/events';
import { Feedback } from '../core/feedback';
import { LoggerService } from '../core/logger.service';
import type { BaseModel } from '../data/base.model';
import { DatabaseService } from '../data/database.service';
import { toEntity } from '../data/entity-copy';
import type { ModelClass } from '../data/models';
import type { JobOutcome } from '../sync/job-queue/job-request';
import { DeleteObjectsService } from './delete-objects.service';
import { ProcessHooksService } from './hooks/process-hooks.service';
import { type SingleEntitySyncOptions, singleEntityWork } from './single-entity-work';
import { isRecoverable } from './sync-failure';
import { type SyncModalOptions, SyncType } from './sync-info';
import { SyncService } from './sync.service';

export interface SingleEntitySyncParams {
  table: string;
  uuid: string;
  options?: SingleEntitySyncOptions;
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
    if (failed) {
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
    const work = singleEntityWork[table];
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
    const outcome = await work(this.injector, record, options);
    this.log({ model_table: table, id, uuid, sync_id }, 'Finished single entity sync');
    return outcome;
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
