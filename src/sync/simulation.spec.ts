import { mkdtempSync, rmSync } from 'node:fs';
import { tmpdir } from 'node:os';
import { join } from 'node:path';
import type { DataSource } from 'typeorm';
import { vi } from 'vitest';
import type { Row } from '../../backend/demo/types';
import { type RunningBackend, startBackend } from '../../backend/server';
import { demoData } from '../../backend/testing';
import { utcNow } from '../core/dates';
import { environment, useBackEndsBelow } from '../core/environment';
import { TOKEN_KEY, USER_KEY } from '../core/signed-in-user';
import type { BaseModel } from '../data/base.model';
import { Account } from '../data/entities/accounts';
import { QueueJob } from '../data/entities/system';
import { CalendarEvent, Visit } from '../data/entities/visits';
import { writeRecords } from '../data/record-writer';
import type { RemoteFindParams } from '../data/remote-params';
import { isHidden } from '../data/row-stamps';
import { HttpFailure, NativeHttpClient } from '../platform/http-client';
import { MemoryStorage } from '../platform/key-value-storage';
import { NodeSqlStore } from '../platform/sqlite/node-sql-store';
import { anAccount } from '../testing/builders';
import { createEngine } from '../testing/engine';
import { RemoteModelService } from './remote-model.service';
import { all, any, changedSince, from, isIn, notEqual } from './remote-queries';
import { RunningSync } from './running-sync';
import { type Chance, randomOf, UnreliableHttp } from './testing';

/**
 * A device and a colleague change the same rows while the network fails in every way it can. Whatever happened, once
 * the network holds the two must agree, an idle sync must send nothing, and the later change must have won.
 * With "visits" each column has a winner of its own, both also delete and restore, each visit has events that the server
 * must link to it, and the lists are too long for one page and one request.
 * SIMULATION_RUNS sets the number of runs, SIMULATION_SEED repeats one. A seed that ever failed belongs in the list.
 */
const FAILED_ONCE: Case[] = [
  ['two-way', 'visits', 136717584, 0],
  ['two-way', 'accounts', 886536058, 0],
  ['one-way', 'accounts', 605167097, 0],
  ['two-way', 'accounts', 497048111, 0],
  ['one-way', 'accounts', 883745813, -3600],
  ['two-way', 'accounts', 883745813, -3600],
  ['two-way', 'accounts', 749715123, 3600],
  ['two-way', 'accounts', 962594606, 10],
  ['two-way', 'visits', 571894086, 0],
  ['one-way', 'visits', 946050358, -10],
  ['one-way', 'visits', 87469721, -3600],
  ['one-way', 'visits', 44521795, 0],
  ['one-way', 'visits', 260410014, 0],
  ['one-way', 'visits', 10399594, -10],
  ['two-way', 'visits', 216937674, 0],
  ['two-way', 'visits', 494510196, 0],
  ['two-way', 'visits', 721261318, -10],
  ['two-way', 'visits', 859616358, 0],
];
/** Seconds by which the server's clock is ahead of the device's. */
const CLOCK_OFFSETS = [0, 0, 10, 3600, -10, -3600];
const RUNS = Number(process.env['SIMULATION_RUNS'] ?? 40);
const START = Date.parse('2024-03-05T10:00:00Z');

type Mode = 'two-way' | 'one-way';
type Records = 'accounts' | 'visits';
type Case = [Mode, Records, seed: number, clockOffset: number];

interface Change {
  time: number;
  column: string;
  /** null: deleted. */
  name: string | null;
  by: 'device' | 'server';
}

interface Table {
  resource: string;
  /** What both sides change. New records have a text in the first one. */
  columns: string[];
  service: RemoteModelService<BaseModel>;
}

class AccountService extends RemoteModelService<Account> {
  modelType = Account;
  tableAlias = 'account';
  modelApiPath = 'accounts';
  override modelStorageKey = 'accounts';
}

class VisitService extends RemoteModelService<Visit> {
  modelType = Visit;
  tableAlias = 'visit';
  modelApiPath = 'visits';
  override modelStorageKey = 'visits';

  override getRemoteParams(since: string): RemoteFindParams {
    return { query: all(listed, changedSince(since)), limit: 30 };
  }
}

