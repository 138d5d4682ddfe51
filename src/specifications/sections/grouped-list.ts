import { computed, signal, type Signal } from '@angular/core';
import type { SectionGroup } from '../../data/entities/catalog';

interface Grouped {
  section_group_id: number | null;
}

/** A heading, or a row below it. */
export interface GroupedItem<S> {
  group: SectionGroup;
  section?: S;
}

interface Source<S> {
  matches: Signal<S[]>;
  isLoading: Signal<boolean>;
  hasFailed: Signal<boolean>;
  total: Signal<number | undefined>;
  searchTerm: string;
  reload(): Promise<void>;
}

const PAGE = 20;

/** Rows below the headings of their groups, which open at a tap and all by themselves while one searches. */
export class GroupedList<S extends Grouped> {
  private readonly open = signal<ReadonlySet<number | null>>(new Set());
  private readonly limit = signal(PAGE);
  private readonly items = computed(() => {
    const rows = Map.groupBy(this.source.matches(), row => row.section_group_id);
    return this.groups()
      .filter(({ id }) => rows.has(id))
      .flatMap((group): GroupedItem<S>[] => [
        { group },
        ...(this.isOpen(group) ? rows.get(group.id)!.map(section => ({ group, section })) : []),
      ]);
  });
  /** Thousands of rows are drawn as they are scrolled to. */
  readonly dataSet = computed(() => this.items().slice(0, this.limit()));
  readonly hasMore = computed(() => this.items().length > this.limit());
  readonly isLoading = this.source.isLoading;
  readonly hasFailed = this.source.hasFailed;
  readonly total = this.source.total;

  constructor(
    private readonly source: Source<S>,
    private readonly groups: Signal<SectionGroup[]>,
  ) {}

  isOpen({ id }: SectionGroup): boolean {
    return !!this.source.searchTerm || this.open().has(id);
  }

  toggle({ id }: SectionGroup): void {
    this.open.update(open => {
      const others = new Set(open);
      return others.delete(id) ? others : others.add(id);
    });
  }

  async loadMoreData(): Promise<void> {
    this.limit.update(limit => limit + PAGE);
  }

  reload(): Promise<void> {
    return this.source.reload();
  }
}
