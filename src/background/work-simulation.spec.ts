import { mkdtempSync, rmSync } from 'node:fs';
import { tmpdir } from 'node:os';
import { join } from 'node:path';
import type { Row } from '../../backend/demo/types';
import { startTestBackend, demoData, type Call, type TestBackend } from '../../backend/testing';
import { utcNow } from '../core/dates';
import { environment, useBackEndsBelow } from '../core/environment';
import { TOKEN_KEY, USER_KEY } from '../core/signed-in-user';
import { Account } from '../data/entities/accounts';
import { DirectOrderStatus } from '../data/entities/orders';
import { type QueueJob } from '../data/entities/system';
import { ApprovalStatus, ApprovalStepStatus, VisitPlanApprovalStatus } from '../data/entities/visits';
import { HttpFailure, NativeHttpClient } from '../platform/http-client';
import { MemoryStorage } from '../platform/key-value-storage';
import { NodeSqlStore } from '../platform/sqlite/node-sql-store';
import { ApprovalService } from '../services/approvals/approval.service';
import { CaseService } from '../services/crm/case.service';
import { DirectOrderProductService } from '../services/orders/direct-order-product.service';
import { DirectOrderService } from '../services/orders/direct-order.service';
import { AppStateService } from '../services/users/app-state.service';
import { StoreCalendarEventService } from '../services/visits/store-calendar-event.service';
import { StoreVisitService } from '../services/visits/store-visit.service';
import { VisitPlanService } from '../services/visits/visit-plan.service';
import { VisitService } from '../services/visits/visit.service';
import { JobQueueService } from '../sync/job-queue/job-queue.service';
import { type Chance, randomOf, UnreliableHttp } from '../sync/testing';
import { anAccount } from '../testing/builders';
import { storeRows } from '../testing/rows';
import { createEngine } from '../testing/engine';
import { SingleEntitySyncService, type SingleEntitySyncParams } from './single-entity-sync.service';

/**
 * A representative takes orders, plans visits and reports cases while the network fails in every way it can, and his
 * manager decides on what arrives. Once the network holds, the server has what he has entered, each thing once.
 * SIMULATION_RUNS sets the number of runs, SIMULATION_SEED repeats one. A seed that ever failed belongs in the list.
 */
const FAILED_ONCE = [965832388];
const RUNS = Number(process.env['SIMULATION_RUNS'] ?? 20);
const START = Date.parse('2024-03-05T10:00:00Z');

type Engine = Awaited<ReturnType<typeof createEngine>>;

interface Order {
  lines: Map<string, number>;
  isSubmitted?: boolean;
}

interface Plan {
  visits: Set<string>;
  isSubmitted?: boolean;
}

const ACCOUNTS = [1, 2, 3].map(id => ({
  ...anAccount({ name: `Shop ${id}` }),
  uuid: `account-${id}`,
  id,
  owner_id: 1,
}));
const USER = { username: 'ann', id: 1, permissions: { data: [] }, roles: { data: [] } };

let backend: TestBackend;
let manager: Call;

beforeAll(async () => {
  backend = await startTestBackend(demoData({ accounts: ACCOUNTS as never }));
  useBackEndsBelow(backend.url);
  environment.apploggw.enabled = false;
});
afterAll(() => backend.close());
afterEach(() => {
  vi.useRealTimers();
  vi.restoreAllMocks();
});

const live = (resource: string): Row[] => backend.store.rows(resource).filter(row => !row.deleted_at);

class Simulation {
  private readonly random: () => number;
  private readonly chance: Chance = probability => this.random() < probability;
  private readonly folder = mkdtempSync(join(tmpdir(), 'work-'));
  private readonly storage = new MemoryStorage();
  private readonly orders = new Map<string, Order>();
  private readonly plans = new Map<string, Plan>();
  private readonly cases: string[] = [];
  private engine: Engine;
  private http: UnreliableHttp;
  private isBusy = false;
  private count = 0;

  constructor(seed: number) {
    this.random = randomOf(seed);
  }

