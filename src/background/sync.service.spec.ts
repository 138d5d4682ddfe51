import { Injectable } from '@angular/core';
import { demoData } from '../../backend/testing';
import type { Row } from '../../backend/demo/types';
import { utcNow } from '../core/dates';
import { Events } from '../core/events';
import { Feedback } from '../core/feedback';
import { USER_KEY } from '../core/signed-in-user';
import { BaseModel } from '../data/base.model';
import { DatabaseService } from '../data/database.service';
import { Attachment } from '../data/entities/tasks';
import { DeviceFiles } from '../platform/device-files';
import { KeepAwake } from '../platform/keep-awake';
import { KeyValueStorage } from '../platform/key-value-storage';
import type { MemoryFiles } from '../platform/testing';
import { AccountService } from '../services/accounts/account.service';
import { startSignedIn, storeRows } from '../services/testing';
import { AppStateService } from '../services/users/app-state.service';
import { AuthService } from '../services/users/auth.service';
import { UserService } from '../services/users/user.service';
import { anAccount } from '../testing/builders';
import { TestFeedback } from '../testing/feedback';
import { DeleteObjectsService } from './delete-objects.service';
import { AppHook } from './hooks/app-hook';
import { ProcessHooksService } from './hooks/process-hooks.service';
import { ModelAccessCheck } from './model-access-check';
import { SharedDataService } from './shared-data.service';
import { SingleEntitySyncService } from './single-entity-sync.service';
import { type SingleEntityWork, singleEntityWork, uploadWith } from './uploads/single-entity-work';
import { SyncType } from './sync-info';
import { SyncProgress } from './sync-progress';
import { SyncService } from './sync.service';

const FULL_SYNC_DATE = 'ann.synchronisation.latestSyncDate';
const FOLLOWED = [
  'sync:started',
  'user:updated',
  'sync:finished',
  'view:update',
  'single-entity-sync:finished',
] as const;

/** A CRM user of COATINGS with two accounts and a task. */
async function setUp() {
  const data = demoData({
    accounts: [1, 2].map(
      id => ({ ...anAccount(), uuid: `account-${id}`, id, owner_id: 1, name: `Store ${id}` }) as Row,
    ),
    tasks: [{ uuid: 'task-1', id: 1, subject: 'Call', status_id: 350001, owner_id: 1 }],
  });
  Object.assign(data.resources['users'][0], {
    business_area: 'COATINGS',
    roles: ['REP'],
    permissions: ['activities_brisco_app'],
  });
  const feedback = new TestFeedback();
  const present = vi.fn(async () => undefined);
  const engine = await startSignedIn(data, {}, [
    { provide: Feedback, useValue: feedback },
    { provide: SyncProgress, useValue: { present } },
  ]);
  await engine.openDatabase('ann');
  await engine.get(AppStateService).setAppAndDeviceInfo();
  const published: [string, Record<string, unknown>][] = [];
  for (const name of FOLLOWED) {
    engine.get(Events).subscribe(name, payload => published.push([name, { ...(payload as object) }]));
  }
  const storage = engine.get(KeyValueStorage);
  return { ...engine, feedback, present, published, storage, sync: engine.get(SyncService) };
}

type Setting = Awaited<ReturnType<typeof setUp>>;
let app: Setting;

beforeEach(async () => void (app = await setUp()));
afterEach(async () => {
  vi.useRealTimers();
  await app.backend.close();
});

const eventNames = () => app.published.map(([name]) => name);

test('a first full sync downloads everything and tells how far it is; the next one refreshes the user', async () => {
  const { sync, published, storage } = app;
  const running = sync.synchroniseP();
  expect([sync.isDbWritingEventsBlocked(), await sync.synchroniseP()]).toEqual([true, false]);
  expect(await running).toBe(true);
  expect(eventNames()).toEqual(['sync:started', 'sync:finished', 'view:update']);
  expect(published[1][1]).toEqual({ sync_type: 'full-sync' });
  const accounts = await app.get(AccountService).findLocalP();
  expect(accounts.map(({ name }) => name).sort()).toEqual(['Store 1', 'Store 2']);
  expect(app.get(SharedDataService).getSyncState().progress).toBe(1);
  expect(await storage.get(FULL_SYNC_DATE)).not.toBeNull();
  expect(sync.getSyncInfo()).toEqual({ is_syncing: false, type: null });

  published.length = 0;
  await sync.synchroniseP();
  expect(eventNames()).toEqual(['sync:started', 'user:updated', 'sync:finished', 'view:update']);
  expect(app.errors).toEqual([]);
});

