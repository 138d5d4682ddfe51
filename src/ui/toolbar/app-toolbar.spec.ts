import { SyncType } from '../../background/sync-info';
import { SyncService } from '../../background/sync.service';
import { Events } from '../../core/events';
import { JobQueueService } from '../../sync/job-queue/job-queue.service';
import { createEngine } from '../../testing/engine';
import { UtilityService } from '../feedback/utility.service';
import { AppToolbarComponent } from './app-toolbar.component';

async function setUp(type: SyncType | null = null) {
  const queue = { hasStarted: true, pendingJobs: 0 };
  const openSyncModal = vi.fn();
  const syncService = { isSynchronising: () => !!type, getSyncInfo: () => ({ type }), openSyncModal };
  const { get, run } = await createEngine({}, [
    { provide: SyncService, useValue: syncService },
    { provide: JobQueueService, useValue: queue },
    { provide: UtilityService, useValue: {} },
  ]);
  return { toolbar: run(() => new AppToolbarComponent()), events: get(Events), queue, openSyncModal };
}

test('the bar follows the work in the background', async () => {
  const { toolbar, events, queue } = await setUp();
  const told = (name: string, payload?: object) => {
    events.publish(name, payload);
    return [toolbar.status(), toolbar.numberOfPendingProcesses()];
  };
  expect(toolbar.status()).toBe('synced');
  queue.pendingJobs = 3;
  expect(told('queue:changed')).toEqual([null, 3]);
  expect(told('job:started')).toEqual(['syncing', 3]);
  expect(told('job:finished', { result: 'retryable-error' })).toEqual(['retry', 3]);
  expect(told('job:finished', { result: 'fatal-error' })).toEqual(['failed', 3]);
  queue.pendingJobs = 0;
  expect(told('queue:changed')).toEqual(['failed', 0]);
  expect(told('job:finished', { result: 'completed' })).toEqual(['synced', 0]);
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