  async run(): Promise<void> {
    vi.useFakeTimers({ toFake: ['Date'], now: START });
    vi.spyOn(crypto, 'randomUUID').mockImplementation(() => `${Math.floor(this.random() * 1e8)}-0-0-0-${++this.count}`);
    backend.switches.reset();
    backend.switches.orderDesk(3_600_000);
    manager = await backend.as('ben');
    const login = await fetch(`${environment.auth.baseUrl}/auth/login`, {
      method: 'POST',
      headers: { 'Content-Type': 'application/json' },
      body: JSON.stringify({ username: 'ann', password: 'demo1234' }),
    });
    const access_token = ((await login.json()) as Record<string, string>)['varnhold-jwt'];
    await this.storage.set(TOKEN_KEY, { access_token, token_type: 'Bearer' });
    await this.storage.set(USER_KEY, USER);
    await this.start();
    await storeRows(this.engine, Account, ACCOUNTS);
    for (let step = 0; step < 40; step++) await this.step();
    this.http.healthy = true;
    for (let round = 0; round < 4; round++) {
      vi.setSystemTime(Date.now() + 2000);
      await this.synchronise();
    }
    await this.check();
    rmSync(this.folder, { recursive: true });
  }

  private async start(): Promise<void> {
    this.http = new UnreliableHttp(this.chance, () => this.whileRequestRuns(), new Set());
    const options = { sqlStore: new NodeSqlStore(this.folder), storage: this.storage, version: 'sfa-1.0.0' };
    this.engine = await createEngine(options, [{ provide: NativeHttpClient, useValue: this.http }]);
    await this.engine.openDatabase('ann');
    await this.engine.get(AppStateService).setAppAndDeviceInfo();
  }

  private pick<T>(list: T[]): T {
    return list[Math.floor(this.random() * list.length)];
  }

  private async step(): Promise<void> {
    vi.setSystemTime(Date.now() + Math.floor(this.random() * 3) * 1000);
    const action = this.random();
    if (action < 0.6) await this.work();
    else if (action < 0.7) await this.decide();
    else if (action < 0.75) await this.restart();
    else await this.unlessFailed(this.synchronise());
  }

  private async whileRequestRuns(): Promise<void> {
    if (this.isBusy) return;
    this.isBusy = true;
    await this.work();
    this.isBusy = false;
  }

  private work(): Promise<void> {
    return this.pick([
      () => this.order(),
      () => this.order(),
      () => this.plan(),
      () => this.plan(),
      () => this.report(),
    ])();
  }

  /** As the page of an order does it. */
  private async order(): Promise<void> {
    const [orders, lines, queue] = [
      this.engine.get(DirectOrderService),
      this.engine.get(DirectOrderProductService),
      this.engine.get(JobQueueService),
    ];
    const open = [...this.orders].filter(([, { isSubmitted }]) => !isSubmitted);
    if (open.length < 2) {
      const values = {
        account_id: this.pick(ACCOUNTS).id,
        pricelist_id: 1,
        campaign_id: 0,
        order_date: utcNow(),
        owner_id: 1,
      };
      const { uuid } = await queue.create(orders, { ...values, status_id: DirectOrderStatus.OPEN });
      this.orders.set(uuid, { lines: new Map() });
      return;
    }
    const [uuid, known] = this.pick(open);
    const stored = (await orders.findOneLocalP({ uuid }))!;
    const own = await lines.findLocalP({ direct_order_uuid: uuid, deleted_at: null });
    const price = () => [...known.lines.values()].reduce((sum, quantity) => sum + quantity * 10, 0);
    const action = this.random();
    const overrides = { eventParams: { options: { syncProducts: true } } };
    if (action < 0.1) {
      await queue.remove(orders, stored, overrides);
      this.orders.delete(uuid);
    } else if (action < 0.25 && own.length) {
      await queue.update(orders, uuid, { request_approval: 1 }, overrides);
      known.isSubmitted = true;
    } else {
      const line = own.length && this.chance(0.6) ? this.pick(own) : undefined;
      const quantity = ++this.count;
      const id = line?.uuid ?? `line-${quantity}`;
      const removes = !!line && this.chance(0.4);
      if (removes) known.lines.delete(id);
      else known.lines.set(id, quantity);
      await queue.together(async step => {
        await step.upload(stored, overrides);
        const joined = step.join(lines);
        const total = { uuid, price: price() };
        if (removes) await joined.removeWithTotal(line, total);
        else if (line) await joined.storeWithTotal([{ uuid: id, quantity }], total);
        else {
          const added = { product_id: 1, price: 10, direct_order_uuid: uuid, direct_order_id: stored.id };
          await joined.upsertLocalP({ uuid: id, quantity, ...added });
          await step.join(orders).updateLocal(uuid, { price: total.price });
        }
      });
    }
  }

