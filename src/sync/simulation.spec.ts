import { mkdtempSync, rmSync } from 'node:fs';
import { tmpdir } from 'node:os';
import { join } from 'node:path';
import { vi } from 'vitest';
import { type RunningBackend, startBackend } from '../../backend/server';
import { demoData } from '../../backend/testing';
import { environment, useBackEndsBelow } from '../core/environment';
import { TOKEN_KEY, USER_KEY } from '../core/signed-in-user';
import { Account } from '../data/entities/accounts';
import { QueueJob } from '../data/entities/system';
import { writeRecords } from '../data/record-writer';
import { FetchHttpClient, HttpFailure, type HttpRequest, NativeHttpClient } from '../platform/http-client';
import { MemoryStorage } from '../platform/key-value-storage';
import { NodeSqlStore } from '../platform/sqlite/node-sql-store';
import { anAccount } from '../testing/builders';
import { createEngine } from '../testing/engine';
import { RemoteModelService } from './remote-model.service';

/**
 * A device and a colleague change the same rows while the network fails in every way it can. Whatever happened, once
 * the network holds the two must agree, an idle sync must send nothing, and the later change must have won.
 * SIMULATION_RUNS sets the number of runs, SIMULATION_SEED repeats one. A seed that ever failed belongs in the list.
 */
const FAILED_ONCE: Case[] = [
  ['two-way', 886536058, 0],
  ['one-way', 605167097, 0],
  ['two-way', 497048111, 0],
  ['one-way', 883745813, -3600],
  ['two-way', 883745813, -3600],
  ['two-way', 749715123, 3600],
];
/** Seconds by which the server's clock is ahead of the device's. */
const CLOCK_OFFSETS = [0, 0, 10, 3600, -10, -3600];
const RUNS = Number(process.env['SIMULATION_RUNS'] ?? 40);
const START = Date.parse('2024-03-05T10:00:00Z');

type Mode = 'two-way' | 'one-way';
type Case = [Mode, seed: number, clockOffset: number];
type Chance = (probability: number) => boolean;

interface Change {
  time: number;
  /** null: deleted. */
  name: string | null;
  by: 'device' | 'server';
}

function randomOf(seed: number): () => number {
  let state = seed;
  return () => {
    state = (state + 0x6d2b79f5) | 0;
    let value = Math.imul(state ^ (state >>> 15), 1 | state);
    value = (value + Math.imul(value ^ (value >>> 7), 61 | value)) ^ value;
    return ((value ^ (value >>> 14)) >>> 0) / 4294967296;
  };
}

class AccountService extends RemoteModelService<Account> {
  modelType = Account;
  tableAlias = 'account';
  modelApiPath = 'accounts';
  override modelStorageKey = 'accounts';
}

class UnreliableHttp extends FetchHttpClient {
  dead = false;
  healthy = false;
  constructor(
    private readonly chance: Chance,
    private readonly duringRequest: () => Promise<void>,
    private readonly unanswered: Set<string>,
  ) {
    super();
  }

