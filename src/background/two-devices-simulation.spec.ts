import { mkdtempSync, rmSync } from 'node:fs';
import { setImmediate } from 'node:timers/promises';
import { tmpdir } from 'node:os';
import { join } from 'node:path';
import type { Row } from '../../backend/demo/types';
import { type RunningBackend, startBackend } from '../../backend/server';
import { demoData } from '../../backend/testing';
import { environment, useBackEndsBelow } from '../core/environment';
import { isRefusal } from '../core/failure';
import { TOKEN_KEY } from '../core/signed-in-user';
import type { BaseModel } from '../data/base.model';
import { BusinessArea } from '../data/entities/accounts';
import { AttachmentType } from '../data/entities/tasks';
import { isMerged } from '../data/local-edits';
import { DeviceFiles } from '../platform/device-files';
import { HttpFailure, type HttpRequest, NativeHttpClient } from '../platform/http-client';
import { MemoryStorage } from '../platform/key-value-storage';
import { NodeSqlStore } from '../platform/sqlite/node-sql-store';
import { MemoryFiles } from '../platform/testing';
import { AttachmentUploadError } from '../services/attachments/attachment-upload';
import { VisitAttachmentService } from '../services/attachments/visit-attachment.service';
import { ProductCatalogService } from '../services/specifications/product-catalog.service';
import { AppStateService } from '../services/users/app-state.service';
import { AuthService } from '../services/users/auth.service';
import { JobQueueService } from '../sync/job-queue/job-queue.service';
import type { RemoteModelService } from '../sync/remote-model.service';
import { type Chance, randomOf, UnreliableHttp } from '../sync/testing';
import { anAccount } from '../testing/builders';
import { createEngine } from '../testing/engine';
import { simulatedTables } from '../testing/simulated-records';
import { SingleEntitySyncService, type SingleEntitySyncParams } from './single-entity-sync.service';
import { SyncService } from './sync.service';

/**
 * A user of the CRM edition works on two devices with full syncs and jobs, while the network fails, his sign-in expires,
 * records are refused and the app ends at any moment. Once all that is over, the server and both devices agree, and have
 * what he has entered. SIMULATION_RUNS sets the number of runs, SIMULATION_SEED repeats one as far as timing allows. A
 * seed that ever failed belongs in the list.
 */
const FAILED_ONCE = [5, 12];
const RUNS = Number(process.env['SIMULATION_RUNS'] ?? 3);
const START = Date.parse('2024-03-05T10:00:00Z');
const CLOCK_OFFSETS = [0, 5, -5, 0];
const PHOTOS = '/api/visits/*/attachments';
const PERMISSIONS = [
  'activities_brisco_app',
  'ordering_tarvik_brisco_app',
  'specification_management_brisco_app',
  'visit_planning_management_brisco_app',
  'visit_plan_approval_brisco_app',
];
const TABLES = Object.entries(simulatedTables);

type Values = Record<string, unknown>;

/** What became of a record: the latest text of each column on each device, and who has deleted it. */
interface Story {
  resource: string;
  /** As it was entered here. */
  made?: Values;
  texts: Map<string, Map<string, unknown>>;
  devices: Set<string>;
  isDeleted?: boolean;
  endsDeleted?: boolean;
}

let backend: RunningBackend;

beforeAll(async () => {
  const specifications = [1, 2].map(id => ({
    ...{ uuid: `specification-${id}`, id, owner_id: 1, project_id: 1 },
    ...{ is_open: 1, version: 2, name: '' },
  }));
  const accounts = [{ ...anAccount(), uuid: 'account', id: 1, owner_id: 1 }] as Row[];
  const data = demoData({ accounts, specifications });
  Object.assign(data.resources['users']![0], { permissions: PERMISSIONS, business_area: BusinessArea.COATINGS });
  backend = await startBackend({ data });
  useBackEndsBelow(backend.url);
  environment.apploggw.enabled = false;
});
afterAll(() => backend.close());
afterEach(() => {
  vi.useRealTimers();
  vi.restoreAllMocks();
});

class FaultyHttp extends UnreliableHttp {
  isExpired = false;

  constructor(
    private readonly random: Chance,
    work: () => Promise<void>,
  ) {
    super(probability => random(probability * 0.06), work, new Set());
  }

  override async send(request: HttpRequest) {
    if (!this.healthy && this.isExpired) throw new HttpFailure(401, 'expired', request.url);
    const isRefused = !this.healthy && request.method === 'PATCH' && this.random(0.04);
    if (isRefused) throw new HttpFailure(422, 'refused', request.url);
    return super.send(request);
  }
}

