import type { BaseModel } from '../data/base.model';
import { toEntity } from '../data/entity-copy';
import type { RemoteFindParams } from '../data/remote-params';
import type { LocalRuleQuery } from '../data/sql/rule-query';
import { findOnServer } from './find-on-server';
import { mergeWithServer } from './merge-edits';
import type { SyncedTable } from './synced-table';
import type { Row } from './remote-resource';
import { markAttempt, settleUpload } from './upload';

interface ComparedTable<T extends BaseModel> extends SyncedTable<T> {
  readonly copyBackFields: string[];
  insertRemoteP(record: NoInfer<T>): Promise<Row>;
  syncToRemoteP(uuid: string, record: NoInfer<T>): Promise<T>;
  singleEntitySync(record: NoInfer<T>): Promise<T>;
}

export type MemberConversion = [member: string, convert: (value: unknown) => unknown];

/** The local row without the named members; it counts as due when `synced_at` is among them. */
function reduce<T extends BaseModel>(service: SyncedTable<T>, model: T, leftOut: string[]): T {
  const columns = service.getTableColumns();
  const kept = Object.entries(model).filter(([name]) => columns.includes(name) && !leftOut.includes(name));
  return toEntity(service.modelType, Object.fromEntries(kept));
}

function differs<T extends BaseModel>(
  service: SyncedTable<T>,
  local: T,
  server: Row,
  conversions: MemberConversion[] = [],
): boolean {
  const columns = new Set(service.getTableColumns());
  const counterpart = toEntity(service.modelType, server) as unknown as Record<string, unknown>;
  const convert = new Map(conversions);
  const normal = (value: unknown) =>
    value === undefined || value === null ? '' : typeof value === 'object' ? JSON.stringify(value) : String(value);
  return Object.entries(local).some(([name, value]) => {
    const remote = counterpart[name];
    return columns.has(name) && normal(value) !== normal(convert.has(name) ? convert.get(name)!(remote) : remote);
  });
}

/** Uploads the row when the server's differs, or when the server does not have it yet. */
export async function compareRow<T extends BaseModel>(
  service: ComparedTable<T>,
  uuid: string,
  leftOut: string[],
): Promise<void> {
  service.slog('debug', { uuid }, 'Fetching the model remotely.');
  const server = await findOnServer(service, { uuid });
  service.slog('debug', { uuid }, 'Fetching the model locally.');
  const stored = await service.findOneLocalP({ uuid });
  if (!stored) return;
  const local = reduce(service, stored, leftOut);
  if (server && !differs(service, local, server)) return;
  service.slog('debug', { uuid }, 'Local and remote models not match. Updating it remotely.');
  if (server) await service.singleEntitySync(local);
  else await service.syncToRemoteP(uuid, stored);
}

/** Makes the server's set of rows equal to the live local ones. */
export async function compareRows<T extends BaseModel>(
  service: ComparedTable<T>,
  leftOut: string[],
  conversions: MemberConversion[],
  remoteQuery: RemoteFindParams,
  localQuery: LocalRuleQuery,
): Promise<void> {
  const log = (details: object, message: string) => service.slog('debug', details, message);
  const server = new Map((await service.findRemoteP(remoteQuery)).map(row => [row.uuid, row]));
  const local = (await service.findLocalWhereP(localQuery)).filter(model => !model.deleted_at);
  log({ number: server.size }, 'Number of remote models found.');
  log({ number: local.length }, 'Number of local models found.');

  const localUuids = new Set(local.map(model => model.uuid));
  for (const uuid of server.keys()) {
    if (localUuids.has(uuid)) continue;
    log({ uuid }, 'Found remote models that need to be deleted. Strating to remove them.');
    await service.deleteRemoteP(uuid);
  }
  for (const model of local) {
    const counterpart = server.get(model.uuid);
    if (!counterpart) {
      log({ uuid: model.uuid }, 'Found local models that need to be created remotely. Strating to insert them.');
      if (!(await mergeWithServer(service, model.uuid, model)) || !(await markAttempt(service, model))) continue;
      const answer = await service.insertRemoteP(model);
      const sent = { ...model } as Record<string, unknown>;
      await settleUpload(service, model.uuid, model, sent, answer, service.copyBackFields);
    } else {
      const reduced = reduce(service, model, leftOut);
      if (!differs(service, reduced, counterpart, conversions)) continue;
      log({ uuid: model.uuid }, 'Local and remote models not match. Updating it remotely.');
      await service.singleEntitySync(reduced);
    }
  }
}
