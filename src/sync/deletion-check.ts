import { utcNow } from '../core/dates';
import { isMissing } from '../core/failure';
import type { BaseModel } from '../data/base.model';
import { writeColumns } from '../data/record-writer';
import type { RemoteRule, RemoteRuleQuery } from '../data/remote-params';
import { hiddenStamps, isDue } from '../data/row-stamps';
import type { RuleGroup } from '../data/sql/rule-query';
import { allOf, among, live, where } from '../data/sql/rules';
import type { SyncedTable } from './synced-table';
import { all, isIn, linkType } from './remote-queries';

interface CheckedTable<T extends BaseModel> extends SyncedTable<T> {
  findLocalP(): Promise<T[]>;
  publishPagination(progress?: { count: number; current_page: number; total: number }): void;
}

/** Asks the server for every row, one by one, and removes those it does not know any more. */
export async function checkRowsOnServer<T extends BaseModel>(service: CheckedTable<T>): Promise<void> {
  const log = (details: object, message: string) =>
    service.slog('debug', details, message, 'check-for-remote-deleted-data');
  const models = await service.findLocalP();
  log({ number: models.length }, 'Looping through local models.');
  for (const [index, model] of models.entries()) {
    service.publishPagination({ count: 1, current_page: index, total: models.length });
    if (!model.synced_at || !model.id) {
      log({ uuid: model.uuid }, 'Skiping model. Not remote synced yet.');
      continue;
    }
    try {
      await service.findOneRemoteP({ uuid: model.uuid });
    } catch (error) {
      if (!isMissing(error)) continue;
      log({ uuid: model.uuid }, 'Model was deleted remote, deleting it locally.');
      await service.deleteLocalP(model);
    }
  }
  service.publishPagination();
}

/**
 * Hides the rows that the server no longer lists for this user. They may live on with a colleague, so they must never
 * look like deletions of the user: equal times of deletion and sync tell the two apart.
 */
export async function hideUnlistedRows<T extends BaseModel>(
  service: SyncedTable<T>,
  localQuery?: RuleGroup,
  remoteQuery?: RemoteRule | RemoteRuleQuery,
): Promise<void> {
  const synced: RuleGroup['rules'] = [where('id', '!=', null), live()];
  const models = await service.findLocalWhereP(allOf(...synced, ...(localQuery ? [localQuery] : [])));
  const ids = models.map(model => model.id);
  await hideMissing(service, models, all(isIn('id', 'integer', ids), ...(remoteQuery ? [remoteQuery] : [])), 'id');
}

/**
 * The same for a table that everybody has whole, and that may be long: pages of ids tell which rows to ask for. Those that
 * change pages meanwhile are asked for in vain.
 */
export async function hideDeletedRows<T extends BaseModel>(service: SyncedTable<T>): Promise<void> {
  // Rows that hold only later count as well, which the service's own reads may leave out.
  const rows: T[] = await service
    .getEntityManager()
    .query(`SELECT id, uuid FROM "${service.getTableName()}" WHERE deleted_at IS NULL AND id IS NOT NULL`);
  const missing = await findUnlisted(service, rows);
  await hideMissing(service, missing, withIds(missing), 'id');
}

/** The same for all that belongs to these records: asking by them takes far fewer requests. */
export async function hideUnlistedBelow<T extends BaseModel>(
  service: SyncedTable<T>,
  column: keyof T & string,
  parents: readonly (string | number)[],
): Promise<void> {
  const models = await service.findLocalWhereP(allOf(live(), where('id', '!=', null), among(column, parents)));
  const listed = [...new Set(models.map(model => model[column]))];
  await hideMissing(service, models, all(isIn(column, linkType(column), listed)), 'uuid');
}

const withIds = (records: { id: number | null }[]): RemoteRuleQuery => {
  const ids = records.map(({ id }) => id);
  return all(isIn('id', 'integer', ids));
};

/** Those of the records that the server does not list, under the query if there is one. `column` holds what names them there. */
async function findUnlisted<T extends BaseModel, R extends { id: number | null }>(
  service: SyncedTable<T>,
  records: R[],
  query?: RemoteRuleQuery,
  name: 'id' | 'uuid' = 'id',
  column: keyof R = name as keyof R,
): Promise<R[]> {
  const listed = await service.findRemoteP({ query, fields: [name], appends: ['false'], limit: 1000 });
  const known = new Set<unknown>(listed.map(row => row[name]));
  return records.filter(record => !known.has(record[column]));
}

/** Those of the records that the server no longer has. */
export const findGone = async <T extends BaseModel, R extends { id: number | null }>(
  service: SyncedTable<T>,
  records: R[],
): Promise<R[]> => (records.length ? findUnlisted(service, records, withIds(records)) : []);

/** Hides those of the rows that the server does not list under the query. `column` holds what names them there. */
export async function hideMissing<T extends BaseModel>(
  service: SyncedTable<T>,
  models: T[],
  query: RemoteRuleQuery,
  name: 'id' | 'uuid',
  column: keyof T = name,
): Promise<void> {
  if (!models.length) return;
  const missing = await findUnlisted(service, models, query, name, column);
  // The user may have gone on editing while the server was asked.
  const stored = await service.readStored(missing);
  const gone = [...stored].filter(([, stamps]) => !isDue(stamps));
  const now = utcNow();
  const stamps = gone.map(([uuid, { updated_at }]) => ({ uuid, ...hiddenStamps(now, updated_at) }));
  await writeColumns(service.getEntityManager().connection, service.modelType, stamps);
}