class EventService extends RemoteModelService<CalendarEvent> {
  modelType = CalendarEvent;
  tableAlias = 'event';
  modelApiPath = 'calendar-events';
  override modelStorageKey = 'events';
  override copyBackFields = ['id', 'eventable_id'];

  override async getRemoteParams(since: string): Promise<RemoteFindParams> {
    const visits: { id: number }[] = await this.connection.query('SELECT id FROM visits WHERE id IS NOT NULL');
    const ids = visits.map(({ id }) => id);
    // A visit that was restored, or got its id late, brings its older events along.
    const changed = any(...changedSince(since).rules, from('visit.updated_at', since));
    return { query: all(isIn('eventable_id', 'integer', ids), changed), limit: 30 };
  }
}

/** Who gets a visit takes it off the list of this device's user, where it lives on. */
const SOMEBODY_ELSE = 3;
const listed = notEqual('owner_id', 'integer', SOMEBODY_ELSE);

/** Visits that nobody touches make the lists long. */
const OTHER_VISITS = Array.from({ length: 55 }, (_, index) => ({
  uuid: `other-${index}`,
  location: 'elsewhere',
  owner_id: 1,
}));

let backend: RunningBackend;

beforeAll(async () => {
  backend = await startBackend({ data: demoData({}) });
  useBackEndsBelow(backend.url);
  environment.apploggw.enabled = false;
});
afterAll(() => backend.close());
afterEach(() => {
  vi.useRealTimers();
  vi.restoreAllMocks();
});

async function signIn(username: string): Promise<string> {
  const url = `${environment.auth.baseUrl}/auth/login`;
  const body = JSON.stringify({ username, password: 'demo1234' });
  const response = await fetch(url, { method: 'POST', headers: { 'Content-Type': 'application/json' }, body });
  return (await response.json())['varnhold-jwt'];
}

const isTouched = ({ uuid }: { uuid: string }) => !uuid.startsWith('other-');
const isLive = (row: Partial<Row> | undefined) => !!row && !row.deleted_at && row.owner_id !== SOMEBODY_ELSE;

/** A deletion counts unless the record came back by a change of another column: then it has its old text. */
const changesOf = (changes: Change[], column: string, margin: number): Change[] => {
  const isBack = (time: number) => (later: Change) =>
    !!later.name && later.column !== column && later.time > time + margin;
  return changes.filter(({ name, time, ...change }) => (name ? change.column === column : !changes.some(isBack(time))));
};

/** The texts of the latest changes; which of two close ones was later is uncertain. */
const winnersOf = (changes: Change[], margin: number): Change['name'][] => {
  const latest = Math.max(...changes.map(({ time }) => time));
  return changes.filter(({ time }) => time >= latest - margin).map(({ name }) => name);
};

const latestOnServer = (changes: Change[]): number =>
  Math.max(0, ...changes.filter(({ by }) => by === 'server').map(({ time }) => time));

/** Notes hold the texts of both. */
const linesOf = (text: unknown): unknown[] => (typeof text === 'string' ? text.split('\n') : [text]);

class Simulation {
  private readonly random: () => number;
  private readonly chance: Chance = probability => this.random() < probability;
  private readonly folder = mkdtempSync(join(tmpdir(), 'simulation-'));
  private readonly storage = new MemoryStorage();
  private readonly changes = new Map<string, Change[]>();
  private readonly raced = new Set<string>();
  private readonly unanswered = new Set<string>();
  private colleague: Record<string, string>;
  private http: UnreliableHttp;
  private runningSync: RunningSync;
  private tables: Table[] = [];
  private inRequest = false;
  private copies = new Map<string, BaseModel[]>();
  private count = 0;

  constructor(
    private readonly mode: Mode,
    private readonly records: Records,
    seed: number,
    private readonly clockOffset: number,
  ) {
    this.random = randomOf(seed);
  }

  async run(): Promise<void> {
    vi.useFakeTimers({ toFake: ['Date'], now: START });
    vi.spyOn(crypto, 'randomUUID').mockImplementation(() => `${Math.floor(this.random() * 1e8)}-0-0-0-${++this.count}`);
    backend.switches.reset();
    backend.switches.clockOffset(this.clockOffset * 1000);
    if (this.hasMore) backend.switches.put({ resource: 'visits', rows: OTHER_VISITS });
    this.colleague = { 'Content-Type': 'application/json', Authorization: `Bearer ${await signIn('ben')}` };
    await this.storage.set(TOKEN_KEY, { access_token: await signIn('ann'), token_type: 'Bearer' });
    await this.storage.set(USER_KEY, { username: 'ann', id: 1 });
    await this.start();
    for (let step = 0; step < 30; step++) await this.step();
    await this.settle();
    await this.check();
    rmSync(this.folder, { recursive: true });
  }

