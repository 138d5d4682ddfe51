import { Injectable } from '@angular/core';
import { environment } from '../core/environment';
import { JobQueueService } from '../sync/job-queue/job-queue.service';
import { createEngine } from '../testing/engine';
import { Visit } from './entities/visits';
import { LocalModelService } from './local-model.service';
import { readEdits } from './local-edits';
import { noteReplacedUuid } from './replaced-uuids';

@Injectable({ providedIn: 'root' })
class VisitTable extends LocalModelService<Visit> {
  readonly modelType = Visit;
  readonly tableAlias = 'visit';
}

/** A page is open on a visit that the server has named anew since. */
async function start() {
  environment.apploggw.enabled = false;
  const engine = await createEngine();
  await engine.openDatabase('ann');
  const visits = engine.get(VisitTable);
  const [old, given] = [crypto.randomUUID(), crypto.randomUUID()];
  const synced = { synced_at: '2030-01-01 00:00:00', updated_at: '2030-01-01 00:00:00', noRefreshUpdateAt: true };
  await visits.upsertLocalP({ uuid: given, id: 5, location: 'Gate', for_who: 'Ann', ...synced });
  noteReplacedUuid(old, given);
  const stored = async () => (await visits.findLocalP({}))[0];
  return { queue: engine.get(JobQueueService), visits, old, given, stored };
}

test.each<[string, (app: Awaited<ReturnType<typeof start>>) => Promise<unknown>]>([
  ['upsert', ({ visits, old }) => visits.upsertLocalP({ uuid: old, location: 'Door' })],
  ['upsert of several', ({ visits, old }) => visits.upsertLocalP([{ uuid: old, location: 'Door' }])],
  ['update', ({ queue, visits, old }) => queue.update(visits, old, { location: 'Door' })],
  [
    'updateKnown',
    ({ queue, visits, old }) => queue.together(step => step.updateKnown(visits, [{ uuid: old, location: 'Door' }])),
  ],
])('%s changes it, and nothing else in it', async (_how, change) => {
  const app = await start();
  await change(app);
  const stored = await app.stored();
  expect(stored).toMatchObject({ uuid: app.given, id: 5, location: 'Door', for_who: 'Ann' });
  expect(stored.needsSync()).toBe(true);
  const edits = await readEdits(app.visits.getEntityManager(), [app.given]);
  expect(Object.keys(edits.get(app.given) ?? {})).toEqual(['location']);
});

test('it can be deleted', async () => {
  const { queue, visits, old, stored } = await start();
  await queue.remove(visits, Object.assign(new Visit(), { uuid: old }));
  expect((await stored()).deleted_at).toEqual(expect.any(String));
});