  override async send(request: HttpRequest) {
    const fails = !this.healthy && (this.dead || this.chance(0.12));
    if (fails) throw new HttpFailure(this.chance(0.5) ? -1 : 503, 'no answer', request.url);
    const response = await super.send(request);
    if (this.healthy) return response;
    if (this.chance(0.3)) await this.duringRequest();
    if (!this.chance(0.1)) return response;
    this.unanswered.add(request.url.split('/').at(-1)!);
    throw new HttpFailure(-1, 'answer lost', request.url);
  }
}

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
  private service: AccountService;
  private inRequest = false;
  private copies: Account[] = [];
  private count = 0;

  constructor(
    private readonly mode: Mode,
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
    this.service = engine.run(() => new AccountService());
  }

  /** Which of two changes was the later one is certain only beyond this time. */
  private get skew(): number {
    return Math.abs(this.clockOffset) * 1000;
  }

  private tick(): void {
    vi.setSystemTime(Date.now() + Math.floor(this.random() * 3) * 1000);
  }

  private pick<T>(list: T[]): T {
    return list[Math.floor(this.random() * list.length)];
  }

  private note(by: Change['by'], uuid: string, name: string | null): void {
    this.changes.set(uuid, [...(this.changes.get(uuid) ?? []), { time: Date.now(), name, by }]);
    if (this.inRequest) this.raced.add(uuid);
  }

  private async step(): Promise<void> {
    this.tick();
    const action = this.random();
    if (action < 0.35) await this.editOnDevice();
    else if (action < 0.55) await this.editOnServer();
    else if (action < 0.6) await this.restart();
    else await this.sync();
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
    const name = `device ${++this.count}`;
    const rows = await this.service.findLocalP();
    // Pages store the copy they have held for a while.
    const held = this.chance(0.5) ? this.copies : rows;
    this.copies = rows;
    if (held.length < 3 && this.chance(0.5)) {
      const { uuid } = await this.service.upsertLocalP(anAccount({ name }));
      this.note('device', uuid, name);
      await this.queue(uuid);
      return;
    }
    const row = held.length ? this.pick(held) : undefined;
    const stored = row && (await this.service.findOneLocalP({ uuid: row.uuid }));
    if (!stored || stored.deleted_at) return;
    const deletes = this.chance(0.15);
    if (deletes) await this.service.deleteP(row);
    else await this.service.upsertLocalP({ ...row, name } as Partial<Account>);
    this.note('device', row.uuid, deletes ? null : name);
    await this.queue(row.uuid);
  }

  private async editOnServer(): Promise<void> {
    const known = backend.store.rows('accounts').filter(row => !row.deleted_at);
    const create = known.length < 3;
    const uuid = create ? `server-${++this.count}` : this.pick(known).uuid;
    const name = `server ${++this.count}`;
    const body = JSON.stringify(create ? anAccount({ uuid, name }) : { name });
    const url = `${environment.api.baseUrl}/api/accounts/${uuid}`;
    const response = await fetch(url, { method: 'PATCH', headers: this.colleague, body });
    expect(response.ok).toBe(true);
    this.note('server', uuid, name);
  }

  /** The one-way edition sends a change by a job of its own. */
  private async queue(uuid: string): Promise<void> {
    if (this.mode === 'two-way') return;
    const payload = JSON.stringify({ event: 'singleEntitySync', eventParams: { table: 'accounts', uuid } });
    const job = Object.assign(new QueueJob(), { name: 'single_sync_accounts', payload });
    await writeRecords(this.service.getEntityManager().connection, QueueJob, [job]);
  }

  private async runJobs(): Promise<void> {
    const repository = this.service.getEntityManager().getRepository(QueueJob);
    for (const job of await repository.find()) {
      const model = await this.service.findOneLocalP({ uuid: job.payload_value.eventParams!['uuid'] });
      if (model) await this.service.singleEntitySync(model);
      await repository.delete(job.uuid);
    }
  }

  private async syncOnce(): Promise<void> {
    if (this.mode === 'two-way') return this.service.synchroniseP();
    await this.service.synchroniseOneWayP();
    await this.runJobs();
  }

  private async sync(): Promise<void> {
    await this.syncOnce().catch(error => expect(error).toBeInstanceOf(HttpFailure));
  }

  private async restart(): Promise<void> {
    const running = this.sync();
    this.http.dead = true;
    await running;
    await this.start();
  }

  private async settle(): Promise<void> {
    this.http.healthy = true;
    for (let round = 0; round < 3; round++) {
      vi.setSystemTime(Date.now() + 2000);
      await this.syncOnce();
    }
  }

  /**
   * The last change made on the device has reached the server, unless a colleague's was later. To a device whose clock
   * is behind, its own change looks like a colleague's when the answer was lost.
   */
  private checkNothingLost(): void {
    const sent = new Set(backend.switches.received().map(({ body }) => (body as { name?: string } | undefined)?.name));
    for (const [uuid, changes] of this.changes) {
      if (this.clockOffset > 0 && this.mode === 'two-way' && this.unanswered.has(uuid)) continue;
      const last = changes.findLast(({ by }) => by === 'device');
      if (!last?.name) continue;
      const overtaken = changes.some(({ by, time }) => by === 'server' && time >= last.time - this.skew);
      if (!overtaken || this.mode === 'one-way') expect(sent).toContain(last.name);
    }
  }

  private async check(): Promise<void> {
    const device = new Map((await this.service.findLocalP()).map(({ uuid, name }) => [uuid, name]));
    const server = new Map(
      backend.store
        .rows('accounts')
        .filter(row => !row.deleted_at)
        .map(row => [row.uuid, row['name']]),
    );
    expect(device).toEqual(server);
    for (const [uuid, changes] of this.changes) {
      const latest = Math.max(...changes.map(({ time }) => time));
      const winners = changes.filter(({ time }) => time >= latest - 1000 - this.skew).map(({ name }) => name);
      if (!this.raced.has(uuid) && this.mode === 'two-way') expect(winners).toContain(server.get(uuid) ?? null);
    }
    this.checkNothingLost();
    const before = backend.switches.received().length;
    await this.syncOnce();
    const sent = backend.switches.received().slice(before);
    expect(sent.filter(({ method }) => method !== 'GET')).toEqual([]);
  }
}

const seeds = process.env['SIMULATION_SEED']
  ? [Number(process.env['SIMULATION_SEED'])]
  : Array.from({ length: RUNS }, () => Math.floor(Math.random() * 1e9));
const cases = [
  ...FAILED_ONCE,
  ...seeds.flatMap<Case>(seed => {
    const clockOffset = CLOCK_OFFSETS[seed % CLOCK_OFFSETS.length];
    return [
      ['two-way', seed, clockOffset],
      ['one-way', seed, clockOffset],
    ];
  }),
];

test.each(cases)(
  '%s, seed %i, server clock %i s ahead: device and server agree in the end',
  (mode, seed, clockOffset) => new Simulation(mode, seed, clockOffset).run(),
  20000,
);
