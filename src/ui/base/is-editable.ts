import { type SyncInfo, SyncType } from '../../background/sync-info';

/** The upload of one record closes that one only; every other sync closes all. */
export function isEditable(model: { uuid: string; table: string }, sync?: SyncInfo): boolean {
  if (!sync?.is_syncing) return true;
  const busy = sync.entity_being_synced;
  return sync.type === SyncType.SINGLE_ENTITY && !!busy && (busy.table !== model.table || busy.uuid !== model.uuid);
}
