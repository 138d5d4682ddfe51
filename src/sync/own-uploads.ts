import { isRefusal } from '../core/failure';
import type { BaseModel } from '../data/base.model';
import { RECORD_LINKS } from '../data/record-links';
import { quote } from '../data/sql/identifiers';
import { allOf, among } from '../data/sql/rules';
import { stateOf } from './refused-records';
import type { SyncedTable } from './synced-table';
import { type NotTaken, uploadEach } from './upload-all';

/** The records that these belong to. One without an id has not reached the server, which could not link them. */
export async function findParents<T extends BaseModel>(
  service: SyncedTable<T>,
  uuids: string[],
): Promise<{ child: string; uuid: string; id: number | null }[]> {
  const links = RECORD_LINKS.filter(({ table }) => table === service.getTableName());
  const found = links.map(link =>
    service.getEntityManager().query(
      `SELECT child.uuid AS child, parent.uuid, parent.id FROM ${quote(link.table)} child
       JOIN ${quote(link.parent)} parent ON parent.uuid = child.${quote(link.uuid)}
       WHERE child.deleted_at IS NULL AND child.uuid IN (SELECT value FROM json_each(?))`,
      [JSON.stringify(uuids)],
    ),
  );
  return (await Promise.all(found)).flat();
}

/**
 * Sends what the user has changed in a table that his sync downloads, too. What the server refuses is noted for him and
 * waits for his next edit. Answers what failed otherwise.
 */
export async function uploadOwn<T extends BaseModel>(
  service: SyncedTable<T>,
  changed: { uuid: string }[],
  upload: (record: T) => Promise<void>,
  holdsNothingUp?: (error: unknown) => boolean,
): Promise<NotTaken[]> {
  if (!changed.length) return [];
  const uuids = changed.map(({ uuid }) => uuid);
  const stored = new Map((await service.findLocalWhereP(allOf(among('uuid', uuids)))).map(row => [row.uuid, row]));
  const refused = new Set(await service.refusedRecords.readStates());
  const parents = await findParents(service, uuids);
  const orphans = new Set(parents.filter(({ id }) => !id).map(({ child }) => child));
  const open = uuids
    .map(uuid => stored.get(uuid))
    .filter(record => !!record && !refused.has(stateOf(record)) && !orphans.has(record.uuid)) as T[];
  const failures = await uploadEach(open, upload, holdsNothingUp);
  for (const { uuid, error } of failures) {
    if (isRefusal(error)) await service.refusedRecords.note(stored.get(uuid)!, error);
  }
  return failures.filter(({ error }) => !isRefusal(error));
}
