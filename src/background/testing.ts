import { mkdtempSync, rmSync } from 'node:fs';
import { tmpdir } from 'node:os';
import { join } from 'node:path';
import { loadDemo } from '../../backend/load-demo';
import type { Row } from '../../backend/demo/types';
import { Feedback } from '../core/feedback';
import { LoggerService } from '../core/logger.service';
import { DatabaseService } from '../data/database.service';
import { NodeSqlStore } from '../platform/sqlite/node-sql-store';
import { ProductCatalogService } from '../services/specifications/product-catalog.service';
import { startSignedIn } from '../services/testing';
import { AppStateService } from '../services/users/app-state.service';
import { TestFeedback } from '../testing/feedback';
import { SingleEntitySyncService } from './single-entity-sync.service';
import { SyncService } from './sync.service';

const isWrite = ({ method, path }: { method: string; path: string }) =>
  method !== 'GET' && !path.startsWith('/auth') && !path.startsWith('/apploggw');

/** A user of the demo data on a device of his own, before his first sync. Everything goes at the test's end. */
export async function startDemo(edition: 'sfa' | 'crm', username = 'demo', data = loadDemo(edition, 'demo')) {
  const folder = mkdtempSync(join(tmpdir(), 'demo-'));
  const feedback = new TestFeedback();
  const options = { sqlStore: new NodeSqlStore(folder), version: edition === 'sfa' ? 'sfa-1.0.0' : '1.0.0' };
  const engine = await startSignedIn(data, options, [{ provide: Feedback, useValue: feedback }], username);
  const logged = (['error', 'warn'] as const).map(level => vi.spyOn(engine.get(LoggerService), level));
  await engine.get(AppStateService).setAppAndDeviceInfo();
  if (edition === 'crm') await engine.get(ProductCatalogService).getProductCatalogDatabase(username);
  else await engine.openDatabase(username);
  onTestFinished(async () => {
    await engine.get(DatabaseService).closeDatabaseP();
    await engine.backend.close();
    rmSync(folder, { recursive: true });
  });
  const { switches } = engine.backend;
  return {
    ...engine,
    feedback,
    switches,
    sync: engine.get(SyncService),
    jobs: engine.get(SingleEntitySyncService),
    /** Errors that nobody caught, and what the log calls an error or a warning. */
    problems: () => [...engine.errors, ...logged.flatMap(({ mock }) => mock.calls)],
    /** What changed something on the server since the last question, as "METHOD path". */
    writes: () => {
      const found = switches.requests
        .filter(isWrite)
        .map(({ method, path }) => `${method} ${path.replace('/api/', '')}`);
      switches.requests.length = 0;
      return found;
    },
    server: (resource: string, uuid: string) => engine.backend.store.get(resource, uuid) as Row | undefined,
  };
}
