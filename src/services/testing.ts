import type { Provider } from '@angular/core';
import type { DemoData } from '../../backend/demo/types';
import { startBackend } from '../../backend/server';
import { environment, useBackEndsBelow } from '../core/environment';
import type { TestPlatformOptions } from '../platform/testing';
import { createEngine } from '../testing/engine';
import { AuthService } from './users/auth.service';

export { storeRows } from '../testing/rows';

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
