import { Injectable } from '@angular/core';
import { environment } from '../../core/environment';
import { Events } from '../../core/events';
import { Feedback } from '../../core/feedback';
import { USER_KEY } from '../../core/signed-in-user';
import { Account } from '../../data/entities/accounts';
import { QueueJobPriority } from '../../data/entities/system';
import { CalendarEvent, Visit } from '../../data/entities/visits';
import { LocalModelService } from '../../data/local-model.service';
import { KeyValueStorage } from '../../platform/key-value-storage';
import { Network } from '../../platform/network';
import type { TestNetwork } from '../../platform/testing';
import { anAccount } from '../../testing/builders';
import { createEngine } from '../../testing/engine';
import { TestFeedback } from '../../testing/feedback';
import { JobQueueService } from './job-queue.service';

@Injectable({ providedIn: 'root' })
class VisitTable extends LocalModelService<Visit> {
  readonly modelType = Visit;
  readonly tableAlias = 'visit';
}

@Injectable({ providedIn: 'root' })
class AccountTable extends LocalModelService<Account> {
  readonly modelType = Account;
  readonly tableAlias = 'account';
}

const TWO_MINUTES = 120_000;
const SYNC_ERROR = 'synchronisation.message.error.syncError';
const VISIT = { table: 'visits', uuid: 'v1' };

/** Handlers that note their calls and answer or throw what the test has set for their event. */
function makeHandlers() {
  const runs: string[] = [];
  const handler = (event: string) => async (params?: { uuid?: string }) => {
    runs.push(params?.uuid ?? event);
    const answer = await handlers.answers[params?.uuid ?? event];
    if (answer instanceof Error || (answer as { status?: number })?.status) throw answer;
    return answer;
  };
  const names = ['singleEntitySync', 'fullSync', 'processAppHooks', 'submitReportToApproval'];
  const handlers = {
    runs,
    answers: {} as Record<string, unknown>,
    ...Object.fromEntries(names.map(name => [name, handler(name)])),
  };
  return handlers;
}

async function setUp() {
  environment.apploggw.enabled = false;
  const feedback = new TestFeedback();
  const engine = await createEngine({}, [{ provide: Feedback, useValue: feedback }]);
  await engine.get(KeyValueStorage).set(USER_KEY, { username: 'ann' });
  await engine.openDatabase('ann');
  const queue = engine.get(JobQueueService);
  const results: string[] = [];
  engine.get(Events).subscribe('job:finished', ({ result }) => results.push(result));
  const names = async () => (await queue.findLocalP({})).map(({ label }) => label);
  return { ...engine, queue, feedback, results, names, handlers: makeHandlers() };
}

const settleLater = <T>(answer: T, time: number) => new Promise<T>(resolve => setTimeout(() => resolve(answer), time));
const settle = (time = 0) => vi.advanceTimersByTimeAsync(time);

beforeEach(() => void vi.useFakeTimers({ toFake: ['Date', 'setTimeout', 'clearTimeout'] }));
afterEach(() => void vi.useRealTimers());

test('jobs stored before the start run by priority, then in order, and leave nothing behind', async () => {
  const { queue, handlers, feedback, names } = await setUp();
  await queue.dispatchSingleEntitySyncBatch([VISIT, { ...VISIT, uuid: 'v2' }]);
  await queue.push({ name: 'normal_sync', event: 'fullSync', eventParams: {}, priority: QueueJobPriority.HIGH });
  expect(queue.pendingJobs).toBe(0);
  expect(await queue.isOnQueue('normal_sync')).toBe(true);
  await queue.boot(handlers);
  expect(queue.pendingJobs).toBe(4);
  await settle();
  expect(handlers.runs).toEqual(['fullSync', 'v1', 'v2', 'processAppHooks']);
  expect([queue.pendingJobs, await names(), feedback.shown]).toEqual([0, [], []]);
});

