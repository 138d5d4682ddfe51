import type { EnvironmentInjector, Provider } from '@angular/core';
import type { DemoData } from '../../backend/demo/types';
import { startBackend } from '../../backend/server';
import { environment, useBackEndsBelow } from '../core/environment';
import { DatabaseService } from '../data/database.service';
import { toEntity } from '../data/entity-copy';
import type { ModelClass } from '../data/models';
import { writeRecords } from '../data/record-writer';
import type { TestPlatformOptions } from '../platform/testing';
import { createEngine } from '../testing/engine';
import { AuthService } from './users/auth.service';

/** The engine with a back end of its own and its user "ann", or the named one, signed in. */
export async function startSignedIn(
  data: DemoData,
  options: TestPlatformOptions = {},
  providers: Provider[] = [],
  username = 'ann',
) {
  const backend = await startBackend({ data });
  useBackEndsBelow(backend.url);
  environment.apploggw.enabled = false;
  const engine = await createEngine(options, providers);
  await engine.get(AuthService).login(username, 'demo1234');
  return { ...engine, backend };
}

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
