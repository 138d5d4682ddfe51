import { mkdtempSync, rmSync } from 'node:fs';
import { tmpdir } from 'node:os';
import { join } from 'node:path';
import { loadDemo } from '../../backend/load-demo';
import type { Row } from '../../backend/demo/types';
import { type RunningBackend, startBackend } from '../../backend/server';
import { environment, useBackEndsBelow } from '../core/environment';
import { Feedback } from '../core/feedback';
import { LoggerService } from '../core/logger.service';
import { DatabaseService } from '../data/database.service';
import { NodeSqlStore } from '../platform/sqlite/node-sql-store';
import { ProductCatalogService } from '../services/specifications/product-catalog.service';
import { AppStateService } from '../services/users/app-state.service';
import { AuthService } from '../services/users/auth.service';
import { createEngine } from '../testing/engine';
import { TestFeedback } from '../testing/feedback';
import { SingleEntitySyncService } from './single-entity-sync.service';
import { SyncService } from './sync.service';

const isWrite = ({ method, path }: { method: string; path: string }) =>
  method !== 'GET' && !path.startsWith('/auth') && !path.startsWith('/apploggw');

type Edition = 'sfa' | 'crm';

/** A user of the demo data on a device of his own, before his first sync. Everything goes at the test's end. */
export async function startDemo(edition: Edition, username = 'demo', morePermissions: string[] = []) {
  const data = loadDemo(edition, 'demo');
  const user = data.resources['users']!.find(row => row['username'] === username)!;
  (user['permissions'] as string[]).push(...morePermissions);
  const backend = await startBackend({ data });
  onTestFinished(() => backend.close());
  useBackEndsBelow(backend.url);
  environment.apploggw.enabled = false;
  return { ...(await startDevice(edition, backend, username)), edition, backend };
}

/** The device of somebody else who works with the same back end. */
export const joinDemo = ({ edition, backend }: Awaited<ReturnType<typeof startDemo>>, username: string) =>
  startDevice(edition, backend, username);

async function startDevice(edition: Edition, { switches, store }: RunningBackend, username: string) {
  const folder = mkdtempSync(join(tmpdir(), 'demo-'));
  const feedback = new TestFeedback();
  const options = { sqlStore: new NodeSqlStore(folder), version: edition === 'sfa' ? 'sfa-1.0.0' : '1.0.0' };
  const engine = await createEngine(options, [{ provide: Feedback, useValue: feedback }]);
  const logged = (['error', 'warn'] as const).map(level => vi.spyOn(engine.get(LoggerService), level));
  await engine.get(AuthService).login(username, 'demo1234');
  await engine.get(AppStateService).setAppAndDeviceInfo();
  if (edition === 'crm') await engine.get(ProductCatalogService).getProductCatalogDatabase(username);
  else await engine.openDatabase(username);
  onTestFinished(async () => {
    await engine.get(DatabaseService).closeDatabaseP();
    rmSync(folder, { recursive: true });
  });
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
    server: (resource: string, uuid: string): Row | undefined => store.get(resource, uuid),
  };
}
