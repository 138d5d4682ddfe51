import { hash, Random } from './random.ts';
import type { DemoFile, DemoOptions, Row } from './types.ts';

export const DAY = 86_400_000;
export const HOUR = 3_600_000;

/** When the working day begins, in hours of UTC. */
export const MORNING = { sfa: 1, crm: 6.5 };

export type Stored = Row & { id: number; created_at: string; updated_at: string };

/** The rows made so far, and everything that a new one needs: number, uuid and times. */
export class World {
  readonly now: Date;
  readonly edition: DemoOptions['edition'];
  readonly resources: Record<string, Stored[]> = {};
  readonly files: Record<string, DemoFile> = {};
  private readonly identities = new Map<string, Random>();

  constructor({ now, edition }: Pick<DemoOptions, 'now' | 'edition'>) {
    this.now = now;
    this.edition = edition;
  }

  random(area: string): Random {
    return new Random(`${this.edition} ${area}`);
  }

  rows(resource: string): Stored[] {
    return this.resources[resource] ?? [];
  }

  /** Without `created_at` the row dates from some day of the last year. */
  add(resource: string, columns: Record<string, unknown>): Stored {
    const rows = (this.resources[resource] ??= []);
    let identity = this.identities.get(resource);
    if (!identity) this.identities.set(resource, (identity = this.random(`rows of ${resource}`)));
    const uuid = identity.uuid();
    const age = identity.next();
    const touched = identity.next();
    const created = columns['created_at'] as string | undefined;
    const from = created ? parse(created) : this.now.getTime() - age * 365 * DAY;
    const row = {
      id: firstId(resource) + rows.length,
      uuid,
      created_at: created ?? stamp(from),
      updated_at: stamp(from + touched * touched * (this.now.getTime() - from)),
      deleted_at: null,
      ...columns,
    } as Stored;
    if ('owner_id' in columns) {
      row['created_by_id'] ??= columns['owner_id'];
      row['modified_by_id'] ??= columns['owner_id'];
    }
    rows.push(row);
    return row;
  }

  /** Some moment of a working day about `age` days ago, at least an hour past. */
  atWork(age: number, random: Random): number {
    let day = this.day(-Math.floor(age)).getTime();
    const time = (MORNING[this.edition] + random.next() * 8) * HOUR;
    while (isWeekend(day) || day + time > this.now.getTime() - HOUR) day -= DAY;
    return Math.floor(day + time);
  }

  /** Midnight (UTC) of today, moved by whole days. */
  day(offset = 0): Date {
    const today = Date.UTC(this.now.getUTCFullYear(), this.now.getUTCMonth(), this.now.getUTCDate());
    return new Date(today + offset * DAY);
  }

  /** Today always is one: whoever tries the app at a weekend wants to see a day's work. */
  isWorkingDay(day: number): boolean {
    return !isWeekend(day) || day === this.day().getTime();
  }

  /** First day of this month, moved by whole months. */
  month(offset = 0): Date {
    return new Date(Date.UTC(this.now.getUTCFullYear(), this.now.getUTCMonth() + offset, 1));
  }
}

/** Every resource numbers from its own start, so that a wrong join finds nothing instead of a wrong row. */
function firstId(resource: string): number {
  return (100 + (hash(resource) % 900)) * 1000 + 1;
}

export const isWeekend = (day: number) => [0, 6].includes(new Date(day).getUTCDay());

export function stamp(time: Date | number): string {
  return new Date(time).toISOString().slice(0, 19).replace('T', ' ');
}

export function date(time: Date | number): string {
  return new Date(time).toISOString().slice(0, 10);
}

export function parse(text: string): number {
  return Date.parse(`${text.replace(' ', 'T')}Z`);
}

export function modelType(model: string): string {
  return `TarvikPackages\\CrmModel\\Models\\${model}`;
}