test('the success message is not shown when the back end refused', async () => {
  const { queue, handlers, feedback, results } = await setUp();
  await queue.boot(handlers);
  handlers.answers['v2'] = { refused: true };
  const finishMessage = { success: 'sent' };
  await queue.dispatchSingleEntitySync(VISIT, { finishMessage });
  await queue.dispatchSingleEntitySync({ ...VISIT, uuid: 'v2' }, { finishMessage });
  await settle();
  expect(feedback.shown).toEqual(['sent']);
  expect(results).toEqual(['completed', 'completed', 'completed']);
  expect(queue.pendingJobs).toBe(0);
});

test('a refused upload tells the user once and is given up', async () => {
  const { queue, handlers, feedback, results, names, get } = await setUp();
  await queue.boot(handlers);
  await settle();
  handlers.answers['v1'] = { status: 422 };
  await queue.dispatchSingleEntitySync(VISIT);
  await settle(TWO_MINUTES);
  expect([queue.pendingJobs, await names(), feedback.shown]).toEqual([0, [], [`error: ${SYNC_ERROR}`]]);
  expect(results.slice(1)).toEqual(['fatal-error']);
  const latest = await get(KeyValueStorage).get('ann.latest.job.failed.tmp');
  expect(latest).toMatchObject({ attempts: 1, error: { status: 422 } });
});

test('the user hears which record the server refused, and why', async () => {
  const { queue, handlers, feedback, get } = await setUp();
  await get(AccountTable).upsertLocalP(anAccount({ uuid: 'a', id: 5, name: 'Shop' }));
  const tell = vi.spyOn(feedback, 'presentI18nToast');
  await queue.boot(handlers);
  await settle();
  handlers.answers['v9'] = { status: 422, error: '{"message":"The day is over."}' };
  await queue.create(get(VisitTable), { uuid: 'v9', id: 9, account_id: 5 });
  await settle();
  const records = 'models.visits: 9 – Shop (The day is over.)';
  expect(tell.mock.calls).toEqual([['synchronisation.message.error.notTaken', 'warning', true, 'OK', { records }]]);
});

test('without a way to the server uploads wait in silence, over a restart too, until one gets through', async () => {
  const { queue, handlers, feedback, results, names } = await setUp();
  await queue.boot(handlers);
  await settle();
  const uploads = ['v1', 'v2', 'v3'];
  for (const uuid of uploads) handlers.answers[uuid] = { status: -4 };
  await queue.dispatchSingleEntitySyncBatch(uploads.map(uuid => ({ ...VISIT, uuid })));
  await settle(10 * TWO_MINUTES);
  await queue.restart();
  await settle(10 * TWO_MINUTES);
  expect([feedback.shown, queue.pendingUploads, results.at(-1)]).toEqual([[], 3, 'retryable-error']);

  handlers.answers['v1'] = undefined;
  handlers.answers['v2'] = undefined;
  handlers.runs.length = 0;
  await queue.dispatchSingleEntitySync({ ...VISIT, uuid: 'v4' });
  await settle(1000);
  expect(handlers.runs).toEqual(['v4', 'v1', 'v2', 'v3']);
  expect([queue.pendingUploads, await names()]).toEqual([1, ['single_sync_visits']]);

  handlers.answers['v3'] = undefined;
  queue.pause();
  queue.resume();
  await settle();
  expect([queue.pendingUploads, await names()]).toEqual([0, []]);
});

test('a broken server is told once for all that waits, until an upload gets through', async () => {
  const { queue, handlers, feedback } = await setUp();
  await queue.boot(handlers);
  await settle();
  const uploads = ['v1', 'v2', 'v3'];
  for (const uuid of uploads) handlers.answers[uuid] = { status: 500 };
  await queue.dispatchSingleEntitySyncBatch(uploads.map(uuid => ({ ...VISIT, uuid })));
  await settle(2 * TWO_MINUTES);
  expect(feedback.shown).toEqual([`error: ${SYNC_ERROR}`]);
  await queue.dispatchSingleEntitySyncBatch(['v4', 'v1'].map(uuid => ({ ...VISIT, uuid })));
  await settle();
  expect(feedback.shown).toHaveLength(2);
});

