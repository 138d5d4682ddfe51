import { SyncType } from './sync-info';

/** What tells the three long syncs apart; everything else they share. */
export interface SyncRun {
  type: SyncType;
  /** Where the time of its last success is stored, behind the user name. */
  dateKey: string;
  firstProgress: number;
  started: string;
  completed: string;
  failed: string;
}

export const FULL_SYNC: SyncRun = {
  type: SyncType.FULL,
  dateKey: 'synchronisation.latestSyncDate',
  firstProgress: 0.01,
  started: 'Full sync started',
  completed: 'Full sync completed',
  failed: 'Full sync failed',
};

export const SPECIFICATION_SYNC: SyncRun = {
  type: SyncType.SPECIFICATIONS,
  dateKey: 'specSynchronisation.date',
  firstProgress: 0.01,
  started: 'Specifications Sync started',
  completed: 'Specifications sync completed',
  failed: 'Specifications sync failed',
};

export const QUICK_SYNC: SyncRun = {
  type: SyncType.QUICK,
  dateKey: 'synchronisation.latestQuickSyncDate',
  firstProgress: 0,
  started: 'Starting quick sync',
  completed: 'Quick Sync finished.',
  failed: 'Quick sync failed',
};
