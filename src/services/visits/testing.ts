import type { Row } from '../../../backend/demo/types';
import { demoData } from '../../../backend/testing';
import { DatabaseService } from '../../data/database.service';
import type { ModelClass } from '../../data/models';
import { ModelClassName } from '../common/model-classes';
import { startSignedIn } from '../testing';
import { AppStateService } from '../users/app-state.service';

/** Signed in with the database open and the edition known: "sfa" or "crm". */
export async function startVisits(resources: Record<string, Row[]> = {}, edition: 'sfa' | 'crm' = 'crm') {
  const engine = await startSignedIn(demoData(resources), { version: edition === 'sfa' ? 'sfa-1.0.0' : '1.0.0' });
  await engine.openDatabase('ann');
  await vi.waitFor(() => expect(engine.get(AppStateService).state.appInfo).not.toBeNull());
  const { requests } = engine.backend.switches;
  return {
    ...engine,
    rows: <T extends object>(type: ModelClass<T>): Promise<T[]> =>
      engine.get(DatabaseService).getRepository(type).find(),
    /** What changed something on the server, as "METHOD path". */
    writes: () => requests.filter(({ method }) => method !== 'GET').map(({ method, path }) => `${method} ${path}`),
  };
}

export const serverEvent = (visit: string, start: string, values: object = {}): Row => ({
  uuid: `event-${visit}`,
  eventable_type: ModelClassName.VISIT,
  eventable_uuid: visit,
  start,
  end: start.replace(/ \d\d/, ' 23'),
  owner_id: 1,
  ...values,
});
