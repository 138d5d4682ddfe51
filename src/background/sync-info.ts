export enum SyncType {
  FULL = 'full-sync',
  QUICK = 'quick-sync',
  SINGLE_ENTITY = 'single-sync',
  SPECIFICATIONS = 'spec-sync',
}

export interface EntityBeingSynced {
  table: string | null;
  uuid: string | null;
}

export interface SyncInfo {
  is_syncing: boolean;
  type: SyncType | null;
  /** Only while one record is synchronised. */
  entity_being_synced?: EntityBeingSynced;
}

/** What "sync:started" and "sync:finished" carry; after a failure also the members of the error. */
export interface SyncLifecyclePayload {
  sync_type: SyncType;
  entity_being_synced?: EntityBeingSynced;
  failed?: boolean;
}

export interface SyncModalOptions {
  syncType?: SyncType;
  uiFeedback?: boolean;
  /** Only shows the sync that runs already. */
  isResume?: boolean;
}

export interface SyncOutcome {
  failed: boolean;
  error?: unknown;
  /** Nothing ran, because another sync was running. */
  skipped?: boolean;
}
