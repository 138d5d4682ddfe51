import type { BaseModel } from '../data/base.model';
import { buildWhere, join, type RuleGroup } from '../data/sql/rule-query';
import type { LocalModelService } from '../data/local-model.service';
import { quote } from '../data/sql/identifiers';
import { toEntity } from '../data/entity-copy';

/**
 * Rows changed since the date, in that second included, that the server has not seen, and rows that were hidden because
 * the server no longer lists them.
 */
export async function findLocalChanges<T extends BaseModel>(
  service: LocalModelService<T>,
  since: string,
  rules: RuleGroup | null,
): Promise<T[]> {
  const changed = {
    text:
      '(created_at >= ? OR updated_at >= ? OR deleted_at >= ?) AND ' +
      '(synced_at IS NULL OR updated_at > synced_at OR deleted_at >= synced_at)',
    values: [since, since, since],
  };
  const narrowed = rules && buildWhere(rules, service.tableAlias);
  const { text, values } = narrowed ? join([changed, narrowed], ' AND ') : changed;
  const table = `${quote(service.getTableName())} AS ${quote(service.tableAlias)}`;
  const rows: object[] = await service.getEntityManager().query(`SELECT * FROM ${table} WHERE ${text}`, values);
  return rows.map(row => toEntity(service.modelType, row));
}