test.each([false, true])(
  'what a server did not take that was broken for an hour arrives without the user, restarted: %s',
  async restarts => {
    const { queue, handlers, feedback, names } = await setUp();
    await queue.boot(handlers);
    await settle();
    for (const uuid of ['v1', 'v2', 'report']) handlers.answers[uuid] = { status: 500 };
    await queue.dispatchSingleEntitySyncBatch(['v1', 'v2'].map(uuid => ({ ...VISIT, uuid })));
    await queue.push({ name: 'submit', event: 'submitReportToApproval', eventParams: { uuid: 'report' } });
    await settle(30 * TWO_MINUTES);
    expect([queue.pendingUploads, queue.failedUploads, feedback.shown]).toEqual([0, 3, [`error: ${SYNC_ERROR}`]]);
    expect(handlers.runs.length).toBeLessThan(30);

    handlers.answers = {};
    if (restarts) await queue.restart();
    await settle(restarts ? 0 : 5 * TWO_MINUTES);
    expect([queue.failedUploads, await names()]).toEqual([0, []]);
  },
);

test('what a broken server did not take follows another upload that gets through, and a full sync', async () => {
  const { queue, handlers, get } = await setUp();
  await queue.boot(handlers);
  await settle();
  for (const uuid of ['v1', 'v2']) handlers.answers[uuid] = { status: 500 };
  await queue.dispatchSingleEntitySyncBatch(['v1', 'v2'].map(uuid => ({ ...VISIT, uuid })));
  await settle(2 * TWO_MINUTES);
  handlers.answers['v1'] = undefined;
  handlers.runs.length = 0;
  await queue.dispatchSingleEntitySync({ ...VISIT, uuid: 'v3' });
  await settle(1000);
  expect(handlers.runs.slice(0, 3)).toEqual(['v3', 'v1', 'v2']);

  handlers.answers['v2'] = undefined;
  get(Events).publish('sync:finished', { sync_type: 'full-sync', failed: true });
  await settle(1000);
  expect(queue.failedUploads).toBe(1);
  get(Events).publish('sync:finished', { sync_type: 'full-sync' });
  await settle(1000);
  expect(queue.failedUploads).toBe(0);
});

test('of several uploads of one record that a broken server did not take one is left', async () => {
  const { queue, handlers, names } = await setUp();
  await queue.boot(handlers);
  await settle();
  handlers.answers['v1'] = { status: 500 };
  for (let edit = 0; edit < 5; edit++) await queue.dispatchSingleEntitySync(VISIT);
  await settle(30 * TWO_MINUTES);
  expect([queue.failedUploads, (await names()).length]).toEqual([1, 1]);
});

test.each([
  [0, ['photo', 'order']],
  [20_000, ['order', 'photo']],
])('what had failed after %d ms before a restart runs in the order %j', async (duration, order) => {
  const { queue, handlers } = await setUp();
  await queue.boot(handlers);
  await settle();
  handlers.answers['photo'] = settleLater({ status: -1 }, duration);
  await queue.dispatchSingleEntitySync({ ...VISIT, uuid: 'photo' });
  await settle(duration);
  queue.pause();
  await queue.dispatchSingleEntitySync({ ...VISIT, uuid: 'order' });
  handlers.answers = {};
  handlers.runs.length = 0;
  await queue.restart();
  await settle();
  expect(handlers.runs.filter(run => run !== 'processAppHooks')).toEqual(order);
});

test('a full disk is told once for all that waits, which goes on when there is room', async () => {
  const { queue, handlers, feedback, results } = await setUp();
  await queue.boot(handlers);
  await settle();
  const uploads = ['v1', 'v2', 'v3'];
  for (const uuid of uploads) handlers.answers[uuid] = new Error('database or disk is full');
  await queue.dispatchSingleEntitySyncBatch(uploads.map(uuid => ({ ...VISIT, uuid })));
  await settle(3 * TWO_MINUTES);
  expect([feedback.shown, results.at(-1)]).toEqual([['error: message.error.storageFull'], 'retryable-error']);
  for (const uuid of uploads) handlers.answers[uuid] = undefined;
  await settle(TWO_MINUTES);
  expect([feedback.shown.length, queue.pendingUploads]).toEqual([1, 0]);
});