  /** As the pages of visit plans do it. */
  private async plan(): Promise<void> {
    const [plans, visits, queue] = [
      this.engine.get(VisitPlanService),
      this.engine.get(StoreVisitService),
      this.engine.get(JobQueueService),
    ];
    const open = [...this.plans].filter(([, { isSubmitted }]) => !isSubmitted);
    if (open.length < 2) {
      const period = { start_date: '2024-04-01', end_date: '2024-04-30', month: 4, year: 2024 };
      const { uuid } = await queue.create(plans, {
        name: 'April',
        ...period,
        owner_id: 1,
        approval_status_id: VisitPlanApprovalStatus.DRAFT,
      });
      this.plans.set(uuid, { visits: new Set() });
      return;
    }
    const [uuid, known] = this.pick(open);
    const stored = (await plans.findOneLocalP({ uuid }))!;
    const own = await visits.findLocalP({ visit_plan_uuid: uuid, deleted_at: null });
    const action = this.random();
    if (action < 0.1) {
      await queue.remove(plans, stored);
      this.plans.delete(uuid);
    } else if (action < 0.25 && own.length) {
      await queue.update(
        plans,
        uuid,
        { request_approval: 1 },
        { eventParams: { options: { syncVisits: false, syncApproval: true } } },
      );
      known.isSubmitted = true;
    } else if (action < 0.45 && own.length) {
      const visit = this.pick(own);
      await queue.remove(visits, visit);
      known.visits.delete(visit.uuid);
    } else {
      const planned = { account: this.pick(ACCOUNTS) as never, date: '2024-04-03', visitPlanUuid: uuid };
      const made = await this.engine
        .get(StoreCalendarEventService)
        .createVisitPlanEvent(planned, rows => queue.create(visits, rows));
      known.visits.add(made.visit.uuid);
    }
  }

  private async report(): Promise<void> {
    const summary = `Case ${++this.count}`;
    await this.engine
      .get(CaseService)
      .upsertLocalP({ account_id: this.pick(ACCOUNTS).id, summary, description: 'Off' });
    this.cases.push(summary);
  }

  private async decide(): Promise<void> {
    const waiting = live('approvals').filter(
      row => row['status_id'] === ApprovalStepStatus.PENDING && String(row['approvable_type']).endsWith('VisitPlan'),
    );
    if (!waiting.length) return;
    const { status } = await manager('PATCH', `approvals/${this.pick(waiting).uuid}`, {
      status_id: ApprovalStepStatus.APPROVED,
    });
    expect(status).toBe(200);
  }

  private async synchronise(): Promise<void> {
    const { get } = this.engine;
    await this.runJobs();
    const cases = get(CaseService);
    const created = await cases.getLocalDataP();
    if (this.chance(0.5)) await cases.synchroniseP();
    else if (created.length) await cases.uploadDueP(created);
    const downloads = [VisitPlanService, VisitService, ApprovalService, DirectOrderService, DirectOrderProductService];
    for (const service of downloads) await get<VisitService>(service as never).synchroniseOneWayP();
    await this.runJobs();
  }

  /** The queue's own order, without its pauses. */
  private async runJobs(): Promise<void> {
    const { get } = this.engine;
    const repository = get(JobQueueService).getRepository();
    for (const { uuid } of await repository.find({ order: { created_at: 'ASC' } })) {
      const job = (await repository.findOneBy({ uuid })) as QueueJob;
      await get(SingleEntitySyncService).singleEntitySync(
        job.payload_value.eventParams as unknown as SingleEntitySyncParams,
      );
      await repository.delete(uuid);
    }
  }

