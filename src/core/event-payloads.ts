import type { SyncLifecyclePayload, SyncType } from '../background/sync-info';
import type { SingleEntitySyncOptions } from '../background/uploads/single-entity-options';
import type { BaseModel } from '../data/base.model';
import type { User } from '../data/entities/accounts';
import type { QueueJob } from '../data/entities/system';
import type { Attachment } from '../data/entities/tasks';
import type { DgsError } from '../services/specifications/reports/dgs-error';
import type { GenerationAnswer } from '../services/specifications/reports/report-records';
import type { JobFinishedPayload } from '../sync/job-queue/job-request';
import type { PaginationMeta } from '../sync/remote-resource';

type Nothing = undefined;

/** A sync that ended; that of a single record also names the record. */
export interface EndedSync extends Pick<
  SingleEntitySyncOptions,
  'syncId' | 'updateView' | 'model_table' | 'model_uuid'
> {
  sync_type?: `${SyncType}`;
  failed?: boolean;
}

/** Every event of the app with what it carries. Payloads come from all layers, so this file imports types from above. */
export interface EventPayloads {
  'user:logged': User;
  'user:updated': User;
  'logout:trigger': Nothing;
  'logout:finished': Nothing;
  'request:unauthorized': Nothing;
  /** The code of the language. */
  'lang:changed': string;

  'database:opened': Nothing;
  /** Part of the file can't be read. */
  'database:damaged': unknown;
  'database:closed': Nothing;
  'database:written': Nothing;

  'sync:trigger': Nothing;
  'sync:trigged': Nothing;
  'sync:started': SyncLifecyclePayload | undefined;
  'sync:finished': EndedSync | undefined;
  'single-entity-sync:started': SingleEntitySyncOptions;
  'single-entity-sync:finished': SingleEntitySyncOptions;
  'view:update': EndedSync | undefined;
  /** `message` is the key of the step's text. */
  'sync:model': { model: string; message: string };
  'sync:model-end': { model: string };
  'sync:pagination-info': Omit<PaginationMeta, 'total_pages'>;
  'sync:pagination-done': Nothing;
  'sync:donwload-progress': { current: number; total: number };
  'standard-lists:stored': Nothing;

  'job:started': { job: QueueJob };
  'job:finished': JobFinishedPayload;
  'queue:changed': { length: number };
  'delete-objects:update': Nothing;
  'delete-objects:finished': Nothing;

  'contact:saved': BaseModel | undefined;
  'tasks:changed': BaseModel | undefined;
  'direct-orders:changed': Nothing;
  'order:approval-status-updated': { order_uuid: string };
  'visit-plan:updated': Nothing;
  'visit-plan:upserted': Nothing;
  'visit-template:upserted': Nothing;
  'report:generated': GenerationAnswer;
  'report:failed': DgsError;
  'report:updated': Pick<Attachment, 'uuid' | 'approval_status_id'>;
}

export type EventName = keyof EventPayloads;

/** Events that a record page may publish with the record it has saved. */
export type SavedEvent = 'contact:saved' | 'tasks:changed';
