import { UnsavedInput } from '../ui/unsaved/unsaved-input';
import { Router } from '@angular/router';
import { TranslateService } from '@ngx-translate/core';
import { of } from 'rxjs';
import { addSeconds, utcNow } from '../core/dates';
import { SyncType } from '../background/sync-info';
import { environment } from '../core/environment';
import { Events } from '../core/events';
import { Feedback } from '../core/feedback';
import { USER_KEY } from '../core/signed-in-user';
import { DatabaseService } from '../data/database.service';
import { User } from '../data/entities/accounts';
import { DirectOrder } from '../data/entities/orders';
import { Attachment } from '../data/entities/tasks';
import { StandardListItem } from '../data/entities/system';
import { Visit, VisitPlan, VisitPlanApprovalStatus, VisitStatus } from '../data/entities/visits';
import { toEntity } from '../data/entity-copy';
import { DeviceCamera } from '../platform/device-camera';
import { KeyValueStorage } from '../platform/key-value-storage';
import { Network } from '../platform/network';
import { SqlStore } from '../platform/sqlite/sql-store';
import { NodeSqlStore } from '../platform/sqlite/node-sql-store';
import type { TestNetwork } from '../platform/testing';
import { RestoredPictures } from '../services/device/restored-pictures.service';
import { storeRows } from '../services/testing';
import { UserService } from '../services/users/user.service';
import { VisitService } from '../services/visits/visit.service';
import { JobQueueService } from '../sync/job-queue/job-queue.service';
import { UtilityService } from '../ui/feedback/utility.service';
import { createEngine } from '../testing/engine';
import { AppConductor } from './app-conductor';
import { ItemTexts } from './item-texts';
import { autoSyncIsDue } from './auto-sync';

const ann = {
  uuid: 'ann',
  id: 7,
  username: 'ann',
  fullname: 'Ann Lee',
  permissions: { data: ['agenda_tarvik_sfa_app'] },
};

/** The device is offline, so that queued jobs can be looked at. */
async function startApp({
  user = ann as object | null,
  entries = {} as Record<string, unknown>,
  hasFile = true,
  mayBeginAnew = false,
  picture = '',
} = {}) {
  environment.apploggw.enabled = false;
  const overlay = { dismiss: vi.fn(async () => true) };
  const feedback = {
    presentI18nToast: vi.fn(),
    presentI18nLoadingP: vi.fn(async () => overlay),
    handleError: vi.fn(async (error: unknown) => error),
    confirm: vi.fn(async () => mayBeginAnew),
  };
  const router = { navigateByUrl: vi.fn(async () => true) };
  const translateService = { use: vi.fn(() => of({})) };
  const sqlStore = new NodeSqlStore();
  const engine = await createEngine({ version: 'sfa-1.0.0', sqlStore }, [
    { provide: Feedback, useValue: feedback },
    { provide: UtilityService, useValue: feedback },
    { provide: Router, useValue: router },
    { provide: DeviceCamera, useValue: { onRestored: (keep: (path: string) => unknown) => picture && keep(picture) } },
    { provide: TranslateService, useValue: translateService },
  ]);
  engine.get(DatabaseService).hasDatabase = async () => hasFile;
  const storage = engine.get(KeyValueStorage);
  const network = engine.get(Network) as TestNetwork;
  network.online = false;
  if (user) await storage.set(USER_KEY, user);
  for (const [key, value] of Object.entries(entries)) await storage.set(key, value);
  const conductor = engine.get(AppConductor);
  const queue = engine.get(JobQueueService);
  const jobs = async (label: string) => (await queue.findLocalP({})).filter(job => job.label === label);
  await conductor.initializeApp();
  return { ...engine, conductor, queue, jobs, storage, network, feedback, router, translateService, overlay };
}

const synced = { 'ann.synchronisation.latestSyncDate': '2026-01-01 08:00:00' };

afterEach(() => vi.restoreAllMocks());

test('without a stored user the login screen is shown', async () => {
  const { router, conductor } = await startApp({ user: null });
  expect(router.navigateByUrl).toHaveBeenCalledWith('/login');
  expect(conductor.menuItems()).toEqual([]);
});