  private async unlessFailed(work: Promise<void>): Promise<void> {
    await work.catch(error => expect(error).toBeInstanceOf(HttpFailure));
  }

  private async restart(): Promise<void> {
    const running = this.unlessFailed(this.synchronise());
    this.http.dead = true;
    await running;
    await this.start();
  }

  private async check(): Promise<void> {
    const { get } = this.engine;
    const quantities = (rows: object[]) =>
      Object.fromEntries((rows as Row[]).map(row => [row.uuid, row['quantity']]).sort());
    const linesOf = (uuid: string) => live('direct-order-products').filter(line => line['direct_order_uuid'] === uuid);
    expect(
      live('direct-orders')
        .map(({ uuid }) => uuid)
        .sort(),
    ).toEqual([...this.orders.keys()].sort());
    for (const [uuid, { lines, isSubmitted }] of this.orders) {
      const order = backend.store.get('direct-orders', uuid)!;
      expect(quantities(linesOf(uuid))).toEqual(Object.fromEntries([...lines].sort()));
      expect(new Set(linesOf(uuid).map(line => line['direct_order_id']))).toEqual(
        new Set(lines.size ? [order.id] : []),
      );
      expect(order['price'] ?? 0).toBe([...lines.values()].reduce((sum, quantity) => sum + quantity * 10, 0));
      expect(order['approval_status_id']).toBe(isSubmitted ? ApprovalStatus.IN_APPROVAL : ApprovalStatus.OPEN);
      const device = await get(DirectOrderService).findOneLocalP({ uuid });
      expect(device).toMatchObject({ approval_status_id: order['approval_status_id'], request_approval: 0 });
      const own = await get(DirectOrderProductService).findLocalP({ direct_order_uuid: uuid });
      expect(quantities(own)).toEqual(quantities(linesOf(uuid)));
    }

    expect(
      live('visit-plans')
        .map(({ uuid }) => uuid)
        .sort(),
    ).toEqual([...this.plans.keys()].sort());
    expect(
      live('visits')
        .map(({ uuid }) => uuid)
        .sort(),
    ).toEqual([...this.plans.values()].flatMap(({ visits }) => [...visits]).sort());
    for (const visit of live('visits')) {
      const events = live('calendar-events').filter(event => event['eventable_uuid'] === visit.uuid);
      expect(events.map(event => event['eventable_id'])).toEqual([visit.id]);
      expect(visit['visit_plan_id']).toBe(backend.store.get('visit-plans', String(visit['visit_plan_uuid']))!.id);
    }
    for (const [uuid, { isSubmitted }] of this.plans) {
      const { approval_status_id } = backend.store.get('visit-plans', uuid)!;
      expect(approval_status_id === VisitPlanApprovalStatus.DRAFT).toBe(!isSubmitted);
      expect(await get(VisitPlanService).findOneLocalP({ uuid })).toMatchObject({
        approval_status_id,
        request_approval: 0,
      });
    }

    const summaries = (rows: object[]) => (rows as { summary: string }[]).map(({ summary }) => summary).sort();
    expect(summaries(live('cases'))).toEqual([...this.cases].sort());
    await get(CaseService).synchroniseP();
    expect(summaries(await get(CaseService).findLocalP())).toEqual([...this.cases].sort());

    const before = backend.switches.received().length;
    await this.synchronise();
    const sent = backend.switches.received().slice(before);
    expect(sent.filter(({ method }) => method !== 'GET')).toEqual([]);
  }
}

const seeds = process.env['SIMULATION_SEED']
  ? [Number(process.env['SIMULATION_SEED'])]
  : Array.from({ length: RUNS }, () => Math.floor(Math.random() * 1e9));

test.each([...FAILED_ONCE, ...seeds])(
  'seed %i: the server has all that was entered, each thing once',
  async seed => {
    await new Simulation(seed).run();
  },
  30_000,
);
