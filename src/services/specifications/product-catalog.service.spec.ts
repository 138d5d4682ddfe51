import { mkdtempSync, rmSync } from 'node:fs';
import { tmpdir } from 'node:os';
import { join } from 'node:path';
import { demoData } from '../../../backend/testing';
import { Events } from '../../core/events';
import { Feedback } from '../../core/feedback';
import { BuildingPart } from '../../data/entities/catalog';
import { KeyValueStorage } from '../../platform/key-value-storage';
import { NodeSqlStore } from '../../platform/sqlite/node-sql-store';
import { startSignedIn } from '../testing';
import { startOfYesterday, toUnixTime } from './catalog-dates';
import { catalogTables } from './catalog-tables';
import { ProductCatalogService } from './product-catalog.service';

const DATE_KEY = 'ann.synchronisation.product-catalog.date';
const PERMISSION = 'specification_management_brisco_app';
const CREATED = '2020-01-01 00:00:00';

const part = (uuid: string, name: string) => ({
  uuid,
  name,
  code: uuid,
  is_new: true,
  created_at: CREATED,
  updated_at: CREATED,
});
const tables = [
  'building_part_painting_system building_part_pre_treatment building_part_section painting_systems',
  'painting_system_section pre_treatments section_groups sections painting_system_filters',
  'painting_system_filter_options paint_sys_paint_sys_filter_opt',
].flatMap(names => names.split(' '));

const folder = mkdtempSync(join(tmpdir(), 'catalog-test-'));
afterAll(() => rmSync(folder, { recursive: true }));
afterEach(() => void vi.useRealTimers());

async function start() {
  const catalog = {
    building_parts: [part('door', 'Door'), part('wall', 'Wall')],
    ...Object.fromEntries(tables.map(table => [table, []])),
  };
  const data = demoData({}, { catalog });
  data.resources['users'][0]['permissions'] = [PERMISSION];
  const overlay = { message: '', dismiss: vi.fn(async () => true) };
  const feedback = { presentI18nLoadingP: async () => overlay, presentErrorToast: vi.fn(async () => undefined) };
  const sqlStore = new NodeSqlStore(mkdtempSync(join(folder, 'user-')));
  const engine = await startSignedIn(data, { sqlStore }, [{ provide: Feedback, useValue: feedback }]);
  const { store, switches } = engine.backend;
  return {
    ...engine,
    service: engine.get(ProductCatalogService),
    storage: engine.get(KeyValueStorage),
    overlay,
    feedback,
    switches,
    /** As the server has it, with its own times. */
    change: (row: object) => store.put('catalog/building_parts', { ...part('', ''), ...row } as never),
    asked: () => switches.received('/catalog/changes/*').map(({ path, query }) => [path, query['since']]),
  };
}

test('the first sign-in downloads the catalogue, later syncs apply its changes', async () => {
  const { service, storage, overlay, change, asked, backend, get } = await start();
  const source = await service.getProductCatalogDatabase('ann');
  const parts = source.getRepository(BuildingPart);
  const names = async () => (await parts.find({ order: { uuid: 'ASC' } })).map(({ name }) => name);
  expect(await names()).toEqual(['Door', 'Wall']);
  expect(overlay.message).toMatch(/^authentication.message.info.downloadingPC\n(0|100)%$/);
  expect(overlay.dismiss).toHaveBeenCalled();
  expect(await storage.get(DATE_KEY)).toBe(startOfYesterday());

  const changed = new Date().toISOString().slice(0, 19).replace('T', ' ');
  change({ ...part('door', 'Front door'), updated_at: changed });
  change({ ...part('wall', 'Wall'), deleted_at: changed });
  change({ ...part('gone', 'Never here'), deleted_at: changed });
  for (let index = 0; index < 401; index++) change({ ...part(`x${index}`, 'Roof'), updated_at: changed });
  const messages: string[] = [];
  get(Events).subscribe('sync:model', ({ message }) => messages.push(message.split('.').at(-1)!));
  // What the server changes while the sync runs has to be asked for by the next one.
  const started = Date.parse('2030-01-01T00:00:00Z');
  vi.useFakeTimers({ now: started, toFake: ['Date'] });
  get(Events).subscribe('sync:model', () => vi.setSystemTime(Date.now() + 10_000));
  await service.synchroniseP();

  expect(messages).toEqual(['fetchRemote', 'updateLocal', 'done']);
  const feeds = Object.keys(catalogTables).map(table => `/catalog/changes/${table}`);
  expect(asked().map(([path]) => path)).toEqual(feeds);
  expect(await parts.count()).toBe(402);
  const door = await parts.findOneByOrFail({ uuid: 'door' });
  expect(door).toMatchObject({ name: 'Front door', updated_at: changed, synced_at: null, is_new: true });
  expect(await storage.get(DATE_KEY)).toBe(started / 1000);
  await source.destroy();
  await backend.close();
});

