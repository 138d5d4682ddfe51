import type { DatabaseService } from '../data/database.service';
import type { ModelClass } from '../data/models';

/** The distinct values of a column over the rows that are not deleted: downloads select their rows by them. */
export async function liveValues<T extends object>(
  database: DatabaseService,
  type: ModelClass<T>,
  column: keyof T & string,
): Promise<number[]> {
  const connection = database.getConnection();
  // One text travels faster from the database than a row for each of many thousand values.
  const [{ list }]: { list: string }[] = await connection.query(
    `SELECT json_group_array(value) AS list FROM (SELECT DISTINCT "${column}" AS value
     FROM "${connection.getMetadata(type).tableName}"
     WHERE deleted_at IS NULL AND "${column}" IS NOT NULL ORDER BY value)`,
  );
  return JSON.parse(list);
}
