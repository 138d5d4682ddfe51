import { SyncType } from '../../background/sync-info';
import { SyncService } from '../../background/sync.service';
import { Events } from '../../core/events';
import { QueueJob } from '../../data/entities/system';
import { Network } from '../../platform/network';
import type { TestNetwork } from '../../platform/testing';
import { JobQueueService } from '../../sync/job-queue/job-queue.service';
import { createEngine } from '../../testing/engine';
import { UtilityService } from '../feedback/utility.service';
import { AppToolbarComponent } from './app-toolbar.component';

async function setUp(type: SyncType | null = null, latestSync: string | null = '2026-01-01 08:00:00') {
  const queue = { hasStarted: true, pendingJobs: 0, pendingUploads: 0, failedUploads: 0 };
  const openSyncModal = vi.fn();
  let date = latestSync;
  const syncService = {
    isSynchronising: () => !!type,
    getSyncInfo: () => ({ type }),
    openSyncModal,
    getLatestSyncDateP: async () => date,
  };
  const { get, run } = await createEngine({}, [
    { provide: SyncService, useValue: syncService },
    { provide: JobQueueService, useValue: queue },
    { provide: UtilityService, useValue: { presentI18nToast: vi.fn() } },
  ]);
  const toolbar = run(() => new AppToolbarComponent());
  await Promise.resolve();
  const network = get(Network) as TestNetwork;
  return {
    toolbar,
    events: get(Events),
    queue,
    openSyncModal,
    network,
    syncedAt: (time: string) => void (date = time),
  };
}

test('the bar follows the work in the background', async () => {
  const { toolbar, events, queue } = await setUp();
  const told = (...event: Parameters<typeof events.publish>) => {
    events.publish(...event);
    return [toolbar.status(), toolbar.numberOfPendingProcesses()];
  };
  expect(toolbar.status()).toBe('synced');
  queue.pendingJobs = 3;
  expect(told('queue:changed', { length: queue.pendingJobs })).toEqual([null, 3]);
  expect(told('job:started', { job: new QueueJob() })).toEqual(['syncing', 3]);
  expect(told('job:finished', { result: 'retryable-error' })).toEqual(['retry', 3]);
  expect(told('job:finished', { result: 'fatal-error' })).toEqual(['failed', 3]);
  queue.pendingJobs = 0;
  expect(told('queue:changed', { length: queue.pendingJobs })).toEqual(['failed', 0]);
  expect(told('job:finished', { result: 'completed' })).toEqual(['synced', 0]);
});

test('the bar says "synced" only when it is true', async () => {
  const { toolbar, events, queue, network, syncedAt } = await setUp(null, null);
  expect(toolbar.status()).toBeNull();
  syncedAt('2026-01-01 08:00:00');
  events.publish('sync:finished');
  await vi.waitFor(() => expect(toolbar.status()).toBe('synced'));
  network.online = false;
  expect(toolbar.status()).toBe('offline');
  network.online = true;
  queue.failedUploads = 1;
  events.publish('queue:changed', { length: 1 });
  events.publish('job:finished', { result: 'completed' });
  expect(toolbar.status()).toBe('failed');
});

test('a waiting download is nothing to send', async () => {
  const { toolbar, events, queue } = await setUp();
  Object.assign(queue, { pendingJobs: 3, pendingUploads: 2 });
  events.publish('queue:changed', { length: 1 });
  expect([toolbar['unsent'].total(), toolbar.status()]).toEqual([2, null]);
});

test.each([
  [SyncType.FULL, 1],
  [SyncType.SPECIFICATIONS, 1],
  [SyncType.SINGLE_ENTITY, 0],
  [null, 0],
])('a tap during %s opens %i progress screens and starts nothing', async (type, opened) => {
  const { toolbar, openSyncModal } = await setUp(type);
  toolbar.openSyncModal();
  expect(openSyncModal).toHaveBeenCalledTimes(opened);
  for (const [options] of openSyncModal.mock.calls) expect(options).toMatchObject({ syncType: type, isResume: true });
});
