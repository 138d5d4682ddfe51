import { utcNow } from '../../core/dates';
import type { BaseModel } from '../../data/base.model';
import type { DatabaseService } from '../../data/database.service';
import { toEntity } from '../../data/entity-copy';
import type { ModelClass } from '../../data/models';
import { writeRecords } from '../../data/record-writer';
import { fillRequired } from '../../data/required-values';
import { syncedStamp } from '../../data/row-stamps';

/** Stores included rows of a table that is never edited here, for services that cannot reach the one of the table. */
export async function storeServerRows<T extends BaseModel>(
  database: DatabaseService,
  type: ModelClass<T>,
  rows: readonly object[],
): Promise<void> {
  const now = utcNow();
  const records = (rows as Partial<BaseModel>[]).map(row =>
    toEntity(type, {
      ...row,
      deleted_at: row.deleted_at ?? null,
      synced_at: syncedStamp(now, row.updated_at),
      noRefreshUpdateAt: true,
    }),
  );
  fillRequired(database.getConnection().getMetadata(type), records);
  await writeRecords(database.getConnection(), type, records);
}
