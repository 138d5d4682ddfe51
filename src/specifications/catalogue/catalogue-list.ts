import { inject, signal } from '@angular/core';
import { Feedback } from '../../core/feedback';
import type { UploadedModel } from '../../data/uploaded-tables';
import { JobQueueService } from '../../sync/job-queue/job-queue.service';
import { MemoryList } from '../../ui/list/memory-list';

export interface CatalogueRow {
  id: number | null;
  code: string | null;
  name: string | null;
}

/** Such as `UserSectionService`. */
export interface Favourites {
  findMarkedIds(): Promise<Set<number>>;
  toggle(id: number | null): Promise<UploadedModel[]>;
}

/**
 * Rows of the catalogue that are searched, marked as favourites and narrowed to them. `<app-catalogue-search>` and
 * `<app-catalogue-rows>` draw it; lists of another look take the heart of `<app-heart-button>`.
 */
export class CatalogueList<T extends CatalogueRow> extends MemoryList<T> {
  readonly onlyFavourites = signal(false);
  private readonly marked = signal<ReadonlySet<number | null>>(new Set());
  private readonly jobQueue = inject(JobQueueService);
  private readonly feedback = inject(Feedback);

  constructor(
    read: () => T[] | Promise<T[]>,
    private readonly favourites: Favourites,
    textOf: (row: T) => string = ({ code, name }) => `${code ?? ''}\n${name ?? ''}`,
    /** What narrows the list beside search and favourites. */
    private readonly isSuitable: (row: T) => boolean = () => true,
  ) {
    super(read, textOf);
  }

  isFavourite({ id }: CatalogueRow): boolean {
    return this.marked().has(id);
  }

  async toggleFavourite({ id }: CatalogueRow): Promise<void> {
    try {
      const marks = await this.favourites.toggle(id);
      this.marked.set(await this.favourites.findMarkedIds());
      await this.jobQueue.dispatchSingleEntitySyncBatch(marks);
    } catch (error) {
      await this.feedback.handleError(error, 'favourites');
    }
  }

  protected override isOffered(row: T): boolean {
    return this.isSuitable(row) && (!this.onlyFavourites() || this.isFavourite(row));
  }

  protected override async readRows(): Promise<T[]> {
    const [marked, rows] = await Promise.all([this.favourites.findMarkedIds(), super.readRows()]);
    this.marked.set(marked);
    return rows;
  }
}