  private async start(): Promise<void> {
    this.http = new UnreliableHttp(this.chance, () => this.whileRequestRuns(), this.unanswered);
    const options = { sqlStore: new NodeSqlStore(this.folder), storage: this.storage };
    const engine = await createEngine(options, [{ provide: NativeHttpClient, useValue: this.http }]);
    await engine.openDatabase('ann');
    this.runningSync = engine.get(RunningSync);
    const table = <T extends BaseModel>(type: new () => RemoteModelService<T>, ...columns: string[]): Table => {
      const service = engine.run(() => new type()) as unknown as RemoteModelService<BaseModel>;
      return { resource: service.modelApiPath, columns, service };
    };
    this.tables = this.hasMore
      ? [table(VisitService, 'location', 'visit_notes'), table(EventService, 'location', 'subject')]
      : [table(AccountService, 'name')];
  }

  private get hasMore(): boolean {
    return this.records === 'visits';
  }

  /** Which of two changes was the later one is certain only beyond this time. */
  private get skew(): number {
    return Math.abs(this.clockOffset) * 1000;
  }

  /** To a device whose clock is behind, its own change looks like a colleague's later one when the answer was lost. */
  private looksForeign(uuid: string): boolean {
    return this.clockOffset > 0 && this.mode === 'two-way' && this.unanswered.has(uuid);
  }

  private tick(): void {
    vi.setSystemTime(Date.now() + Math.floor(this.random() * 3) * 1000);
  }

  private pick<T>(list: T[]): T {
    return list[Math.floor(this.random() * list.length)];
  }

  private pickTable(): Table {
    return this.hasMore ? this.pick(this.tables) : this.tables[0];
  }

  private note(by: Change['by'], uuid: string, name: string | null, column = ''): void {
    this.changes.set(uuid, [...(this.changes.get(uuid) ?? []), { time: Date.now(), column, name, by }]);
    if (this.inRequest) this.raced.add(uuid);
  }

  private async step(): Promise<void> {
    this.tick();
    const action = this.random();
    if (action < 0.35) await this.editOnDevice();
    else if (action < 0.55) await this.editOnServer();
    else if (action < 0.6) await this.restart();
    else if (action < 0.65 && this.hasMore) await this.unlessFailed(this.hideUnlisted());
    else await this.unlessFailed(this.syncOnce());
  }

  private async whileRequestRuns(): Promise<void> {
    this.inRequest = true;
    this.tick();
    if (this.chance(0.7)) await this.editOnDevice();
    else await this.editOnServer();
    this.tick();
    this.inRequest = false;
  }

  private async editOnDevice(): Promise<void> {
    const { service, columns, resource } = this.pickTable();
    const name = `device ${++this.count}`;
    const rows = (await service.findLocalP(this.hasMore ? {} : undefined)).filter(isTouched);
    // Pages store the copy they have held for a while.
    const held = this.chance(0.5) ? (this.copies.get(resource) ?? []) : rows;
    this.copies.set(resource, rows);
    if (held.length < 3 && this.chance(0.5)) {
      const record = await this.newRecord(resource, name);
      if (!record) return;
      const { uuid } = await service.upsertLocalP(record);
      this.note('device', uuid, name, columns[0]);
      await this.queue(resource, uuid);
      return;
    }
    const row = held.length ? this.pick(held) : undefined;
    const stored = row && (await service.findOneLocalP({ uuid: row.uuid }));
    if (!stored || isHidden(stored)) return;
    if (stored.deleted_at && !(this.hasMore && (this.inRequest || this.chance(0.5)))) return;
    const deletes = !stored.deleted_at && this.chance(0.15);
    if (deletes) await this.deleteOnDevice(resource, row);
    else {
      const column = this.pick(columns);
      // A whole row would take back what others have changed in it.
      const stale = this.hasMore ? { uuid: row.uuid } : row;
      await service.upsertLocalP({ ...stale, deleted_at: null, [column]: name });
      this.note('device', row.uuid, name, column);
      await this.queue(resource, row.uuid);
    }
  }