test('a refused upload is not sent again at the next start', async () => {
  const { queue, handlers } = await setUp();
  await queue.boot(handlers);
  await settle();
  handlers.answers['v1'] = { status: 422 };
  await queue.dispatchSingleEntitySync(VISIT);
  await settle();
  handlers.runs.length = 0;
  await queue.restart();
  await settle();
  expect(handlers.runs).toEqual(['processAppHooks']);
});

test('a refused change counts as failed until its record agrees with the server again', async () => {
  const { queue, handlers, get } = await setUp();
  const visits = get(VisitTable);
  await queue.boot(handlers);
  await settle();
  handlers.answers['v1'] = { status: 422 };
  await queue.create(visits, { uuid: 'v1' });
  await settle(TWO_MINUTES);
  await queue.create(visits, { uuid: 'v2' });
  await settle();
  await queue.restart();
  await settle();
  expect([queue.pendingJobs, queue.failedUploads]).toEqual([0, 1]);
  const agrees = { synced_at: '2999-01-01 00:00:00' };
  const events = get(VisitTable).getEntityManager().connection.getRepository(CalendarEvent);
  await events.save({ uuid: 'e1', eventable_uuid: 'v1' });
  await visits.getRepository().update('v1', agrees);
  await queue.restart();
  expect(queue.failedUploads).toBe(1);
  await events.update('e1', agrees);
  get(Events).publish('sync:finished');
  await vi.waitFor(() => expect(queue.failedUploads).toBe(0));
});

test('an upload outlives an expired sign-in without a message', async () => {
  const { queue, handlers, feedback, names, get } = await setUp();
  const told = vi.fn();
  get(Events).subscribe('request:unauthorized', told);
  await queue.boot(handlers);
  await settle();
  handlers.answers['v1'] = { status: 401 };
  await queue.dispatchSingleEntitySync(VISIT);
  await settle(2 * TWO_MINUTES);
  expect([told.mock.calls.length, feedback.shown, await names()]).toEqual([3, [], ['single_sync_visits']]);
});

test('a restart keeps the waiting uploads and runs the failed full sync at once', async () => {
  const { queue, handlers, names } = await setUp();
  await queue.boot(handlers);
  await settle();
  handlers.answers['fullSync'] = { status: 503 };
  await queue.push({ name: 'normal_sync', event: 'fullSync', eventParams: {}, priority: QueueJobPriority.HIGH });
  await settle();
  queue.pause();
  await queue.dispatchSingleEntitySyncBatch(['v1', 'v2', 'v3'].map(uuid => ({ ...VISIT, uuid })));
  handlers.answers['fullSync'] = undefined;
  handlers.runs.length = 0;
  await Promise.all([queue.restart(), queue.restart()]);
  await settle();
  expect(handlers.runs).toEqual(['fullSync', 'v1', 'v2', 'v3', 'processAppHooks']);
  expect([queue.pendingJobs, await names(), queue.isOn]).toEqual([0, [], true]);
});

test('an upload that the end of the app has cut off runs again at the next start', async () => {
  const { queue, handlers, run } = await setUp();
  await queue.boot({ ...handlers, singleEntitySync: () => new Promise(() => undefined) });
  await queue.dispatchSingleEntitySync(VISIT);
  await settle();
  await run(() => new JobQueueService()).boot(handlers);
  await settle();
  expect(handlers.runs).toContain('v1');
});

test('a stored job that cannot be read is set aside and the others run', async () => {
  const { queue, handlers, feedback, names } = await setUp();
  await queue.push({ name: 'normal_sync', event: 'fullSync' });
  await queue.dispatchSingleEntitySync(VISIT);
  const [{ uuid }] = await queue.findLocalP({});
  await queue.getRepository().update(uuid, { payload: '{"event":"full' });
  await queue.boot(handlers);
  await settle();
  expect(handlers.runs).toEqual(['v1', 'processAppHooks']);
  expect(feedback.shown).toEqual([`error: ${SYNC_ERROR}`]);
  expect([await names(), await queue.isOnQueue('normal_sync')]).toEqual([['unreadable_normal_sync'], false]);
});