test('a sync that gets no answer for half a minute lets the user go on until the next one comes', async () => {
  const { sync } = app;
  let answer = () => {};
  const answered = new Promise<void>(resolve => (answer = resolve));
  const asked = vi.spyOn(app.get(AccountService), 'synchroniseOneWayP').mockReturnValue(answered);
  vi.useFakeTimers({ toFake: ['setTimeout', 'clearTimeout'] });
  const running = sync.synchroniseP();
  await vi.waitFor(() => expect(asked).toHaveBeenCalled());
  await vi.advanceTimersByTimeAsync(29_000);
  expect(sync.isDbWritingEventsBlocked()).toBe(true);
  await vi.advanceTimersByTimeAsync(1000);
  expect(sync.isDbWritingEventsBlocked()).toBe(false);
  app.get(Events).publish('sync:model', { model: 'Accounts', message: 'done' });
  expect(sync.isDbWritingEventsBlocked()).toBe(true);
  answer();
  await running;
});

test('who logs out during a sync stays signed out', async () => {
  const { sync, storage } = app;
  await sync.synchroniseP();
  const users = app.get(UserService);
  const ask = users.remoteWhoAmIP.bind(users);
  vi.spyOn(users, 'remoteWhoAmIP').mockImplementation(async () => {
    const answer = await ask();
    await app.get(AuthService).logout();
    return answer;
  });
  await expect(sync.synchroniseP()).rejects.toThrow('No user is signed in');
  expect(await storage.get(USER_KEY)).toBeNull();
  expect(eventNames()).not.toContain('user:updated');
});

test('an answer that names no user leaves the signed-in one as he is', async () => {
  await app.sync.synchroniseP();
  app.backend.switches.fault({ path: '/api/whoami', status: 200, body: '' });
  await expect(app.sync.synchroniseP()).rejects.toMatchObject({ status: -1 });
  expect(await app.storage.get(USER_KEY)).toMatchObject({ username: 'ann' });
});

test('a download without an answer ends the full sync and keeps its date', async () => {
  const { sync, backend, published, storage } = app;
  const allowSleep = vi.spyOn(app.get(KeepAwake), 'allowSleepAgain');
  backend.switches.fault({ path: '/api/accounts', status: 503 });
  await expect(sync.synchroniseP()).rejects.toMatchObject({ status: 503 });
  expect(published.at(-1)).toEqual([
    'sync:finished',
    expect.objectContaining({ status: 503, sync_type: 'full-sync', failed: true }),
  ]);
  expect(backend.switches.received('/api/tasks')).toEqual([]);
  expect([await storage.get(FULL_SYNC_DATE), sync.isSynchronising()]).toEqual([null, false]);
  expect(allowSleep).toHaveBeenCalledOnce();
});

test.each([403, 404, 422, 500])('a table that the server answers with %i keeps no other from coming', async status => {
  const { sync, backend, published, storage } = app;
  backend.switches.fault({ path: '/api/users', status, times: 9 });
  await expect(sync.synchroniseP()).rejects.toMatchObject({ status });
  expect(published.at(-1)).toEqual(['sync:finished', expect.objectContaining({ status, failed: true })]);
  expect(await app.get(AccountService).findLocalP()).toHaveLength(2);
  expect(await storage.get(FULL_SYNC_DATE)).toBeNull();
});

test.each([
  [502, 'tryLater'],
  [504, 'tryLater'],
  [500, 'syncError'],
])('a background sync that fails with %i is no success and says so', async (status, message) => {
  app.backend.switches.fault({ path: '/api/*', times: 99, status });
  const handlers = app.get(SingleEntitySyncService);
  expect(await handlers.triggerSync({ uiFeedback: true })).toEqual({ refused: true });
  expect(app.present).toHaveBeenCalledOnce();
  expect(app.feedback.shown).toEqual([`error: synchronisation.message.error.${message}`]);
});

test('a sync that another one keeps from running says nothing', async () => {
  const running = app.sync.synchroniseP();
  expect(await app.get(SingleEntitySyncService).triggerSync()).toEqual({ refused: true });
  await running;
  expect(app.feedback.shown).toEqual([]);
});

test('erasing removes database, files and entries of the user, or nothing and says so', async () => {
  const { sync, storage, feedback } = app;
  const logout = vi.fn();
  app.get(Events).subscribe('logout:trigger', logout);
  await storage.set('ann.settings.language', 'en');
  const files = app.get(DeviceFiles) as MemoryFiles;
  await files.write('file:///data/a.png', new Blob(['photo']));
  await storeRows(app, Attachment, [{ uuid: 'a', file_path: 'a.png' }, { uuid: 'b' }]);
  const remove = vi.spyOn(app.get(DatabaseService), 'deleteDbFile').mockResolvedValueOnce(false);
  await storage.set('5.sales-rep-data', 'now');
  await sync.eraseUserData();
  expect([await storage.get('ann.settings.language'), files.contents.size, feedback.shown]).toEqual([
    'en',
    1,
    ['error: message.error.general'],
  ]);
  expect(logout).not.toHaveBeenCalled();
  remove.mockResolvedValueOnce(true);
  await sync.eraseUserData();
  const entries = ['ann.settings.language', '5.sales-rep-data'].map(key => storage.get(key));
  expect([...(await Promise.all(entries)), files.contents.size]).toEqual([null, null, 0]);
  expect(logout).toHaveBeenCalledOnce();
});