  /** An event needs a visit. */
  private async newRecord(resource: string, name: string): Promise<object | null> {
    if (resource === 'accounts') return anAccount({ name });
    if (resource === 'visits') return { location: name };
    const visits = (await this.tables[0].service.findLocalP()).filter(isTouched);
    return visits.length ? { location: name, eventable_uuid: this.pick(visits).uuid } : null;
  }

  /** The events go with their visit. */
  private async deleteOnDevice(resource: string, row: BaseModel): Promise<void> {
    const events = resource === 'visits' ? await this.tables[1].service.findLocalP({ eventable_uuid: row.uuid }) : [];
    const table = this.tables.find(other => other.resource === resource)!;
    await table.service.deleteP(row);
    this.note('device', row.uuid, null);
    await this.queue(resource, row.uuid);
    for (const event of events.filter(({ deleted_at }) => !deleted_at)) {
      await this.deleteOnDevice('calendar-events', event);
    }
  }

  private async editOnServer(): Promise<void> {
    const { resource, columns } = this.pickTable();
    const restores = this.hasMore && this.chance(0.1);
    const known = backend.store.rows(resource).filter(row => isTouched(row) && (restores || isLive(row)));
    const create = known.length < 3;
    const uuid = create ? `server-${++this.count}` : this.pick(known).uuid;
    const name = `server ${++this.count}`;
    if (!create && this.hasMore && this.chance(0.15)) return this.takeFromDevice(resource, uuid);
    const made = create && this.hasMore ? this.newOnServer(resource) : anAccount({ uuid });
    if (!made) return;
    const empty = this.hasMore ? Object.fromEntries(columns.map(each => [each, null])) : {};
    const column = create ? columns[0] : this.pick(columns);
    await this.ask(
      'PATCH',
      `${resource}/${uuid}`,
      create ? { ...made, ...empty, [column]: name } : { ...(restores && { owner_id: 2 }), [column]: name },
    );
    this.note('server', uuid, name, column);
  }

  private newOnServer(resource: string): object | null {
    if (resource === 'visits') return {};
    const visits = backend.store.rows('visits').filter(row => isTouched(row) && isLive(row));
    return visits.length ? { eventable_uuid: this.pick(visits).uuid } : null;
  }

  private async takeFromDevice(resource: string, uuid: string): Promise<void> {
    if (!isLive(backend.store.get(resource, uuid))) return;
    const handsOver = resource === 'visits' && this.chance(0.5);
    const content = handsOver ? { owner_id: SOMEBODY_ELSE } : undefined;
    await this.ask(handsOver ? 'PATCH' : 'DELETE', `${resource}/${uuid}`, content);
    this.note('server', uuid, null);
  }

  private async ask(method: string, path: string, content?: object): Promise<void> {
    const body = content && JSON.stringify(content);
    const url = `${environment.api.baseUrl}/api/${path}`;
    const response = await fetch(url, { method, headers: this.colleague, body });
    // Several requests run at once, and during each a colleague may delete the same record.
    const isGone = method === 'DELETE' && response.status === 422;
    expect(response.ok || isGone).toBe(true);
  }

  /** The one-way edition sends a change by a job of its own. */
  private async queue(resource: string, uuid: string): Promise<void> {
    if (this.mode === 'two-way') return;
    const payload = JSON.stringify({ event: 'singleEntitySync', eventParams: { table: resource, uuid } });
    const job = Object.assign(new QueueJob(), { name: `single_sync_${resource}`, payload });
    await writeRecords(this.connection, QueueJob, [job]);
  }

  private get connection(): DataSource {
    return this.tables[0].service.getEntityManager().connection;
  }

  private async runJobs(): Promise<void> {
    const repository = this.connection.getRepository(QueueJob);
    for (const job of await repository.find()) {
      const { table, uuid } = job.payload_value.eventParams!;
      const { service } = this.tables.find(({ resource }) => resource === table)!;
      const model = await service.findOneLocalP({ uuid });
      if (model) await service.singleEntitySync(model);
      if (table === 'calendar-events' && model) await this.sendVisitOf(model as unknown as CalendarEvent);
      if (table === 'visits' && model) await this.sendEventsOf(model);
      await repository.delete(job.uuid);
    }
  }

