import type { EntityMetadata } from 'typeorm';

const NUMBERS = ['int', 'integer', 'tinyint', 'decimal', 'double', 'boolean'];

/**
 * One incomplete row from the server must not keep all others from the device: where a column needs a value it gets its
 * default, or the empty value of its type. Answers the names of these columns.
 */
export function fillRequired({ columns }: EntityMetadata, received: object[]): string[] {
  const rows = received as Record<string, unknown>[];
  const required = columns.filter(column => !column.isNullable && !column.isPrimary);
  return required.flatMap(({ propertyName: name, type, default: value }) => {
    const isNew = (row: Record<string, unknown>) => row['replaces'] === false && value === undefined;
    const incomplete = rows.filter(row => row[name] === null || (row[name] === undefined && isNew(row)));
    for (const row of incomplete) row[name] = value ?? (NUMBERS.includes(type as string) ? 0 : '');
    return incomplete.length ? [name] : [];
  });
}