test('a failed download still opens a database and says so; the next sync brings the catalogue', async () => {
  const { service, storage, feedback, overlay, switches, backend } = await start();
  switches.fault({ path: '/catalog/export/sqlite', status: 503 });
  const source = await service.getProductCatalogDatabase('ann');
  expect(await source.getRepository(BuildingPart).count()).toBe(0);
  expect(overlay.dismiss).toHaveBeenCalled();
  expect(feedback.presentErrorToast).toHaveBeenCalledOnce();
  expect(await storage.get(DATE_KEY)).toBeNull();
  await service.synchroniseP();
  expect(await source.getRepository(BuildingPart).count()).toBe(2);
  await source.destroy();
  await backend.close();
});

test('a failed change feed keeps the date; a reset date asks from the beginning', async () => {
  const { service, storage, switches, asked, backend } = await start();
  const source = await service.getProductCatalogDatabase('ann');
  await storage.set(DATE_KEY, '2016-01-01 00:00:00');
  switches.fault({ path: '/catalog/changes/sections', status: 500 });
  await expect(service.synchroniseP(false)).rejects.toMatchObject({ status: 500 });
  expect(await storage.get(DATE_KEY)).toBe('2016-01-01 00:00:00');
  expect(asked()[0]).toEqual(['/catalog/changes/building_parts', '2016-01-01T00:00:00.000Z']);
  await source.destroy();
  await backend.close();
});

test('in the background the catalogue loads at most once an hour and never beside a sync', async () => {
  const { service, storage, get, openDatabase, backend } = await start();
  const events = get(Events);
  const load = vi.spyOn(service, 'synchroniseModel').mockResolvedValue();
  vi.useFakeTimers({ now: Date.parse('2024-03-05T10:00:00Z') });
  const source = await openDatabase('ann');
  const hourAgo = toUnixTime('2024-03-05 09:00:00');
  await storage.set(DATE_KEY, hourAgo + 120);
  await vi.advanceTimersByTimeAsync(60_000);
  expect(load).not.toHaveBeenCalled();

  events.publish('sync:started');
  await vi.advanceTimersByTimeAsync(540_000);
  expect(load).not.toHaveBeenCalled();
  events.publish('sync:finished');
  await vi.advanceTimersByTimeAsync(600_000);
  expect(load).toHaveBeenCalledTimes(12);
  await source.destroy();
  await backend.close();
});

test('a migration built into the release asks every table from its date once', async () => {
  const { service, storage, asked, backend } = await start();
  const source = await service.getProductCatalogDatabase('ann');
  service.migration = { name: 'colours', remote_migration_date: '2022-02-02 00:00:00', local_migration_date: '' };
  await service.setupMigration();
  await service.synchroniseP();
  expect(new Set(asked().map(([, since]) => since))).toEqual(new Set(['2022-02-02T00:00:00.000Z']));
  await storage.set(DATE_KEY, toUnixTime('2024-03-03 23:00:00'));
  await service.synchroniseP();
  expect(asked().at(-1)![1]).toBe('2024-03-03T23:00:00.000Z');
  await source.destroy();
  await backend.close();
});
