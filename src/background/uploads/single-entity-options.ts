import type { SyncType } from '../sync-info';

/** Work on a record hands the same options on to the work on its dependants. */
export interface SingleEntitySyncOptions {
  syncId?: string;
  updateView?: boolean;
  sync_type?: SyncType;
  model_table?: string;
  model_uuid?: string;
  [option: string]: unknown;
}