  /** As the app's job for a visit does. */
  private async sendEventsOf({ uuid }: BaseModel): Promise<void> {
    const events = this.tables.find(({ resource }) => resource === 'calendar-events')!.service;
    for (const event of await events.findLocalP({ eventable_uuid: uuid })) await events.singleEntitySync(event);
  }

  /** Deleted elsewhere, it comes back with its event. */
  private async sendVisitOf({ eventable_uuid: uuid }: CalendarEvent): Promise<void> {
    const [visits, events] = ['visits', 'calendar-events'].map(
      name => this.tables.find(({ resource }) => resource === name)!.service,
    );
    const visit = await visits.findOneLocalP({ uuid, deleted_at: null });
    if (!visit?.id || !visit.needsSync()) return;
    await visits.singleEntitySync(visit);
    for (const event of await events.findLocalP({ eventable_uuid: uuid })) await events.singleEntitySync(event);
  }

  private async syncOnce(): Promise<void> {
    this.runningSync.startedAt = utcNow();
    for (const { service } of this.tables) {
      await (this.mode === 'two-way' ? service.synchroniseP() : service.synchroniseOneWayP());
    }
    if (this.mode === 'one-way') await this.runJobs();
  }

  /** A download does not tell what was deleted or handed over. */
  private async hideUnlisted(): Promise<void> {
    for (const { service } of this.tables) await service.removeRemoteDeletedLocalData(undefined, listed);
  }

  private async unlessFailed(work: Promise<void>): Promise<void> {
    await work.catch(error => expect(error).toBeInstanceOf(HttpFailure));
  }

  private async restart(): Promise<void> {
    const running = this.unlessFailed(this.syncOnce());
    this.http.dead = true;
    await running;
    await this.start();
  }

  private async settle(): Promise<void> {
    this.http.healthy = true;
    for (let round = 0; round < 3; round++) {
      vi.setSystemTime(Date.now() + 2000);
      await this.syncOnce();
      if (this.hasMore) await this.hideUnlisted();
    }
  }

  /** The last change made on the device has reached the server, unless a colleague's was later. */
  private checkNothingLost(): void {
    const sent = new Set(backend.switches.received().flatMap(({ body }) => Object.values(body ?? {}).flatMap(linesOf)));
    const deletions = backend.switches.received().filter(({ method, user }) => method === 'DELETE' && user === 'ann');
    const deleted = deletions.map(({ path }) => path.split('/').at(-1));
    for (const [uuid, changes] of this.changes) {
      const last = changes.findLast(({ by }) => by === 'device');
      const isDeletedHere = changes.some(({ by, name }) => by === 'device' && name === null);
      if (!isDeletedHere) expect(deleted).not.toContain(uuid);
      if (!last || this.looksForeign(uuid) || (!last.name && this.cameBackWithItsVisit(uuid))) continue;
      const isOfColumn = ({ by, column, name }: Change) =>
        by === 'server' && (column === last.column || !name || !last.name);
      const overtaken = changes.some(isOfColumn) && latestOnServer(changes) >= last.time - this.skew;
      if (!last.name) {
        if (!overtaken)
          expect(this.tables.every(({ resource }) => !isLive(backend.store.get(resource, uuid)))).toBe(true);
      } else if (!overtaken || (this.mode === 'one-way' && !this.hasMore)) expect(sent).toContain(last.name);
    }
  }

  private async checkAgreement({ service, resource, columns }: Table): Promise<void> {
    const visits = new Set(
      backend.store
        .rows('visits')
        .filter(isLive)
        .map(({ uuid }) => uuid),
    );
    // Events of a visit that is gone mean nothing to either side.
    const counts = (row: object) => {
      const { eventable_uuid } = row as Partial<CalendarEvent>;
      return resource !== 'calendar-events' || visits.has(eventable_uuid!);
    };
    const texts = (rows: object[]) =>
      new Map(
        (rows as Record<string, unknown>[])
          .filter(counts)
          .map(row => [row['uuid'], columns.map(name => row[name] || null)]),
      );
    const onServer = backend.store.rows(resource).filter(isLive);
    expect(texts(await service.findLocalP())).toEqual(texts(onServer));
    if (resource !== 'calendar-events') return;
    const idOf = (uuid: unknown) => backend.store.get('visits', uuid as string)?.id;
    for (const event of onServer) expect(event['eventable_id']).toBe(idOf(event['eventable_uuid']));
  }

