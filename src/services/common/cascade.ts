import { chunksOf } from '../../core/chunks';
import type { DatabaseService } from '../../data/database.service';
import type { ModelClass } from '../../data/models';
import { changeTime, writeColumnsIn } from '../../data/record-writer';
import type { RowStamps } from '../../data/row-stamps';

/** Rows of another table that go with their owners: those whose `column` holds one of the owners' `values`. */
export interface Dependants {
  type: ModelClass;
  column: string;
  values: readonly unknown[];
  /** Further columns and the values they must have. */
  only?: Record<string, string | number>;
}

type Row = RowStamps & { uuid: string };

const DELETE_CHUNK = 100;

export async function findDependants(
  database: DatabaseService,
  { type, column, values, only = {} }: Dependants,
): Promise<Row[]> {
  const connection = database.getConnection();
  const fixed = Object.keys(only).map(name => ` AND "${name}" = ?`);
  return connection.query(
    `SELECT uuid, synced_at, updated_at, deleted_at FROM "${connection.getMetadata(type).tableName}"
     WHERE "${column}" IN (SELECT value FROM json_each(?))${fixed.join('')}`,
    [JSON.stringify(values.filter(value => value ?? false)), ...Object.values(only)],
  );
}

/** Takes the rows off the device without a word to the server. */
export async function removeRows(database: DatabaseService, type: ModelClass, rows: { uuid: string }[]): Promise<void> {
  const repository = database.getRepository(type);
  for (const chunk of chunksOf(rows, DELETE_CHUNK)) await repository.delete(chunk.map(({ uuid }) => uuid));
}

/** What the server knows is marked for its deletion there; what never left the device goes at once. */
export async function deleteDependants(database: DatabaseService, dependants: Dependants): Promise<void> {
  // Read inside: a download that came between would leave the deletion with a time before the last sync.
  const rows = await database.getConnection().transaction(async manager => {
    const found = await findDependants(database, dependants);
    const marked = found
      .filter(row => row.synced_at && !row.deleted_at)
      .map(row => ({ row, time: changeTime(row) }))
      .map(({ row, time }) => ({ uuid: row.uuid, deleted_at: time, updated_at: time }));
    await writeColumnsIn(manager, dependants.type, marked);
    return found;
  });
  await removeRows(
    database,
    dependants.type,
    rows.filter(row => !row.synced_at),
  );
}
