import { chunksOf } from '../core/chunks';
import { utcNow } from '../core/dates';
import { parseJson } from '../core/json';
import type { BaseModel } from '../data/base.model';
import { QueueJob, type JobPayload } from '../data/entities/system';
import { readEdits } from '../data/local-edits';
import { WRITE_CHUNK } from '../data/record-writer';
import { isDue, type RowStamps, syncedStamp } from '../data/row-stamps';
import type { SyncedTable } from './synced-table';
import type { Row } from './remote-resource';

interface ReceivingTable<T extends BaseModel> extends SyncedTable<T> {
  /** What the user has asked for and the server is still to hear: its rows never ask for it anew. */
  readonly requestFlags: string[];
  storeAndLog(rows: object[]): Promise<T[]>;
}

/** A waiting upload of one of these records takes this row along. */
const PARENT_COLUMNS = [
  'direct_order_uuid',
  'eventable_uuid',
  'targetable_uuid',
  'survey_response_uuid',
  'related_model_uuid',
];

export interface StoreOptions {
  /** Leaves rows with changes that were not sent yet alone. */
  guarded?: boolean;
  /** The stored rows that the caller has decided on. */
  seen?: Map<string, RowStamps>;
}

export async function storeFromServer<T extends BaseModel>(
  service: ReceivingTable<T>,
  received: Row[],
  options: StoreOptions,
): Promise<T[]> {
  const byUuid = new Map(received.filter(row => row.uuid).map(row => [row.uuid, row]));
  const unnamed = received.filter(row => !row.uuid).length;
  if (unnamed) service.slog('error', { number: unnamed }, 'The server sent rows without uuid. They were left out.');
  const stored: T[] = [];
  for (const chunk of chunksOf([...byUuid.values()], WRITE_CHUNK)) {
    for (const model of await storeChunk(service, chunk, options)) stored.push(model);
  }
  return stored;
}

async function storeChunk<T extends BaseModel>(
  service: ReceivingTable<T>,
  chunk: Row[],
  { guarded = true, seen }: StoreOptions,
): Promise<T[]> {
  const stored = seen ?? (await service.readStored(chunk));
  const kept = guarded ? await findUnsent(service, chunk, stored) : new Set<string>();
  const now = utcNow();
  const rows = chunk.filter(row => !kept.has(row.uuid));
  for (const row of rows) {
    // A row that was hidden on the device is live again when the server lists it.
    row['deleted_at'] ??= null;
    for (const flag of service.requestFlags) if (row[flag]) delete row[flag];
    row['synced_at'] = syncedStamp(now, row['updated_at'] as string | null);
    row['noRefreshUpdateAt'] = true;
    row['replaces'] = stored.has(row.uuid) ? stored.get(row.uuid)!.updated_at : false;
  }
  return service.storeAndLog(rows);
}

/** The rows whose local changes must not be lost: they are newer than the server's, wait for their upload in the queue, or will be merged. */
async function findUnsent<T extends BaseModel>(
  service: SyncedTable<T>,
  chunk: Row[],
  stored: Map<string, RowStamps>,
): Promise<Set<string>> {
  const conflicts = chunk.filter(row => stored.has(row.uuid) && isDue(stored.get(row.uuid)!));
  if (!conflicts.length) return new Set();
  const parents = service.getTableColumns().filter(name => PARENT_COLUMNS.includes(name));
  const rows: Record<string, string | null>[] = await service.getEntityManager().query(
    `SELECT ${['uuid', ...parents].map(name => `"${name}"`).join(', ')} FROM "${service.getTableName()}"
     WHERE uuid IN (SELECT value FROM json_each(?))`,
    [JSON.stringify(conflicts.map(row => row.uuid))],
  );
  const waiting = await waitingUploads(service);
  const awaited = new Set(
    rows.filter(row => Object.values(row).some(uuid => waiting.has(uuid!))).map(row => row['uuid']),
  );
  const noted = await readEdits(
    service.getEntityManager(),
    conflicts.map(row => row.uuid),
  );
  const isMerged = ({ uuid }: Row) => noted.has(uuid) && !stored.get(uuid)!.deleted_at;
  const isNewer = (row: Row) => {
    const changedAt = (row['updated_at'] as string | null) ?? '';
    const { updated_at, deleted_at } = stored.get(row.uuid)!;
    return (updated_at ?? '') > changedAt || (deleted_at ?? '') > changedAt;
  };
  return new Set(conflicts.filter(row => isNewer(row) || awaited.has(row.uuid) || isMerged(row)).map(row => row.uuid));
}

async function waitingUploads<T extends BaseModel>(service: SyncedTable<T>): Promise<Set<string>> {
  const table = service.getEntityManager().connection.getMetadata(QueueJob).tableName;
  const jobs: { payload: string }[] = await service
    .getEntityManager()
    .query(`SELECT payload FROM "${table}" WHERE payload LIKE '%"singleEntitySync"%'`);
  const payloads = jobs.map(({ payload }) => parseJson<Partial<JobPayload>>(payload, {}));
  return new Set(payloads.map(({ eventParams }) => eventParams?.['uuid'] as string).filter(uuid => uuid));
}
