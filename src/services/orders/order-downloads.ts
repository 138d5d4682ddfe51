import { environment } from '../../core/environment';
import type { DatabaseService } from '../../data/database.service';
import type { RemoteFindParams } from '../../data/remote-params';
import { all, changedSince, isIn } from '../../sync/remote-queries';

const LINES = 'direct_order_products line WHERE line.deleted_at IS NULL AND line.direct_order_uuid';

/** Whether the device has a line of the record. */
const hasLines = {
  accounts: `SELECT 1 FROM direct_orders o WHERE o.account_id = parent.id AND o.deleted_at IS NULL
    AND EXISTS (SELECT 1 FROM ${LINES} = o.uuid)`,
  direct_orders: `SELECT 1 FROM ${LINES} = parent.uuid`,
};

/**
 * What changed since the date in orders of these accounts, or in lines of these orders. Parents without a line may be new
 * to this device, while what belongs to them is older than its last download: theirs comes whole.
 */
export async function changesOf(
  database: DatabaseService,
  parents: keyof typeof hasLines,
  column: string,
  since: string,
): Promise<RemoteFindParams[]> {
  const rows: { id: number; known: number }[] = await database.getConnection().query(
    `SELECT DISTINCT id, EXISTS (${hasLines[parents]}) AS known FROM "${parents}" parent
     WHERE deleted_at IS NULL AND id IS NOT NULL ORDER BY id`,
  );
  const dates = [environment.synchronisation.initialDate, since];
  return dates
    .map((date, known) => ({ date, ids: rows.filter(row => row.known === known).map(({ id }) => id) }))
    .filter(({ ids }) => ids.length)
    .map(({ date, ids }) => ({ query: all(isIn(column, 'integer', ids), changedSince(date)), limit: 500 }));
}