test('offline jobs wait without failing, and pausing before the start changes nothing', async () => {
  const { queue, handlers, get } = await setUp();
  const network = get(Network) as TestNetwork;
  network.online = false;
  queue.pause();
  queue.resume();
  expect(queue.isPaused).toBe(true);
  await queue.boot(handlers);
  await queue.dispatchSingleEntitySync(VISIT);
  await settle(10 * TWO_MINUTES);
  expect(handlers.runs).toEqual([]);
  network.online = true;
  queue.resume();
  await settle();
  expect(handlers.runs).toEqual(['processAppHooks', 'v1']);
});

test('a change and its upload are stored together or not at all', async () => {
  const { queue, get } = await setUp();
  const visits = get(VisitTable);
  const [visit] = await queue.create(visits, [{ location: 'Gate 1' }]);
  await queue.update(visits, visit.uuid, { location: 'Gate 2' }, { eventParams: { options: { updateView: true } } });
  const jobs = await queue.findLocalP({});
  expect(jobs.map(job => job.payload_value.eventParams)).toEqual([
    { table: 'visits', uuid: visit.uuid, options: { updateView: false } },
    { table: 'visits', uuid: visit.uuid, options: { updateView: true } },
  ]);

  await queue
    .getRepository()
    .query('CREATE TRIGGER full BEFORE INSERT ON queued_jobs BEGIN SELECT RAISE(ABORT, "full"); END');
  await expect(queue.update(visits, visit.uuid, { location: 'Gate 3' })).rejects.toThrow();
  await expect(queue.create(visits, { uuid: 'v2' })).rejects.toThrow();
  await expect(queue.remove(visits, visit)).rejects.toThrow();
  expect(await visits.findLocalP({ deleted_at: null })).toMatchObject([{ uuid: visit.uuid, location: 'Gate 2' }]);
});

test('an update of a record that is gone fails, a removal is queued', async () => {
  const { queue, get } = await setUp();
  const visits = get(VisitTable);
  await expect(queue.update(visits, 'gone', { location: '' })).rejects.toThrow('gone');
  expect(await queue.findLocalP({})).toEqual([]);
  await queue.remove(visits, await queue.create(visits, { synced_at: '2024-01-01 00:00:00' }));
  expect([(await visits.findLocalP({}))[0].deleted_at, await queue.countWhereP()]).toEqual([expect.any(String), 2]);
});

test('only tables whose records go up one by one are taken', async () => {
  const { queue, get } = await setUp();
  // @ts-expect-error Accounts go up with the next full sync.
  await queue.create(get(AccountTable), []);
});

test('what is held counts as unsent, and goes up once when the work ends or at the next start', async () => {
  const { queue, handlers, names, get } = await setUp();
  const visits = get(VisitTable);
  await queue.boot(handlers);
  await settle();
  const held = queue.holdUploads();
  const { uuid } = await held.together(step => step.create(visits, { location: 'Gate 1' }));
  await held.together(step => step.update(visits, uuid, { location: 'Gate 2' }));
  await queue.restart();
  await settle(TWO_MINUTES);
  expect([queue.pendingUploads, handlers.runs]).toEqual([1, ['processAppHooks', 'processAppHooks']]);
  expect(await names()).toEqual(['single_sync_visits']);
  await held.send();
  await settle();
  expect([queue.pendingUploads, await names(), handlers.runs.slice(2)]).toEqual([0, [], [uuid]]);
});

test('destroying the queue drops all jobs', async () => {
  const { queue, handlers, names } = await setUp();
  await queue.boot(handlers);
  queue.pause();
  await queue.dispatchSingleEntitySync(VISIT);
  await queue.destroy();
  expect([queue.pendingJobs, await names()]).toEqual([0, []]);
});
