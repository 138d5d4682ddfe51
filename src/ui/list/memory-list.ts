import { computed, ErrorHandler, inject, signal } from '@angular/core';
import { LatestLoad } from '../base/latest-load';
import type { ListSource } from './list-source';

/** A searched list of rows that are read at once: `readonly list = new MemoryList(() => this.readDays(), day => day.name)`. */
export class MemoryList<T extends object> implements ListSource<T> {
  readonly isLoading = signal(false);
  readonly hasFailed = signal(false);
  readonly rows = signal<T[] | undefined>(undefined);
  readonly total = computed(() => this.rows() && this.matches().length);
  readonly hasMore = computed(() => this.matches().length > this.shown());
  readonly dataSet = computed(() => this.matches().slice(0, this.shown()));

  private readonly term = signal('');
  private readonly shown = signal(this.pageSize);
  /** All rows that are searched for, those of later pages too. */
  readonly matches = computed(() => {
    const term = this.term().trim().toLowerCase();
    const offered = (this.rows() ?? []).filter(row => this.isOffered(row));
    return term ? offered.filter(row => this.textOf(row).toLowerCase().includes(term)) : offered;
  });
  private readonly loads = new LatestLoad();
  private readonly errorHandler = inject(ErrorHandler);

  constructor(
    private readonly read: () => T[] | Promise<T[]>,
    /** What the search looks at. */
    private readonly textOf: (row: T) => string,
    /** Large rows are drawn a few at a time. */
    private readonly pageSize = 20,
  ) {}

  get searchTerm(): string {
    return this.term();
  }

  async onInputSearchTerm(event: Event): Promise<void> {
    this.search((event.target as HTMLInputElement).value ?? '');
  }

  search(term: string): void {
    this.shown.set(this.pageSize);
    this.term.set(term);
  }

  async loadMoreData(): Promise<void> {
    this.shown.update(shown => shown + this.pageSize);
  }

  /** For rows of another kind, such as those of another tab: the old ones go at once. */
  startAnew(): Promise<void> {
    this.shown.set(this.pageSize);
    this.rows.set(undefined);
    return this.reload();
  }

  /** What narrows the list beside the search. */
  protected isOffered(_row: T): boolean {
    return true;
  }

  protected readRows(): T[] | Promise<T[]> {
    return this.read();
  }

  /** Rows that show stay where the user reads them. */
  async reload(): Promise<void> {
    const isLatest = this.loads.begin();
    this.isLoading.set(true);
    this.hasFailed.set(false);
    try {
      const rows = await this.readRows();
      if (!isLatest()) return;
      this.rows.set(rows);
    } catch (error) {
      if (isLatest()) this.hasFailed.set(true);
      this.errorHandler.handleError(error);
    } finally {
      if (isLatest()) this.isLoading.set(false);
    }
  }
}