class Device {
  readonly folder = mkdtempSync(join(tmpdir(), 'device-'));
  readonly storage = new MemoryStorage();
  readonly files = new MemoryFiles();
  http: FaultyHttp;
  engine: Awaited<ReturnType<typeof createEngine>>;

  constructor(readonly name: string) {}

  get queue(): JobQueueService {
    return this.engine.get(JobQueueService);
  }

  tableOf(resource: string): RemoteModelService<BaseModel> {
    return this.engine.get(simulatedTables[resource].service) as RemoteModelService<BaseModel>;
  }

  findLive(resource: string): Promise<BaseModel[]> {
    return this.tableOf(resource).findLocalP({ deleted_at: null });
  }

  /** As it starts after its last end. */
  async start(random: Chance, work: () => Promise<void>): Promise<void> {
    this.http = new FaultyHttp(random, work);
    this.http.healthy = true;
    const options = { sqlStore: new NodeSqlStore(this.folder), storage: this.storage };
    this.engine = await createEngine(options, [
      { provide: NativeHttpClient, useValue: this.http },
      { provide: DeviceFiles, useValue: this.files },
    ]);
    if (!(await this.storage.get(TOKEN_KEY))) await this.engine.get(AuthService).login('ann', 'demo1234');
    await this.engine.get(AppStateService).setAppAndDeviceInfo();
    vi.spyOn(this.engine.get(ProductCatalogService), 'synchroniseP').mockResolvedValue(undefined);
    await this.engine.openDatabase('ann');
    this.http.healthy = false;
  }

  async synchronise(): Promise<void> {
    const repository = this.queue.getRepository();
    for (const { uuid } of await repository.find({ order: { created_at: 'ASC' } })) {
      const job = await repository.findOneBy({ uuid });
      const params = job?.payload_value.eventParams as unknown as SingleEntitySyncParams;
      try {
        if (job) await this.engine.get(SingleEntitySyncService).singleEntitySync(params);
      } catch (error) {
        // The queue gives such a job up.
        if (!isRefusal(error)) throw error;
      }
      await repository.delete(uuid);
    }
    await this.engine.get(SyncService).synchroniseP();
  }

  /** Only an edit brings what was refused to the server. */
  async editRefused(): Promise<void> {
    for (const [resource] of TABLES) {
      const table = this.tableOf(resource);
      for (const row of (await table.findLocalP({})).filter(row => row.needsSync())) {
        if (row.deleted_at) await table.softDeleteLocalP(row);
        else await table.updateLocal(row.uuid, {});
      }
    }
  }
}

class Simulation {
  private readonly random: () => number;
  private readonly chance: Chance = probability => this.random() < probability;
  private readonly devices = [new Device('tablet'), new Device('phone')];
  private readonly stories = new Map<string, Story>();
  /** Names of files with their visits. */
  private readonly photos = new Map<string, string>();
  private readonly clockOffset: number;
  private isInRequest = false;
  private count = 0;

  constructor(seed: number) {
    this.random = randomOf(seed);
    this.clockOffset = CLOCK_OFFSETS[seed % CLOCK_OFFSETS.length] * 1000;
  }

  async run(): Promise<void> {
    vi.useFakeTimers({ toFake: ['Date'], now: START });
    vi.spyOn(crypto, 'randomUUID').mockImplementation(() => `${Math.floor(this.random() * 1e8)}-0-0-0-${++this.count}`);
    backend.switches.reset();
    backend.switches.clockOffset(this.clockOffset);
    for (const device of this.devices) {
      await this.start(device);
      device.http.healthy = true;
      await device.synchronise();
      device.http.healthy = false;
    }
    for (let step = 0; step < 70; step++) await this.step();
    await this.settle();
    await this.check();
    for (const { folder } of this.devices) rmSync(folder, { recursive: true });
  }

  private start(device: Device): Promise<void> {
    return device.start(this.chance, async () => {
      if (this.isInRequest) return;
      this.isInRequest = true;
      this.tick(2);
      await this.work(device);
      this.isInRequest = false;
    });
  }

  private tick(seconds: number): void {
    vi.setSystemTime(Date.now() + Math.floor(this.random() * seconds) * 1000);
  }

  private pick<T>(list: T[]): T {
    return list[Math.floor(this.random() * list.length)];
  }

  private async step(): Promise<void> {
    this.tick(4);
    const device = this.pick(this.devices);
    const action = this.random();
    if (action < 0.72) return this.work(device);
    if (this.chance(0.2)) backend.switches.fault({ path: PHOTOS, method: 'POST', loseAnswer: true });
    device.http.isExpired = this.chance(0.08);
    const running = device.synchronise().catch(error => {
      if (!(error instanceof HttpFailure || error instanceof AttachmentUploadError)) throw error;
    });
    const ends = action < 0.76;
    for (let turns = ends ? this.random() * 60 : 0; turns > 0; turns--) await setImmediate();
    if (ends) device.http.dead = true;
    await running;
    device.http.isExpired = false;
    if (ends) await this.start(device);
  }

