import type { DatabaseService } from '../../data/database.service';

const CONDITIONS = {
  'without plan, on the server': 'visit_plan_uuid IS NULL AND id IS NOT NULL',
  'in a plan': 'visit_plan_uuid IS NOT NULL',
  'without plan on the server': 'visit_plan_id IS NULL',
};

/** What the events of these visits refer to. Deleted visits count: their events have to be synchronised too. */
export async function visitKeys(
  database: DatabaseService,
  column: 'id' | 'uuid',
  condition: keyof typeof CONDITIONS,
): Promise<(number | string)[]> {
  const rows: { key: number | string }[] = await database
    .getConnection()
    .query(`SELECT ${column} AS key FROM visits WHERE ${column} IS NOT NULL AND ${CONDITIONS[condition]}`);
  return rows.map(({ key }) => key);
}