  private async check(): Promise<void> {
    for (const table of this.tables) await this.checkAgreement(table);
    const margin = 1000 + this.skew;
    const byColumn = [...this.changes].flatMap(([uuid, changes]) =>
      [...new Set(changes.map(({ column }) => column).filter(column => column))].map(
        column => [uuid, column, changesOf(changes, column, margin)] as const,
      ),
    );
    for (const [uuid, column, changes] of byColumn) {
      const latest = Math.max(...changes.map(({ time }) => time));
      // Whether a change close to a deletion brought the record back depends on the clocks.
      const returned = changesOf(this.changes.get(uuid)!, column, -margin);
      const winners = [...winnersOf(changes, margin), ...winnersOf(returned, margin)];
      // The server dates rows, not columns.
      const onServer = changes.findLast(change => change.by === 'server');
      if (latestOnServer(this.changes.get(uuid)!) >= latest - margin) winners.push(onServer?.name ?? null);
      // A device that has a change to send does not notice that the record was deleted, and creates it again.
      const { name, by } = changes.at(-1)!;
      const mayReturn = by === 'server' && name === null;
      const isUnclear = mayReturn || this.raced.has(uuid) || this.looksForeign(uuid) || this.wentWithItsVisit(uuid);
      // Jobs send a deletion whatever a colleague has changed since, and who restores a record may create it anew.
      const isDeletion = (change: Change) => change.by === 'device' && !change.name;
      const isDeletedHere = this.changes.get(uuid)!.some(isDeletion);
      // Whoever goes on with a record that a colleague has deleted creates it anew from what his device has.
      const all = this.changes.get(uuid)!;
      const isRevived = all.some(({ by, name }) => by === 'server' && !name) && all.at(-1)!.by === 'device';
      const isRestored = (isDeletedHere || isRevived) && !changes.some(({ name }) => !name);
      const isCertain = !isUnclear && (this.mode === 'two-way' || (this.hasMore && !isDeletedHere)) && !isRestored;
      const lines = linesOf(this.serverText(uuid, column));
      expect(new Set(lines).size).toBe(lines.length);
      if (isCertain) expect(winners).toContainEqual(expect.toSatisfy(text => lines.includes(text)));
    }
    this.checkNothingLost();
    const before = backend.switches.received().length;
    await this.syncOnce();
    const sent = backend.switches.received().slice(before);
    expect(sent.filter(({ method }) => method !== 'GET')).toEqual([]);
  }

  /** Whatever a colleague does to an event whose visit was deleted, it is not asked for any more. */
  private wentWithItsVisit(uuid: string): boolean {
    const visit = backend.store.get('calendar-events', uuid)?.['eventable_uuid'] as string | undefined;
    return !!visit && !!this.changes.get(visit)?.some(({ name }) => name === null);
  }

  private cameBackWithItsVisit(uuid: string): boolean {
    const visit = backend.store.get('calendar-events', uuid)?.['eventable_uuid'] as string;
    return this.wentWithItsVisit(uuid) && isLive(backend.store.get('visits', visit));
  }

  /** A visit that was handed over meanwhile takes the device's change along. */
  private serverText(uuid: string, column: string): unknown {
    const found = this.tables.map(({ resource }) => {
      const row = backend.store.get(resource, uuid);
      return row && !row.deleted_at ? row[column] : null;
    });
    return found.find(text => text !== null) ?? null;
  }
}

const seeds = process.env['SIMULATION_SEED']
  ? [Number(process.env['SIMULATION_SEED'])]
  : Array.from({ length: RUNS }, (_, index) =>
      process.env['SIMULATION_RUNS'] ? Math.floor(Math.random() * 1e9) : index + 1,
    );
const cases = [
  ...FAILED_ONCE,
  ...seeds.flatMap<Case>(seed => {
    const clockOffset = CLOCK_OFFSETS[seed % CLOCK_OFFSETS.length];
    return (['accounts', 'visits'] as const).flatMap<Case>(records => [
      ['two-way', records, seed, clockOffset],
      ['one-way', records, seed, clockOffset],
    ]);
  }),
];

test.each(cases)(
  '%s, %s, seed %i, server clock %i s ahead: device and server agree in the end',
  (...drawn) => new Simulation(...drawn).run(),
  20000,
);
