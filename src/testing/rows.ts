import type { EnvironmentInjector } from '@angular/core';
import { DatabaseService } from '../data/database.service';
import { toEntity } from '../data/entity-copy';
import type { ModelClass } from '../data/models';
import { writeRecords } from '../data/record-writer';

/** Stores rows that name only what matters; every other column that needs a value gets an empty one. */
export async function storeRows<T extends object>(
  { get }: { get: EnvironmentInjector['get'] },
  type: ModelClass<T>,
  rows: Partial<T>[],
): Promise<T[]> {
  const connection = get(DatabaseService).getConnection();
  const required = connection.getMetadata(type).columns.filter(column => !column.isNullable && !column.isPrimary);
  const empty = Object.fromEntries(required.map(({ propertyName, type }) => [propertyName, type === 'int' ? 0 : '']));
  const records = rows.map(row => toEntity(type, { ...empty, ...row }));
  await writeRecords(connection, type, records);
  return records;
}
