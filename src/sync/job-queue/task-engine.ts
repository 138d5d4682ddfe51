const RECHECK_MS = 120_000;
const RETRY_MS = 120_000;
const LONG_RETRY_MS = 600_000;
const MOST_CALLS = 3;
/** What takes longer to fail holds up what is new. */
export const SLOW_SECONDS = 10;

export interface TaskEngineOptions<T> {
  /** After a rejection the task tries again, until it is cancelled. */
  work(task: T): Promise<void>;
  /** Higher numbers run first. */
  priority(task: T): number;
  /** Asked before each task is taken. */
  precondition(): boolean;
  /** Hears of every task that joins the waiting ones, also of one that tries again. */
  accepted(task: T, id: string): void;
  /** What has little hope waits longer for its next try. */
  hasLittleHope?(task: T): boolean;
}

interface Entry<T> {
  id: string;
  task: T;
  waiting: boolean;
  failure?: unknown;
  isSlow: boolean;
  /** How often it was called back because others had succeeded. */
  calls: number;
  retry?: ReturnType<typeof setTimeout>;
}

/** Runs tasks one at a time, the most urgent first and equal ones in the order of their arrival. */
export class TaskEngine<T> {
  private readonly entries = new Map<string, Entry<T>>();
  private running?: Promise<void>;
  private recheck?: ReturnType<typeof setTimeout>;

  constructor(
    private readonly options: TaskEngineOptions<T>,
    private paused = false,
  ) {}

  /** `isSlow` tells that it took long to fail in an earlier life. */
  push(task: T, isSlow = false): void {
    this.accept({ id: crypto.randomUUID(), task, waiting: true, calls: 0, isSlow });
  }

  /** A task that is running ends, but its result no longer matters. */
  cancel(id: string): void {
    clearTimeout(this.entries.get(id)?.retry);
    this.entries.delete(id);
  }

  pause(): void {
    this.paused = true;
    clearTimeout(this.recheck);
  }

  resume(): void {
    this.paused = false;
    this.takeNext();
  }

  /** What has failed, for a reason that is meant, does not wait any longer for its next try. */
  retryNow(isMeant?: (failure: unknown) => boolean): void {
    for (const entry of this.findFailed(isMeant)) {
      entry.calls = 0;
      this.accept(entry);
    }
  }

  /** The same after another task has succeeded. What fails again and again all the same is left to longer pauses. */
  callBack(isMeant?: (failure: unknown) => boolean): void {
    for (const entry of this.findFailed(isMeant)) {
      if (entry.calls === MOST_CALLS) continue;
      entry.calls++;
      this.accept(entry);
    }
  }

  /** Drops all tasks and waits for the one that is running. */
  async destroy(): Promise<void> {
    this.pause();
    for (const id of [...this.entries.keys()]) this.cancel(id);
    await this.running;
  }

  private findFailed(isMeant: (failure: unknown) => boolean = () => true): Entry<T>[] {
    return [...this.entries.values()].filter(({ retry, failure }) => retry && isMeant(failure));
  }

  private accept(entry: Entry<T>): void {
    clearTimeout(entry.retry);
    entry.retry = undefined;
    entry.waiting = true;
    // Setting it anew moves it behind those that arrived meanwhile.
    this.entries.delete(entry.id);
    this.entries.set(entry.id, entry);
    this.options.accepted(entry.task, entry.id);
    this.takeNext();
  }

  private takeNext(): void {
    clearTimeout(this.recheck);
    if (this.paused || this.running) return;
    const { priority, precondition } = this.options;
    const waiting = [...this.entries.values()].filter(entry => entry.waiting);
    const [next] = waiting.sort((a, b) => priority(b.task) - priority(a.task) || Number(a.isSlow) - Number(b.isSlow));
    if (!next) return;
    if (precondition()) this.running = this.run(next);
    else this.recheck = setTimeout(() => this.takeNext(), RECHECK_MS);
  }

  private async run(entry: Entry<T>): Promise<void> {
    entry.waiting = false;
    const begun = Date.now();
    try {
      await this.options.work(entry.task);
      this.entries.delete(entry.id);
    } catch (error) {
      entry.failure = error;
      entry.isSlow = Date.now() - begun > SLOW_SECONDS * 1000;
      const isPatient = entry.calls === MOST_CALLS || this.options.hasLittleHope?.(entry.task);
      const pause = isPatient ? LONG_RETRY_MS : RETRY_MS;
      if (this.entries.has(entry.id)) entry.retry = setTimeout(() => this.accept(entry), pause);
    }
    this.running = undefined;
    this.takeNext();
  }
}