test('a user who has synchronised before finds his data open, with nothing in the way', async () => {
  const { queue, jobs, feedback, conductor } = await startApp({ entries: synced });
  await vi.waitFor(() => expect(queue.hasStarted).toBe(true));
  expect(await jobs('normal_sync')).toEqual([]);
  expect(feedback.presentI18nLoadingP).not.toHaveBeenCalled();
  expect(conductor.menuItems().map(({ route }) => route)).toEqual(['/', '/sfa-quenta/agenda', '/settings']);
});

test('a picture for which the app was ended is kept at once', async () => {
  const { get } = await startApp({ entries: synced, picture: 'file:///data/a.jpg' });
  await vi.waitFor(async () => expect((await get(RestoredPictures).find())?.path).toBe('file:///data/a.jpg'));
});

test('after more than eight hours the next full sync starts by itself', async () => {
  environment.production = true;
  onTestFinished(() => void (environment.production = false));
  const { jobs } = await startApp({
    entries: { 'ann.synchronisation.latestSyncDate': addSeconds(utcNow(), -9 * 3600) },
  });
  await vi.waitFor(async () => expect(await jobs('normal_sync')).toHaveLength(1));
});

test('items of lists that no translation knows show as the back office has named them', async () => {
  const { get, queue } = await startApp({ entries: synced });
  await vi.waitFor(() => expect(queue.hasStarted).toBe(true));
  const nameOf = (key: string) => get(ItemTexts).handle({ key: `stdlistitems.towns.${key}` } as never);
  const items = ['Huế', '北京', '上海'].map(value => ({ uuid: value, type: 'Towns', value }));
  await storeRows({ get }, StandardListItem, items);
  get(Events).publish('standard-lists:stored');
  await vi.waitFor(() => expect(nameOf('hu')).toBe('Huế'));
  expect(nameOf('')).toBe('stdlistitems.towns.');
});

test('a database file that is gone takes with it what tells how much of the data is here', async () => {
  const dates = { 'ann.synchronisation.accounts.date': '2026-01-01 08:00:00', 'ann.specSynchronisation.date': 'x' };
  const { storage, jobs } = await startApp({
    entries: { ...synced, ...dates, 'ben.synchronisation.x': 1, '5.sales-rep-data': 'x' },
    hasFile: false,
  });
  await vi.waitFor(async () => expect(await jobs('normal_sync')).toHaveLength(1));
  expect((await storage.keys()).filter(key => /synchronisation|sales-rep-data/i.test(key))).toEqual([
    'ben.synchronisation.x',
  ]);
});

test('a new user gets one full sync, however often it is asked for', async () => {
  const { get, queue, jobs, overlay, conductor } = await startApp();
  await vi.waitFor(() => expect(queue.hasStarted).toBe(true));
  await vi.waitFor(() => expect(overlay.dismiss).toHaveBeenCalledOnce());
  get(Events).publish('sync:trigger');
  await conductor.sync();
  expect(await jobs('normal_sync')).toHaveLength(1);
  expect(conductor.lockSyncButton()).toBe(true);
});

test('a full sync can be asked for while a record goes up', async () => {
  const { get, queue, jobs, conductor } = await startApp({ entries: synced });
  await vi.waitFor(() => expect(queue.hasStarted).toBe(true));
  get(Events).publish('sync:started', { sync_type: SyncType.SINGLE_ENTITY });
  expect(conductor.lockSyncButton()).toBe(false);
  await conductor.sync(true);
  get(Events).publish('sync:finished', { sync_type: SyncType.SINGLE_ENTITY });
  expect([(await jobs('normal_sync')).length, conductor.lockSyncButton()]).toEqual([1, true]);
});

test('a full sync that a full disk does not take is not told as running, and can be asked for again', async () => {
  const { queue, jobs, feedback, conductor } = await startApp({ entries: synced });
  await vi.waitFor(() => expect(queue.hasStarted).toBe(true));
  const full = new Error('database or disk is full');
  vi.spyOn(queue, 'push').mockRejectedValueOnce(full);
  await conductor.sync(true);
  expect(feedback.handleError).toHaveBeenCalledExactlyOnceWith(full, 'sync');
  expect(feedback.presentI18nToast).not.toHaveBeenCalled();
  expect(conductor.lockSyncButton()).toBe(false);
  await conductor.sync(true);
  expect(await jobs('normal_sync')).toHaveLength(1);
});

