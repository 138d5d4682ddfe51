import type { Row } from './demo/types.ts';
import type { Clock } from './clock.ts';
import type { Store } from './store.ts';

/** What befalls the requests that match; `path` may hold "*" for any text, and counts without its parameters. */
export interface Fault {
  path: string;
  method?: string;
  /** How many requests, one unless said. */
  times?: number;
  /** Answers this status instead of doing the work. */
  status?: number;
  body?: unknown;
  /** Milliseconds to wait before the work. */
  delay?: number;
  /** Does the work, then cuts the connection. */
  loseAnswer?: boolean;
}

export interface ReceivedRequest {
  method: string;
  path: string;
  query: Record<string, string>;
  body?: unknown;
  user?: string;
  status?: number;
}

const MAX_REQUESTS = 20000;

const matches = (pattern: string, path: string): boolean =>
  new RegExp(`^${pattern.split('*').map(RegExp.escape).join('.*')}$`).test(path);

/** Milliseconds that the order desk takes over an order, a cancellation or a report. */
const ORDER_DESK_DELAY = 8000;

/** What tests can set and read, in process or by POST to "/__test/" and the name, with the argument as JSON body. */
export class Switches {
  readonly requests: ReceivedRequest[] = [];
  readonly logs: unknown[] = [];
  isOffline = false;
  keepsUuid = true;
  orderDeskTakes = ORDER_DESK_DELAY;
  private faults: Fault[] = [];
  private readonly store: Store;
  private readonly clock: Clock;
  private readonly seed: () => void;

  constructor(store: Store, clock: Clock, seed: () => void) {
    this.store = store;
    this.clock = clock;
    this.seed = seed;
  }

  /** Cuts every connection as long as it is on. */
  offline(on = true): void {
    this.isOffline = on;
  }

  fault(fault: Fault): void {
    this.faults.push({ times: 1, ...fault });
  }

  /** Whether a POST keeps the uuid that it was sent with. */
  keepUuid(keep = true): void {
    this.keepsUuid = keep;
  }

  /** Milliseconds until a submitted order or report is approved or rejected, or a cancellation carried out. */
  orderDesk(delay = ORDER_DESK_DELAY): void {
    this.orderDeskTakes = delay;
  }

  /** Milliseconds by which the server's clock is ahead. */
  clockOffset(offset = 0): void {
    this.clock.offset = offset;
  }

  /** Takes all switches back and forgets requests and logs; the records stay. */
  clear(): void {
    this.faults = [];
    this.requests.length = 0;
    this.logs.length = 0;
    this.isOffline = false;
    this.keepsUuid = true;
    this.orderDesk();
    this.clock.offset = 0;
  }

  /** The state after the start. */
  reset(): void {
    this.clear();
    this.seed();
  }

  /** All records of a resource, deleted ones included. */
  rows(resource: string): Row[] {
    return this.store.rows(resource);
  }

  /** Creates records or changes their given columns, as if somebody else had done it just now. */
  put({ resource, rows }: { resource: string; rows: Row[] }): void {
    const now = this.clock.now();
    for (const row of rows) {
      const stored = this.store.get(resource, row.uuid) ?? { id: this.store.nextId(resource), created_at: now };
      this.store.put(resource, { deleted_at: null, ...stored, updated_at: now, ...row });
    }
  }

  /** Removes a record without a trace. */
  remove({ resource, uuid }: { resource: string; uuid: string }): void {
    this.store.remove(resource, uuid);
  }

  received(path = '*'): ReceivedRequest[] {
    return this.requests.filter(request => matches(path, request.path));
  }

  loggedEntries(): unknown[] {
    return this.logs;
  }

  note(request: ReceivedRequest): ReceivedRequest {
    if (this.requests.length >= MAX_REQUESTS) this.requests.shift();
    this.requests.push(request);
    return request;
  }

  /** The faults of one request, each counted down. */
  take(method: string, path: string): Fault[] {
    const hit = this.faults.filter(fault => (fault.method ?? method) === method && matches(fault.path, path));
    for (const fault of hit) fault.times!--;
    this.faults = this.faults.filter(fault => fault.times! > 0);
    return hit;
  }
}

/** Names that can be called over HTTP. */
export const remoteSwitches = [
  'offline',
  'fault',
  'keepUuid',
  'orderDesk',
  'clockOffset',
  'clear',
  'reset',
  'rows',
  'put',
  'remove',
  'received',
  'loggedEntries',
] as const satisfies (keyof Switches)[];
