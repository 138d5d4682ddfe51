import type { Injector, ProviderToken } from '@angular/core';
import type { BaseModel } from '../data/base.model';
import type { JobOutcome } from '../sync/job-queue/job-request';
import type { SyncType } from './sync-info';

/** Work on a record hands the same options on to the work on its dependants. */
export interface SingleEntitySyncOptions {
  syncId?: string;
  updateView?: boolean;
  sync_type?: SyncType;
  model_table?: string;
  model_uuid?: string;
  [option: string]: unknown;
}

export type SingleEntityWork = (
  injector: Injector,
  record: BaseModel,
  options: SingleEntitySyncOptions,
) => Promise<JobOutcome | void>;

interface UploadsRecord {
  singleEntitySync(record: BaseModel, options?: SingleEntitySyncOptions): Promise<unknown>;
}

/** The work of a table whose records go up alone. */
export const uploadWith =
  (service: ProviderToken<UploadsRecord>): SingleEntityWork =>
  async (injector, record, options) => {
    await injector.get(service).singleEntitySync(record, options);
  };

/** How a changed record of each table reaches the server. */
export const singleEntityWork: Partial<Record<string, SingleEntityWork>> = {};
