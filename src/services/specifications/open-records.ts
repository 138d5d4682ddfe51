import type { DatabaseService } from '../../data/database.service';
import { DUE } from '../../data/row-stamps';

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

const unsent = `deleted_at IS NULL AND ${DUE} AND uuid NOT IN refused`;
const withFiles = `SELECT related_model_uuid FROM attachments WHERE ${unsent}`;
const writtenSurfaces = `SELECT specification_building_part_uuid FROM specification_surfaces
  WHERE ${unsent} OR uuid IN (SELECT specification_surface_uuid FROM specification_surface_pre_treatment WHERE ${unsent})
    OR uuid IN (${withFiles})`;
/** Scores and their cards are made by a mere look at their pages. */
const edited = `${unsent} AND uuid NOT IN (SELECT uuid FROM local_edits WHERE columns = '{}')`;
const writtenScores = `SELECT specification_nen2767_score_uuid FROM specification_nen_score_cards WHERE ${edited}`;

/**
 * The specifications that hold something which the server has not seen yet, other than what it has refused. A page may still
 * be open on one that a sync has hidden.
 */
export function findWrittenIn(database: DatabaseService, refused: string[]): Promise<{ id: number; uuid: string }[]> {
  return database.getConnection().query(
    `WITH refused AS (SELECT value FROM json_each(?))
     SELECT id, uuid FROM specifications WHERE is_open = 1 AND id IS NOT NULL
     AND (deleted_at IS NULL OR deleted_at = synced_at) AND ((${unsent}) OR uuid IN (${withFiles}) OR id IN (
       SELECT specification_id FROM specification_section WHERE ${unsent}
       UNION SELECT specification_id FROM specification_building_part
         WHERE ${unsent} OR (uuid IN (${writtenSurfaces}) AND (id IS NOT NULL OR uuid NOT IN refused))
       UNION SELECT specification_id FROM specification_nen2767_scores WHERE ${edited} OR uuid IN (${writtenScores})))`,
    [JSON.stringify(refused)],
  );
}