test.each([
  ['opened', true],
  ['read any further', false],
])(
  'whose database cannot be %s may begin anew: he stays signed in, and his next sync is the first',
  async (_, atStart) => {
    const reload = vi.fn();
    vi.stubGlobal('location', { reload });
    onTestFinished(() => void vi.unstubAllGlobals());
    const damage = new Error('file is not a database');
    if (atStart) vi.spyOn(DatabaseService.prototype, 'openDatabase').mockRejectedValue(damage);
    const setAside = vi.spyOn(DatabaseService.prototype, 'setAside').mockResolvedValue();
    const { feedback, overlay, storage, get, queue } = await startApp({ entries: synced, mayBeginAnew: true });
    if (!atStart) {
      await vi.waitFor(() => expect(queue.hasStarted).toBe(true));
      get(Events).publish('database:damaged', damage);
    }
    await vi.waitFor(() => expect(reload).toHaveBeenCalledOnce());
    expect(feedback.confirm).toHaveBeenCalledExactlyOnceWith('message.dialog.beginAnew', null, true);
    expect(setAside).toHaveBeenCalledExactlyOnceWith('ann');
    expect((await storage.keys()).filter(key => key !== 'ann.settings.language')).toEqual([USER_KEY]);
    expect([get(DatabaseService).hasFailed(), overlay.dismiss.mock.calls.length]).toEqual([atStart, 0]);
  },
);

test('a database that can be opened again by the time of the answer is not put aside', async () => {
  const reload = vi.fn();
  vi.stubGlobal('location', { reload });
  onTestFinished(() => void vi.unstubAllGlobals());
  vi.spyOn(DatabaseService.prototype, 'openDatabase').mockRejectedValueOnce(new Error('held by another window'));
  const setAside = vi.spyOn(DatabaseService.prototype, 'setAside');
  const { storage } = await startApp({ entries: synced, mayBeginAnew: true });
  await vi.waitFor(() => expect(reload).toHaveBeenCalledOnce());
  expect(setAside).not.toHaveBeenCalled();
  expect(await storage.keys()).toContain('ann.synchronisation.latestSyncDate');
});

test('a sound database that another window goes on holding is not put aside', async () => {
  const held = new Error('held by another window');
  vi.spyOn(DatabaseService.prototype, 'openDatabase').mockRejectedValue(held);
  vi.spyOn(SqlStore.prototype, 'takeOver').mockRejectedValue(held);
  const setAside = vi.spyOn(DatabaseService.prototype, 'setAside').mockResolvedValue();
  const { feedback } = await startApp({ entries: synced, mayBeginAnew: true });
  await vi.waitFor(() => expect(feedback.handleError).toHaveBeenCalledWith(held, 'open-database'));
  expect(setAside).not.toHaveBeenCalled();
});

test('nobody is asked to begin anew because the disk is full', async () => {
  const full = new Error('database or disk is full');
  vi.spyOn(DatabaseService.prototype, 'openDatabase').mockRejectedValue(full);
  const { feedback, overlay } = await startApp();
  await vi.waitFor(() => expect(feedback.handleError).toHaveBeenCalledWith(full, 'open-database'));
  await vi.waitFor(() => expect(overlay.dismiss).toHaveBeenCalledOnce());
  expect(feedback.confirm).not.toHaveBeenCalled();
});

test('a manager sees his team as soon as a sync has brought it', async () => {
  const { get, queue, conductor } = await startApp({ entries: synced });
  await vi.waitFor(() => expect(queue.hasStarted).toBe(true));
  const teamPlans = () => conductor.menuItems().some(({ property }) => property === 'isManager');
  expect(teamPlans()).toBe(false);
  const member = { uuid: 'bob', username: 'bob', email: '', firstname: '', lastname: '', fullname: '', country_id: 1 };
  await get(UserService).upsertLocalP({ ...member, manager_id: ann.id } as User);
  get(Events).publish('sync:finished');
  await vi.waitFor(() => expect(teamPlans()).toBe(true));
});

test('a check for remote deletions goes on with its stored step, one job at a time', async () => {
  const { queue, jobs, conductor } = await startApp({ entries: { ...synced, 'ann.todelete.tmp': '3' } });
  await vi.waitFor(() => expect(queue.hasStarted).toBe(true));
  await conductor.continueDeletionCheck();
  await conductor.continueDeletionCheck();
  const queued = await jobs('fetch_remote_deleted_objects');
  expect(queued.map(job => job.payload_value)).toEqual([
    { event: 'removeRemoteDeletedObjectsLocaly', eventParams: { index: 3 } },
  ]);
});

