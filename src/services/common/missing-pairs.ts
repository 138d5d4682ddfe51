import type { DatabaseService } from '../../data/database.service';
import type { ModelClass } from '../../data/models';

/** The links that their table does not hold yet, each once. Two columns identify a link. */
export async function missingPairs<T extends object, K extends keyof T & string>(
  database: DatabaseService,
  type: ModelClass<T>,
  [first, second]: [K, K],
  pairs: readonly Pick<T, K>[],
): Promise<Pick<T, K>[]> {
  if (!pairs.length) return [];
  const keyOf = (pair: Pick<T, K>) => `${pair[first]}/${pair[second]}`;
  const connection = database.getConnection();
  const stored: Pick<T, K>[] = await connection.query(
    `SELECT "${first}", "${second}" FROM "${connection.getMetadata(type).tableName}"
     WHERE "${first}" IN (SELECT value FROM json_each(?))`,
    [JSON.stringify([...new Set(pairs.map(pair => pair[first]))])],
  );
  const known = new Set(stored.map(keyOf));
  return pairs.filter(pair => !known.has(keyOf(pair)) && known.add(keyOf(pair)));
}
