/*
 * Downloads the pick-list values that a user needs, stores them locally and answers look-ups from
 * there. A synchronisation first checks the user's last date, then stores the ordinary lists, then
 * the case lists for coatings users, and writes the date only at the end. Look-ups by type go
 * through a memory that is thrown away after each upsert and whenever a database is opened.
 */
import { Injectable, inject } from '@angular/core';
import type { Observable } from 'rxjs';
import { secondsApart, utcNow } from '../../core/dates';
import { environment } from '../../core/environment';
import { Events } from '../../core/events';
import { HttpNativeService } from '../../core/http-native.service';
import { parseJson } from '../../core/json';
import { maskSecrets } from '../../core/mask';
import { userKey } from '../../core/signed-in-user';
import { streamOf } from '../../core/streams';
import { isCoatings } from '../../data/entities/accounts';
import type { User } from '../../data/entities/accounts';
import { StandardListItem } from '../../data/entities/system';
import { toEntity } from '../../data/entity-copy';
import { LocalModelService, type OneOrMany, type Writable } from '../../data/local-model.service';
import { allOf, among } from '../../data/sql/rules';
import { readStoredUser } from '../users/stored-user';
import {
  CASE_LISTS,
  type CaseStandardListEntry,
  type CaseStandardListItem,
  selectCaseItems,
  toLocalItem,
} from './case-lists';
import { wantedLists } from './wanted-lists';

export type StdListId = number;

export interface StandardListOptionsEntry {
  name: string;
  options: Record<string, string>;
}

/** Coded pick-list values: downloaded once a day, asked by type and by id. */
@Injectable({ providedIn: 'root' })
export class StdListService extends LocalModelService<StandardListItem> {
  readonly modelType = StandardListItem;
  readonly tableAlias = 'std_list_item';
  readonly modelStorageKey = 'std_list_item';
  /**
   * In seconds: one day.
   */
  readonly minTimeBetweenSync = 86400;
  readonly stdListCaseTypes = CASE_LISTS;
  /**
   * Empty until a user with roles has been seen; with an empty list, wantedItems keeps nothing of
   * a download.
   */
  standardListTypes: string[] = [];

  private readonly httpNative = inject(HttpNativeService);
  private readonly events = inject(Events);

  /**
   * Rows by type. The map is replaced, not cleared, so that a read still under way fills the old
   * map and cannot bring stale rows into the new one.
   */
  private known = new Map<string, StandardListItem[]>();

  constructor() {
    super();
    this.events.subscribe('database:opened', () => void (this.known = new Map()));
  }

  // Look-ups

  /** Nearly every page asks for some; they change with a download only. */
  async findLocalStdListP(type: string): Promise<StandardListItem[]> {
    // One that is replaced meanwhile takes no old rows.
    const { known } = this;
    const items = known.get(type) ?? (await this.findLocalP({ type }));
    // An empty result is not remembered, so a type asked for before its download is looked up
    // again next time.
    if (items.length) known.set(type, items);
    // A copy, so that a caller may sort or change the array without touching the remembered one.
    return [...items];
  }

  /** What was asked before, so that a field has its choices from the first moment. */
  alreadyKnown(type: string): StandardListItem[] {
    // This is the remembered array itself, not a copy, so callers must leave it unchanged.
    return this.known.get(type) ?? [];
  }

  override async upsertLocalP<D extends OneOrMany<Writable<StandardListItem>>>(data: D) {
    try {
      return await super.upsertLocalP(data);
    } finally {
      // Dropped after the write, since a look-up during it could still remember old rows, and also
      // when the write fails.
      this.known = new Map();
    }
  }

  /** Items of the case lists have no id, so an empty id must not find them. */
  async findStdListByIdP(id: StdListId | null | undefined): Promise<StandardListItem | null> {
    return id ? this.findOneLocalP({ id }) : null;
  }

  findStdListByIds(ids: StdListId[]): Observable<StandardListItem[]> {
    return streamOf(this.findLocalWhereP(allOf(among('id', ids))));
  }

  attachStdListItemValueTo<M extends object | null>(
    record: M,
    type: string,
    idField: string,
    valueField: string,
  ): Observable<M> {
    // The record itself is changed and handed back. A missing id, an unknown item and an empty
    // value all give null, so an older value in that field does not linger.
    const attach = async () => {
      if (!record) return record;
      const id = (record as Record<string, unknown>)[idField];
      const item = id ? await this.findOneLocalP({ type, id }) : null;
      return Object.assign(record, { [valueField]: item?.value || null });
    };
    return streamOf(attach());
  }

  specificationsTypesIdsToValue(idsText: string): Observable<string[]> {
    const type = 'SelectionSpecificationTypes';
    // Each id is looked up on its own, which keeps the order and the number of the ids: '[6,5]'
    // with only 5 known gives an empty text and then the value of 5.
    const valueOf = async (id: StdListId) => (await this.findOneLocalP({ type, id }))?.value ?? '';
    return streamOf(Promise.all(parseJson<StdListId[]>(idsText, []).map(valueOf)));
  }

