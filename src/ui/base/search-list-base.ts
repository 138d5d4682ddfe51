import { ErrorHandler, inject, signal } from '@angular/core';
import { SyncType } from '../../background/sync-info';
import type { LocalModelService } from '../../data/local-model.service';
import type { LeftJoinSpec, LocalRuleQuery, RuleGroup } from '../../data/sql/rule-query';
import { allOf } from '../../data/sql/rules';
import type { ListSource } from '../list/list-source';
import { BasePage } from './base-page';
import { LatestLoad } from './latest-load';
import { narrowed, searchGroup } from './list-query';

interface ScrollEvent {
  target: { complete(): Promise<void> };
}

/** A list of one local table that is read page by page and searched; its rows may hold joined columns beside their own. */
export abstract class SearchListBase<T extends object, Row extends T = T> extends BasePage implements ListSource<Row> {
  protected abstract readonly dataSetService: LocalModelService<T>;

  readonly dataSet = signal<Row[]>([]);
  readonly total = signal<number | undefined>(undefined);
  /** There are rows below the ones that show. */
  readonly hasMore = signal(false);
  readonly isLoading = signal(false);
  readonly hasFailed = signal(false);

  /** A sync adds, changes and takes away rows while they show. Pick lists leave them where the user is about to tap. */
  protected readonly followsSyncs: boolean = false;
  /** Joins give several rows for one record, so only a page that isn't full is the last. */
  protected readonly repeatsRecords: boolean = false;

  dataSetLimit = 20;
  whereQuery?: LocalRuleQuery;
  relations: LeftJoinSpec[] = [];
  searchPropertyName = 'name';
  searchTerm = '';
  uses_wild_card_searches = false;
  page = 1;

  private readonly errorHandler = inject(ErrorHandler);
  private readonly loads = new LatestLoad();
  private seen = new Set<unknown>();
  /** How many rows a refresh is to read. */
  private wanted = 0;
  /** It was read while a download was still bringing rows. */
  protected isCutShort = false;

  override ionViewWillEnter(): void {
    this.subscribeToViewUpdate();
    void (this.dataSet().length ? this.refresh() : this.reload());
  }

  /** A list opened before all its rows have come fills itself. */
  override updatePageContent(): void {
    if (!this.dataSet().length || this.isCutShort) void this.reload();
    else if (this.followsSyncs) void this.refresh();
  }

  ionViewWillLeave(): void {
    this.unsubscribeFromDataChange();
  }

  unsubscribeFromDataChange(): void {
    this.loads.cancel();
    this.isLoading.set(false);
  }

  getWhereQuery(): LocalRuleQuery {
    return this.whereQuery ?? allOf();
  }

  getRelations(): LeftJoinSpec[] {
    return this.relations;
  }

  getSearchPropertyName(): string {
    return this.searchPropertyName;
  }

  getSearchTermQueryRules(): RuleGroup {
    return searchGroup(this.searchTerm, this.getSearchPropertyName(), this.uses_wild_card_searches);
  }

  onInputSearchTerm(event: Event): Promise<void> {
    this.searchTerm = (event.target as HTMLInputElement).value ?? '';
    return this.reload();
  }

  async reload(): Promise<void> {
    await this.show(true, rows => rows);
  }

  /** Reads as many rows as show again, with what a sync has brought or taken; the user stays where he reads. */
  protected async refresh(): Promise<void> {
    // A scroll that was loading more ends here, and one that comes meanwhile finds its rows as well.
    this.wanted = this.dataSet().length + (this.isLoading() ? this.dataSetLimit : 0);
    const rows: Row[] = [];
    try {
      do {
        const next = await this.loadDataSetP(!rows.length);
        if (!next) return;
        rows.push(...next);
      } while (rows.length < this.wanted && this.hasMore());
      this.dataSet.set(rows);
    } catch (error) {
      this.errorHandler.handleError(error);
    }
  }

  /** A scroll that comes while a load runs is answered by that load. */
  async loadMoreData(event?: ScrollEvent | Event): Promise<void> {
    if (this.isLoading()) this.wanted += this.dataSetLimit;
    else await this.show(false, rows => [...this.dataSet(), ...rows]);
    await (event as ScrollEvent | undefined)?.target.complete?.();
  }

  /** The rows of the next page; null when a newer load has begun meanwhile. */
  async loadDataSetP(reset = true): Promise<Row[] | null> {
    const isLatest = this.loads.begin();
    this.isLoading.set(true);
    this.hasFailed.set(false);
    try {
      return await this.readPage(reset, isLatest);
    } catch (error) {
      if (!isLatest()) return null;
      this.hasFailed.set(true);
      throw error;
    } finally {
      if (isLatest()) this.isLoading.set(false);
    }
  }

  /** Reads what the query depends on, before each first page. */
  protected prepareQuery(): void | Promise<void> {}

  /** Pages add to the rows read, or leave some out. */
  protected prepareRows(rows: Row[]): Row[] | Promise<Row[]> {
    return rows;
  }

  private async show(reset: boolean, merge: (rows: Row[]) => Row[]): Promise<void> {
    try {
      const rows = await this.loadDataSetP(reset);
      if (rows) this.dataSet.set(merge(rows));
    } catch (error) {
      this.errorHandler.handleError(error);
    }
  }

  private async readPage(reset: boolean, isLatest: () => boolean): Promise<Row[] | null> {
    if (reset) {
      this.isCutShort = this.synchronisationService.getSyncInfo().type === SyncType.FULL;
      await this.prepareQuery();
    }
    const query = this.buildQuery();
    const limit = query.limit ?? this.dataSetLimit;
    const counting = (!reset && this.total()) || this.countRows(query);
    const seen = new Set(reset ? [] : this.seen);
    let page = reset ? 1 : this.page;
    for (;;) {
      const offset = this.dataSetLimit * (page++ - 1);
      const read = this.dataSetService.findLocalWhereP({ ...query, limit, offset }, this.getRelations());
      const [raw, total] = (await Promise.all([read, counting])) as [Row[], number];
      raw.forEach(row => seen.add((row as { uuid?: string }).uuid ?? row));
      const isComplete = raw.length < limit || (!this.repeatsRecords && seen.size >= total);
      const rows = await this.prepareRows(raw);
      if (!isLatest()) return null;
      // A page that was left out as a whole shows nothing that could be scrolled.
      if (!rows.length && !isComplete) continue;
      this.seen = seen;
      this.page = page;
      this.total.set(total);
      this.hasMore.set(!isComplete);
      return rows;
    }
  }

  private buildQuery(): LocalRuleQuery {
    const query = this.getWhereQuery();
    return this.searchTerm ? narrowed(query, this.getSearchTermQueryRules()) : query;
  }

  /** Some services read only a part of their table, such as the rows valid today; the count must agree. */
  private countRows(query: LocalRuleQuery): Promise<number> {
    const readRules = this.dataSetService.getReadRules();
    return this.dataSetService.countWhereP(readRules ? narrowed(query, readRules) : query, this.getRelations());
  }
}
