import type { DatabaseService } from '../../data/database.service';

const specifications = 'specifications WHERE is_open = 1 AND id IS NOT NULL AND deleted_at IS NULL';
const ofSpecification = `specification_id IN (SELECT id FROM ${specifications}) AND deleted_at IS NULL`;
const buildingParts = `specification_building_part WHERE ${ofSpecification}`;
const surfaces = `specification_surfaces
  WHERE specification_building_part_uuid IN (SELECT uuid FROM ${buildingParts}) AND deleted_at IS NULL`;
const scores = `specification_nen2767_scores WHERE ${ofSpecification}`;

/** What may have rows below it, in the specifications that are open: nobody asks for news of a closed one. */
const tables = { specifications, buildingParts, surfaces, scores };
export type OpenRecords = keyof typeof tables;

export function findOpen(
  database: DatabaseService,
  records: OpenRecords,
): Promise<{ id: number | null; uuid: string }[]> {
  return database.getConnection().query(`SELECT id, uuid FROM ${tables[records]} ORDER BY uuid`);
}