test('the access check comes back two days after the last one', async () => {
  vi.useFakeTimers({ toFake: ['Date'], now: new Date('2024-03-05T10:00:00Z') });
  const check = app.get(ModelAccessCheck);
  const dateAfter = async (hours: number) => {
    vi.setSystemTime(new Date(Date.UTC(2024, 2, 5, 10 + hours)));
    await check.checkForRemoteModelsAccess();
    return check.getLatestModelAccessCheckDate();
  };
  expect(await dateAfter(0)).toBeNull();
  await app.storage.set(FULL_SYNC_DATE, utcNow());
  expect(await dateAfter(47)).toBe('2024-03-05 10:00:00');
  expect(await dateAfter(48)).toBe('2024-03-07 10:00:00');
});

describe('one record', () => {
  const works: Partial<Record<string, SingleEntityWork>> = singleEntityWork;
  afterEach(() => delete works['accounts']);
  const job = { table: 'accounts', uuid: 'account-3', syncId: 'abcd1234', options: { updateView: false } };

  test('is uploaded, while others may be changed', async () => {
    const { sync } = app;
    const accounts = app.get(AccountService);
    await accounts.upsertLocalP(anAccount({ uuid: 'account-3', name: 'New store' }));
    works['accounts'] = async (...args) => {
      expect(args[1]).toBeInstanceOf(BaseModel);
      expect([sync.isDbWritingEventsBlocked(), sync.getSyncInfo().entity_being_synced]).toEqual([
        false,
        { table: 'accounts', uuid: 'account-3' },
      ]);
      return uploadWith(AccountService)(...args);
    };
    await app.get(SingleEntitySyncService).singleEntitySync(job);
    expect(app.backend.switches.rows('accounts')).toContainEqual(expect.objectContaining({ name: 'New store' }));
    expect((await accounts.findOneLocalP({ uuid: 'account-3' }))?.needsSync()).toBe(false);
    expect(eventNames()).toEqual(['sync:started', 'sync:finished', 'single-entity-sync:finished', 'view:update']);
    expect(app.published[3][1]).toMatchObject({ updateView: false, sync_type: SyncType.SINGLE_ENTITY });
  });

  test('of an unsupported table fails the job, one that is gone does not', async () => {
    const handlers = app.get(SingleEntitySyncService);
    await handlers.singleEntitySync(job);
    expect(app.published).toEqual([]);
    await app.get(AccountService).upsertLocalP(anAccount({ uuid: 'a' }));
    await expect(handlers.singleEntitySync({ table: 'accounts', uuid: 'a' })).rejects.toThrow(
      'Single Entity Sync requested for unsupported Model',
    );
    expect(eventNames()).toEqual(['sync:finished', 'single-entity-sync:finished']);
  });
});

test('accounts of others stay in the CRM edition; those deleted on the server go', async () => {
  await app.sync.synchroniseP();
  app.backend.switches.put({ resource: 'accounts', rows: [{ uuid: 'account-1', owner_id: 2 }] });
  app.backend.switches.remove({ resource: 'accounts', uuid: 'account-2' });
  await app.storage.set('ann.todelete.tmp', '0');
  await app.get(DeleteObjectsService).deleteLocalObjects(0);
  expect((await app.get(AccountService).findLocalP()).map(({ uuid }) => uuid)).toEqual(['account-1']);
});

test('a hook runs once for a user; after a failure it is tried again', async () => {
  const runs = vi.fn<() => Promise<void>>().mockRejectedValueOnce(new Error('offline')).mockResolvedValue(undefined);
  @Injectable({ providedIn: 'root' })
  class FillNewColumn extends AppHook {
    readonly name = 'fill-new-column';
    readonly onceInALifetime = true;
    run = runs;
  }
  const hooks = app.get(ProcessHooksService);
  hooks.hookRegister.push(FillNewColumn);
  for (let start = 0; start < 3; start++) await hooks.process();
  expect(runs).toHaveBeenCalledTimes(2);
  expect(await app.storage.get('fill-new-column.ann')).not.toBeNull();
});