  // Download

  initializeStandardLists(user: User): void {
    // Without roles the earlier choice of lists stays as it is.
    if (user.roles?.data) this.standardListTypes = wantedLists(user);
  }

  async synchroniseOneWayP(): Promise<void> {
    await this.publishProgress('fetchRemote');
    const user = await readStoredUser(this.storage);
    // The date is kept per user, so one user's download does not hold back another's on the same
    // device.
    const dateKey = userKey(user?.username ?? '', `synchronisation.${this.modelStorageKey}.date`);
    if (await this.isRecent(dateKey)) return;
    if (user) this.initializeStandardLists(user);
    const lists = await this.findRemoteStandardLists();
    void this.logger.info({ number: lists.length }, 'All standard list items retrieved, upserting them.');
    await this.publishProgress('updateLocal');
    await this.upsertLocalP(this.wantedItems(lists));
    if (user && isCoatings(user)) {
      void this.logger.debug('User has COATINGS business area, syncing case std list one way.');
      await this.syncCaseStandardLists();
    }
    await this.publishProgress('done');
    // Must stay behind both downloads: if either throws, no new date is stored and the next call
    // tries again.
    await this.storage.set(dateKey, utcNow());
    this.events.publish('standard-lists:stored');
  }

  async syncCaseStandardLists(): Promise<void> {
    const lists = await selectCaseItems(await this.findRemoteCaseStandardLists(this.stdListCaseTypes));
    await this.upsertLocalP(
      lists.flatMap(({ name, items }) => items.map(item => this.convertCaseStdListItemToLocalStdListItem(item, name))),
    );
  }

  async findRemoteCaseStandardLists(names: string[]): Promise<CaseStandardListEntry[]> {
    const { baseUrl, prefix, version } = environment.sls;
    const params = { filter: this.buildCaseStdListFilter(names) };
    const body = await this.read(`${baseUrl}/${prefix}/${version}/stdlists`, params, { names });
    // Takes the entries either wrapped in 'data' or as the bare body; no body gives an empty list.
    return body?.data ?? body ?? [];
  }

  /**
   * For ['case_source'] this gives {"where":{"or":[{"name":"case_source"}]}}.
   */
  buildCaseStdListFilter(names: string[]): string {
    return JSON.stringify({ where: { or: names.map(name => ({ name })) } });
  }

  convertCaseStdListItemToLocalStdListItem(item: CaseStandardListItem, list: string): StandardListItem {
    return toEntity(StandardListItem, toLocalItem(item, list));
  }

  buildStandardListItem(id: StdListId, uuid: string, type: string, value: string): StandardListItem {
    return toEntity(StandardListItem, { id, uuid, type, value });
  }

  private async findRemoteStandardLists(): Promise<StandardListOptionsEntry[]> {
    const { baseUrl, prefix } = environment.api;
    const body = await this.read(`${baseUrl}/${prefix}/standard-list-options`);
    // An answer of the wrong shape stops the synchronisation before anything is stored, whereas an
    // empty body counts as no lists.
    if (body && !Array.isArray(body.data)) throw new Error('The answer holds no standard lists.');
    return body?.data ?? [];
  }

  /**
   * The key of an option serves as both id and uuid: { 350001: 'Planned' } becomes id 350001 with
   * uuid '350001'.
   */
  private wantedItems(lists: StandardListOptionsEntry[]): StandardListItem[] {
    return lists
      .filter(({ name }) => this.standardListTypes.includes(name))
      .flatMap(({ name, options }) =>
        Object.entries(options).map(([id, value]) => this.buildStandardListItem(Number(id), id, name, value)),
      );
  }

  private async isRecent(dateKey: string): Promise<boolean> {
    const last = await this.storage.get<string>(dateKey);
    // No stored date counts as infinitely old, so a first synchronisation is due. An age of 86399
    // is recent, 86400 is not.
    const age = last ? secondsApart(utcNow(), last) : Infinity;
    if (age >= this.minTimeBetweenSync) return false;
    const details = { section: 'full-sync', model_name: this.getModelClassName(), last_sync_date: last, age };
    void this.logger.debug(details, 'Skipping one-way sync because it was synced recently');
    return true;
  }

  /** The parsed body, or null when the answer has none. */
  private async read(url: string, params: Record<string, string> = {}, details: object = {}) {
    const { headers } = await this.getRequestOptionsHeaderObject();
    // The headers are masked for the log only; the request below sends them as they are.
    void this.logger.debug(
      { section: 'standard-lists', url, method: 'GET', params, ...details, headers: maskSecrets(headers) },
      'Fetching standard lists.',
    );
    const { data } = await this.httpNative.get(url, params, headers);
    return data ? JSON.parse(data) : null;
  }

  private async publishProgress(step: string): Promise<void> {
    const model = await this.getI18nModelName();
    this.events.publish('sync:model', { model, message: `synchronisation.message.progress.${step}` });
  }
}
