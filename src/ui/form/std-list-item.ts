import type { StandardListItem } from '../../data/entities/system';

const COMPANIONS = ['id', 'uuid', 'type', 'value', 'i18n_key'] as const;

/** A record holds a chosen item as `status_id`, `status_uuid`, `status_type`, `status_value`, `status_i18n_key`. */
export function setStdListItem(record: object, prefix: string, item: StandardListItem | null): void {
  for (const name of COMPANIONS) Object.assign(record, { [`${prefix}_${name}`]: item?.[name] ?? null });
}
