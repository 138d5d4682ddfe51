import { firstValueFrom } from 'rxjs';
import { loadDemo } from '../../../backend/load-demo';
import { demoData } from '../../../backend/testing';
import type { BaseModel } from '../../data/base.model';
import { DatabaseService } from '../../data/database.service';
import { Account } from '../../data/entities/accounts';
import { type Task, TaskStatus } from '../../data/entities/tasks';
import { Visit } from '../../data/entities/visits';
import type { RemoteModelService } from '../../sync/remote-model.service';
import { anAccount } from '../../testing/builders';
import { ModelClassName } from '../common/model-classes';
import { storeServerRows } from '../common/server-rows';
import { startSignedIn } from '../testing';
import { AccountOpportunityPhaseService } from './account-opportunity-phase.service';
import { CompetitorService } from './competitor.service';
import { DocumentFoldersService } from './document-folders.service';
import { DocumentsService } from './documents.service';
import { OpportunityService } from './opportunity.service';
import { TaskService } from './task.service';

async function start(resources: Parameters<typeof demoData>[0] = {}) {
  const engine = await startSignedIn(demoData(resources));
  await engine.openDatabase('ann');
  return engine;
}

test.each([
  ['[3,7]', [3, 7]],
  ['', []],
  ['3,7', []],
  [null, null],
])('competitors %j go up as %j', async (competitors_ids, expected) => {
  const { get, backend } = await start();
  const opportunities = get(OpportunityService);
  const { uuid } = await opportunities.upsertLocalP({ name: 'Bridge', type_id: 1, competitors_ids });
  await opportunities.synchroniseP();
  const patch = backend.switches.requests.find(({ method }) => method === 'PATCH')!;
  expect((patch.body as Record<string, unknown>)['competitors_ids']).toEqual(expected);
  expect(await opportunities.findOpportunityByUuidP(uuid)).toMatchObject({ name: 'Bridge', competitors_ids });
  expect(await opportunities.findOpportunityByUuidP('unknown')).toBeNull();
  await backend.close();
});

test('competitors are asked for until some are there', async () => {
  const competitor = { name: 'Lumera', status_id: 1, country_id: 1, visible_for_ids: '', business_area_id: 1 };
  const { get, backend } = await start({ competitors: [{ ...competitor, uuid: 'lumera', owner_id: 1 }] });
  const competitors = get(CompetitorService);
  await competitors.downloadOnce();
  await competitors.downloadOnce();
  expect(await competitors.findLocalP()).toMatchObject([{ name: 'Lumera' }]);
  expect(backend.switches.received('/api/competitors')).toHaveLength(1);
  await backend.close();
});

test('storing answers the stored record, also where a service takes related rows along', async () => {
  const { get, backend } = await start();
  const tasks = get(TaskService);
  const ids = { taskable_id: 1, account_id: 1, project_id: 0, category_id: 1, priority_id: 1 };
  const status = { status_id: TaskStatus.PLANNED, completion_percentage: 0 };
  const task = { ...ids, ...status, subject: 'Call', taskable_type: ModelClassName.ACCOUNT };
  const stored = await tasks.storeAndLog(task);
  expect(await tasks.findOneLocalP({ uuid: stored.uuid })).toMatchObject(task);
  await backend.close();
});

test('tasks of an account or a visit come with their record, the next due first', async () => {
  const { get, backend } = await start();
  const database = get(DatabaseService);
  const gone = '2024-05-01 10:00:00';
  await storeServerRows(database, Account, [{ ...anAccount(), uuid: 'account', id: 4, deleted_at: gone }]);
  await storeServerRows(database, Visit, [{ uuid: 'visit', id: 4, location: 'Delft' }]);
  const task = (subject: string, taskable_type: string, due_datetime: string | null) => ({
    ...{ subject, taskable_type, due_datetime, taskable_id: 4 },
    ...{
      category_id: 1,
      priority_id: 1,
      status_id: TaskStatus.PLANNED,
      completion_percentage: 0,
      project_id: 0,
      account_id: 0,
    },
  });
  const tasks = get(TaskService);
  await tasks.upsertLocalP([
    task('late', ModelClassName.ACCOUNT, '2024-05-03 10:00:00'),
    task('soon', ModelClassName.ACCOUNT, '2024-05-02 10:00:00'),
    task('any time', ModelClassName.ACCOUNT, null),
    task('visit', ModelClassName.VISIT, null),
  ]);
  const ofAccount = await firstValueFrom(tasks.findLocalTasks(4, ModelClassName.ACCOUNT));
  expect(ofAccount.map(({ subject }) => subject)).toEqual(['any time', 'soon', 'late']);
  expect(ofAccount[0]).toMatchObject({ account_linked_name: null });
  const [ofVisit] = await firstValueFrom(tasks.findLocalTasks(4, ModelClassName.VISIT));
  expect(ofVisit).toMatchObject({ subject: 'visit', visit_location: 'Delft' });

  const finished = await firstValueFrom(tasks.finishTask({ ...ofVisit, notes: 'Done' }));
  expect(finished.status_id).toBe(TaskStatus.COMPLETED);
  expect(await tasks.findOneLocalP({ uuid: ofVisit.uuid })).toMatchObject({
    notes: 'Done',
    status_id: TaskStatus.COMPLETED,
    completion_datetime: finished.completion_datetime,
  });
  await backend.close();
});

test.each([
  [{}, true],
  [{ subject: '' }, true],
  [{ due_datetime: null }, false],
])('a task with %j is valid: %s', async (values, expected) => {
  const { get } = await start();
  const task: Partial<Task> = { owner_id: 1, subject: 'Call', category_id: 1, priority_id: 1, due_datetime: '2024' };
  expect(get(TaskService).validate({ ...task, ...values })).toBe(expected);
});

test('the demo user gets his opportunities with their phases, and the standards for stores', async () => {
  const demo = loadDemo('crm', 'demo');
  const { get, openDatabase, backend } = await startSignedIn({
    ...demo,
    users: [...demo.users, { ...demo.users.find(({ username }) => username === 'demo')!, username: 'ann' }],
  });
  await openDatabase('demo');
  const services = [OpportunityService, AccountOpportunityPhaseService, DocumentFoldersService, DocumentsService];
  for (const service of services.map(type => get<RemoteModelService<BaseModel>>(type as never))) {
    await service.synchroniseP();
    expect((await service.findLocalP()).length, service.tableAlias).toBeGreaterThan(0);
  }
  expect(backend.switches.requests.filter(({ method }) => method === 'PATCH')).toEqual([]);
  await backend.close();
});