test.each([
  ['checkOrdersInApproval', DirectOrder, {}, 'in_approve_orders_update'],
  ['checkReportsInApproval', Attachment, { type_id: 220040 }, 'in_approve_reports_update'],
] as const)(
  '%s asks for decisions once while offline, and only when one is awaited',
  async (check, type, more, name) => {
    const app = await startApp({ entries: synced });
    await vi.waitFor(() => expect(app.queue.hasStarted).toBe(true));
    await app.conductor[check]();
    expect(await app.jobs(name)).toEqual([]);
    await storeRows<object>(app, type, [{ uuid: 'a', approval_status_id: 590002, ...more }]);
    await app.conductor[check]();
    await app.conductor[check]();
    expect((await app.jobs(name)).map(job => job.payload_value.eventParams)).toEqual([{ uiFeedback: true }]);
  },
);

test('after a sync the drafts of an approved plan are planned and sent', async () => {
  const app = await startApp({ entries: synced });
  await vi.waitFor(() => expect(app.queue.hasStarted).toBe(true));
  await storeRows(app, VisitPlan, [{ uuid: 'plan', id: 3, approval_status_id: VisitPlanApprovalStatus.APPROVED }]);
  const draft = { visit_plan_id: 3, status_id: VisitStatus.DRAFT };
  await storeRows(app, Visit, [
    { uuid: 'a', ...draft },
    { uuid: 'b', ...draft, visit_plan_id: 4 },
  ]);
  app.get(Events).publish('sync:finished');
  const sent = async () => (await app.jobs('single_sync_visits')).map(job => job.payload_value.eventParams?.['uuid']);
  await vi.waitFor(async () => expect(await sent()).toEqual(['a']));
  expect(await app.get(VisitService).findOneLocalP({ uuid: 'a' })).toMatchObject({ status_id: VisitStatus.PLANNED });
});

test('only changes of the connection are told', async () => {
  const { feedback, network, conductor } = await startApp({ user: null });
  expect(feedback.presentI18nToast).not.toHaveBeenCalled();
  network.online = true;
  expect(conductor.hasInternetConnection()).toBe(true);
  expect(feedback.presentI18nToast.mock.calls).toEqual([['message.info.internet.hasConnection', undefined, false]]);
});

test('an expired sign-in is told once; work waits, and asking for a sync asks to sign in', async () => {
  const { get, queue, feedback, conductor, network } = await startApp({ entries: synced });
  await vi.waitFor(() => expect(queue.hasStarted).toBe(true));
  const whoAmI = vi.spyOn(get(UserService), 'remoteWhoAmIP').mockResolvedValueOnce(toEntity(User, ann));
  const refuse = () => get(Events).publish('request:unauthorized');
  refuse();
  await vi.waitFor(() => expect(whoAmI).toHaveBeenCalledOnce());
  expect(feedback.confirm).not.toHaveBeenCalled();

  whoAmI.mockRejectedValue({ status: 401 });
  await vi.waitFor(() => {
    refuse();
    expect(feedback.confirm).toHaveBeenCalledExactlyOnceWith('authentication.message.expired');
  });
  network.online = true;
  expect(queue.isPaused).toBe(true);

  const logout = vi.fn();
  get(Events).subscribe('logout:trigger', logout);
  feedback.confirm.mockResolvedValue(true);
  vi.spyOn(get(UnsavedInput), 'mayLeave').mockResolvedValueOnce(false);
  await conductor.sync();
  expect(logout).not.toHaveBeenCalled();
  await conductor.sync();
  expect(logout).toHaveBeenCalledOnce();
});

test('the old code of Chinese is replaced', async () => {
  const { storage, translateService } = await startApp({ entries: { ...synced, 'ann.settings.language': 'cn' } });
  await vi.waitFor(() => expect(translateService.use).toHaveBeenCalledWith('zh-cn'));
  expect(await storage.get('ann.settings.language')).toBe('zh-cn');
});

test.each([
  [null, false],
  ['2026-01-01 00:00:01', false],
  ['2026-01-01 00:00:00', true],
  ['2026-01-04 08:00:00', true],
])('at 08:00:00 a sync of %s starts the next one: %s', (latest, due) => {
  expect(autoSyncIsDue(latest, '2026-01-01 08:00:00')).toBe(due);
});