  private async work(device: Device): Promise<void> {
    if (this.chance(0.12)) return this.photograph(device);
    const [resource, { columns, create, canDelete }] = this.pick(TABLES);
    const rows = await device.findLive(resource);
    if (create && (rows.length < 2 || this.chance(0.15))) return this.create(device, resource);
    if (!rows.length) return;
    const row = this.pick(rows);
    if (canDelete && this.chance(0.15)) return this.delete(device, resource, row);
    const column = this.pick(columns);
    const value = this.newValue(device, column);
    const table = device.tableOf(resource);
    // Some pages queue an upload, others leave it to the next full sync.
    if (this.chance(0.4)) await device.queue.together(step => step.update(table, row.uuid, { [column]: value }));
    else await table.updateLocal(row.uuid, { [column]: value });
    this.note(device, resource, row.uuid, column, value);
  }

  private newValue({ name }: Device, column: string): unknown {
    const number = ++this.count;
    return ['quantity', 'owner_id'].includes(column) ? number : `${name} ${number}`;
  }

  private async create(device: Device, resource: string): Promise<void> {
    const { columns, parent, create } = simulatedTables[resource];
    const parents = parent ? await device.findLive(parent[0]) : [];
    if (parent && !parents.length) return;
    const table = device.tableOf(resource);
    const { columns: all } = table.getEntityManager().connection.getMetadata(table.modelType);
    const required = all.filter(({ isNullable, isPrimary }) => !isNullable && !isPrimary);
    const empty = required.map(({ propertyName, type }) => [propertyName, type === 'text' ? '' : 0]);
    const value = this.newValue(device, columns[0]);
    const row = { ...Object.fromEntries(empty), ...create!(this.pick(parents)), [columns[0]]: value };
    const { uuid } = this.chance(0.4)
      ? ((await device.queue.together(step => step.create(table, row))) as BaseModel)
      : ((await table.upsertLocalP(row)) as BaseModel);
    this.note(device, resource, uuid, columns[0], value);
    this.stories.get(uuid)!.made = row;
  }

  private async delete(device: Device, resource: string, row: BaseModel): Promise<void> {
    const table = device.tableOf(resource);
    if (this.chance(0.4)) await device.queue.together(step => step.remove(table, row));
    else await table.deleteP(row);
    const story = this.storyOf(device, resource, row.uuid);
    story.isDeleted = story.endsDeleted = true;
    const other = this.devices.find(each => each !== device)!;
    for (const [uuid, below] of this.findBelow(row.uuid)) {
      below.texts.clear();
      // A building part comes back alone, and nothing comes back that only this device had.
      const isAlone = !isMerged(table.getTableName());
      if (isAlone || !(await other.tableOf(below.resource).findOneLocalP({ uuid }))) below.isDeleted = true;
    }
  }

  private findBelow(parent: string): [string, Story][] {
    return [...this.stories].filter(([, { resource, made }]) => {
      const link = simulatedTables[resource].parent?.[1];
      return link && made?.[link] === parent;
    });
  }

  private storyOf({ name }: Device, resource: string, uuid: string): Story {
    const story = this.stories.get(uuid) ?? { resource, texts: new Map(), devices: new Set<string>() };
    this.stories.set(uuid, story);
    story.devices.add(name);
    return story;
  }

  private note(device: Device, resource: string, uuid: string, column: string, value: unknown): void {
    const story = this.storyOf(device, resource, uuid);
    story.endsDeleted = false;
    story.texts.set(column, (story.texts.get(column) ?? new Map()).set(device.name, value));
  }

  private async photograph(device: Device): Promise<void> {
    const photos = device.engine.get(VisitAttachmentService);
    const known = (await photos.findLocalP({ type_id: AttachmentType.PHOTO, deleted_at: null })).filter(
      ({ file_path }) => this.photos.has(file_path!),
    );
    if (known.length && this.chance(0.3)) {
      const photo = this.pick(known);
      this.photos.delete(photo.file_path!);
      return device.queue.remove(photos, photo);
    }
    const visits = await device.findLive('visits');
    if (!visits.length) return;
    const file_path = `photo-${++this.count}.png`;
    const { uuid } = this.pick(visits);
    await device.files.write(`file:///data/${file_path}`, new Blob([file_path]));
    const photo = { type_id: AttachmentType.PHOTO, related_model_uuid: uuid, file_path };
    if (this.chance(0.5)) await device.queue.create(photos, photo);
    else await photos.upsertLocalP(photo);
    this.photos.set(file_path, uuid);
  }

