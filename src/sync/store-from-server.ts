import { utcNow } from '../core/dates';
import { parseJson } from '../core/json';
import type { BaseModel } from '../data/base.model';
import { QueueJob, type JobPayload } from '../data/entities/system';
import type { Writable } from '../data/local-model.service';
import { isDue, type RowStamps, syncedStamp } from '../data/row-stamps';
import type { RemoteModelService } from './remote-model.service';
import type { Row } from './remote-resource';

/** A waiting upload of one of these records takes this row along. */
const PARENT_COLUMNS = [
  'direct_order_uuid',
  'eventable_uuid',
  'targetable_uuid',
  'survey_response_uuid',
  'related_model_uuid',
];

type StoredRow = RowStamps & Record<string, string | null>;

export interface StoreOptions {
  /** Leaves rows with changes that were not sent yet alone. */
  guarded?: boolean;
  /** The stored rows that the caller has decided on. */
  seen?: Map<string, RowStamps>;
}

export async function storeFromServer<T extends BaseModel>(
  service: RemoteModelService<T>,
  received: Row[],
  { guarded = true, seen }: StoreOptions,
): Promise<T[]> {
  const byUuid = new Map(received.filter(row => row.uuid).map(row => [row.uuid, row]));
  const unnamed = received.filter(row => !row.uuid).length;
  if (unnamed) service.slog('error', { number: unnamed }, 'The server sent rows without uuid. They were left out.');
  const stored = seen ?? (await service.readStored([...byUuid.values()]));
  const kept = guarded ? await findUnsent(service, byUuid) : new Set<string>();
  const now = utcNow();
  const rows = [...byUuid.values()]
    .filter(row => !kept.has(row.uuid))
    .map(row => ({
      ...row,
      // A row that was hidden on the device is live again when the server lists it.
      deleted_at: row['deleted_at'] ?? null,
      synced_at: syncedStamp(now, row['updated_at'] as string | null),
      noRefreshUpdateAt: true,
      ...(stored.has(row.uuid) ? { replaces: stored.get(row.uuid)!.updated_at } : {}),
    }));
  return new Promise((resolve, reject) =>
    service
      .upsertLocal(rows as unknown as Writable<T>[])
      .subscribe({ next: stored => resolve(stored as T[]), error: reject }),
  );
}

/** The rows whose local changes must not be lost: they are newer than the server's, or their upload waits in the queue. */
async function findUnsent<T extends BaseModel>(
  service: RemoteModelService<T>,
  byUuid: Map<string, Row>,
): Promise<Set<string>> {
  const manager = service.getEntityManager();
  const parents = service.getTableColumns().filter(name => PARENT_COLUMNS.includes(name));
  const due: (StoredRow & { uuid: string })[] = await manager.query(
    `SELECT ${['uuid', 'synced_at', 'updated_at', 'deleted_at', ...parents].map(name => `"${name}"`).join(', ')}
     FROM "${service.getTableName()}" WHERE synced_at IS NULL OR updated_at > synced_at OR deleted_at > synced_at`,
  );
  const conflicts = due.filter(row => byUuid.has(row.uuid) && isDue(row));
  if (!conflicts.length) return new Set();
  const waiting = await waitingUploads(service);
  const isNewer = (row: StoredRow, server: Row) => {
    const changedAt = (server['updated_at'] as string | null) ?? '';
    return (row.updated_at ?? '') > changedAt || (row.deleted_at ?? '') > changedAt;
  };
  const isKept = (row: StoredRow & { uuid: string }) =>
    isNewer(row, byUuid.get(row.uuid)!) || ['uuid', ...parents].some(name => waiting.has(row[name] as string));
  return new Set(conflicts.filter(isKept).map(row => row.uuid));
}

async function waitingUploads<T extends BaseModel>(service: RemoteModelService<T>): Promise<Set<string>> {
  const table = service.getEntityManager().connection.getMetadata(QueueJob).tableName;
  const jobs: { payload: string }[] = await service
    .getEntityManager()
    .query(`SELECT payload FROM "${table}" WHERE payload LIKE '%"singleEntitySync"%'`);
  const payloads = jobs.map(({ payload }) => parseJson<Partial<JobPayload>>(payload, {}));
  return new Set(payloads.map(({ eventParams }) => eventParams?.['uuid'] as string).filter(uuid => uuid));
}