  private async settle(): Promise<void> {
    backend.switches.clear();
    backend.switches.clockOffset(this.clockOffset);
    for (const device of this.devices) {
      device.http.healthy = true;
      vi.setSystemTime(Date.now() + 2000);
      await device.editRefused();
    }
    for (let round = 0; round < 3; round++) {
      for (const device of this.devices) {
        vi.setSystemTime(Date.now() + 3000);
        await device.synchronise();
      }
    }
  }

  private async check(): Promise<void> {
    const problems = [...this.findLost(), ...this.findWrongPhotos()];
    for (const device of this.devices) problems.push(...(await this.findDifferences(device)));
    const before = backend.switches.received().length;
    for (const device of this.devices) await device.synchronise();
    // A photo whose visit is gone is tried again, should the visit come back.
    const sent = backend.switches.received().slice(before);
    const again = sent.filter(({ method, status }) => method !== 'GET' && status !== 404);
    expect([...problems, ...again.map(({ method, path }) => `sent again: ${method} ${path}`)]).toEqual([]);
  }

  private findLost(): string[] {
    const problems: string[] = [];
    for (const [uuid, { resource, made, texts, devices, isDeleted, endsDeleted }] of this.stories) {
      const row = backend.store.get(resource, uuid);
      const isLive = !!row && !row.deleted_at;
      const name = `${resource} ${uuid}`;
      if (!isLive && !isDeleted && !this.isBelowDeleted(resource, row ?? made!)) problems.push(`lost: ${name}`);
      // Work on what belongs to it brings it back.
      const users = new Set([...devices, ...this.findBelow(uuid).flatMap(([, below]) => [...below.devices])]);
      if (isLive && endsDeleted && users.size === 1) problems.push(`not deleted: ${name}`);
      // Of the other tables whole rows travel.
      const keepsBoth = devices.size === 1 || isMerged(this.devices[0].tableOf(resource).getTableName());
      if (!isLive || isDeleted || !keepsBoth || this.isBelowDeleted(resource, row)) continue;
      for (const [column, values] of texts) {
        // The server dates a change when it arrives, so either device's last one may have won.
        const lines = String(row[column]).split('\n');
        const isKept = [...values.values()].some(value => lines.includes(String(value)));
        if (!isKept || new Set(lines).size < lines.length) problems.push(`${name}: ${column} is ${row[column]}`);
      }
    }
    return problems;
  }

  /** What belongs to a deleted record means nothing to either side. */
  private isBelowDeleted(resource: string, row: Values): boolean {
    const [parents, link] = simulatedTables[resource].parent ?? [];
    if (!parents) return false;
    const key = link!.endsWith('_uuid') ? 'uuid' : 'id';
    const parent = backend.store.rows(parents).find(each => each[key] === row[link!]);
    return !parent || !!parent.deleted_at || this.isBelowDeleted(parents, parent);
  }

  private findWrongPhotos(): string[] {
    const files = backend.store.rows('attachments').filter(({ deleted_at }) => !deleted_at);
    const onServer = files.map(row => String(row['path'])).sort();
    // Those of a deleted visit may have gone up before.
    const isGone = (visit: string) =>
      !!(backend.store.get('visits', visit)?.deleted_at ?? !backend.store.get('visits', visit));
    const expected = [...this.photos].filter(([name, visit]) => !isGone(visit) || onServer.includes(name));
    const names = expected.map(([name]) => name).sort();
    return String(names) === String(onServer) ? [] : [`photos: ${onServer}, not ${names}`];
  }

  private async findDifferences(device: Device): Promise<string[]> {
    const problems: string[] = [];
    for (const [resource, { columns }] of TABLES) {
      const textsOf = (rows: object[]) =>
        (rows as Values[])
          .filter(row => !this.isBelowDeleted(resource, row))
          .map(row => [row['uuid'], ...columns.map(name => row[name] || '')].join())
          .sort();
      const onServer = textsOf(backend.store.rows(resource).filter(({ deleted_at }) => !deleted_at));
      const here = textsOf(await device.findLive(resource));
      const differing = [
        ...here.filter(text => !onServer.includes(text)),
        ...onServer.filter(text => !here.includes(text)),
      ];
      problems.push(...differing.map(text => `${device.name} and server differ: ${resource} ${text}`));
    }
    return problems;
  }
}

const seeds = process.env['SIMULATION_SEED']
  ? [Number(process.env['SIMULATION_SEED'])]
  : Array.from({ length: RUNS }, (_, index) => index + 1);

test.each([...new Set([...FAILED_ONCE, ...seeds])])(
  'seed %i: both devices and the server agree in the end',
  seed => new Simulation(seed).run(),
  120_000,
);
