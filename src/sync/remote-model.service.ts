import { inject } from '@angular/core';
import { addSeconds, utcNow } from '../core/dates';
import { environment } from '../core/environment';
import { isMissing } from '../core/failure';
import { userKey } from '../core/signed-in-user';
import type { BaseModel } from '../data/base.model';
import { asList, type OneOrMany, type Writable } from '../data/local-model.service';
import type { RemoteFindParams } from '../data/remote-params';
import { isHidden } from '../data/row-stamps';
import type { LocalRuleQuery, RuleGroup } from '../data/sql/rule-query';
import { allOf, is } from '../data/sql/rules';
import { compareRow, compareRows, type MemberConversion } from './comparison';
import { checkRowsOnServer, hideUnlistedBelow, hideUnlistedRows } from './deletion-check';
import { changedColumns } from './log-changes';
import { findLocalChanges } from './local-changes';
import { synchroniseOneWay } from './one-way-sync';
import { quickSync } from './quick-sync';
import type { RemoteRule, RemoteRuleQuery } from '../data/remote-params';
import { all, changedSince, isIn } from './remote-queries';
import { RefusedRecords } from './refused-records';
import { RemoteResource, type Row } from './remote-resource';
import { uploadOrRenew } from './renewed-upload';
import { RunningSync } from './running-sync';
import { storeFromServer, type StoreOptions } from './store-from-server';
import { synchroniseTwoWay, uploadDue } from './two-way-sync';
import type { NotTaken } from './upload-all';
import { removeAfterDeletion } from './upload';

/** Stored beside the date of the last download: the parents that it asked for. */
const PARENTS = 'parents';

export interface SingleSyncOptions {
  syncId?: string;
}

/** One table that is synchronised with the main back end. A service of an entity declares its table, path and filter. */
export abstract class RemoteModelService<T extends BaseModel> extends RemoteResource<T> {
  /** Seconds that must pass between two downloads. */
  readonly minTimeBetweenSync: number = 0;
  /** What the device takes from the answer to a first upload. */
  readonly copyBackFields: string[] = ['id', 'owner_id'];

  readonly stepColumns: string[] = [];
  readonly filledWith: Record<string, string> = {};

  readonly refusedRecords = inject(RefusedRecords);
  private readonly runningSync = inject(RunningSync);
  private readonly askedParents = new Map<string, readonly unknown[]>();

  /** Narrows the local changes that a sync uploads; none: all of them. */
  getLocalRules(): Promise<RuleGroup | null> {
    return Promise.resolve(null);
  }

  /** Local rows changed since the date that the server has not seen. */
  async getLocalDataP(since: string): Promise<T[]> {
    return findLocalChanges(this, since, await this.getLocalRules());
  }

  /** Stores the related rows that an answer carried. */
  async syncIncludesP(data: OneOrMany<Writable<T>>): Promise<OneOrMany<T>> {
    return data as OneOrMany<T>;
  }

  /** `upsertLocalP` that also stores the related rows an answer carried, and logs. Both answer what was stored. */
  async storeAndLog<D extends OneOrMany<Writable<T>>>(data: D): Promise<D extends unknown[] ? T[] : T> {
    const old = Array.isArray(data) ? null : await this.findOneLocalP({ uuid: data.uuid ?? '', deleted_at: null });
    const stored = await this.upsertLocalP(data);
    this.logUpsertLocal({ oldModel: old, data, newModel: stored });
    if (this.apiIncludes.length) await this.syncIncludesP(data);
    return stored;
  }

  /** Everything that arrives from the server is stored here. */
  storeFromServer(rows: object[], options: StoreOptions = {}): Promise<T[]> {
    return storeFromServer(this, rows as Row[], options);
  }

  // Uploads

  syncToRemoteP(uuid: string, model: Writable<T>, fields: string[] = this.copyBackFields): Promise<T> {
    return uploadOrRenew(this, uuid, model as T, fields.length ? fields : this.copyBackFields);
  }

  async singleEntitySync(model: T, { syncId }: SingleSyncOptions = {}): Promise<T> {
    const details = { modelClass: this.getModelClassName(), uuid: model.uuid, sync_id: syncId };
    if (!model.needsSync()) {
      this.slog('info', details, 'Model skipped. It is already synced.', 'single-sync');
    } else if (isHidden(model)) {
      await this.deleteLocalP(model);
    } else if (model.deleted_at) {
      await this.deleteRemoteP(model.uuid);
      await removeAfterDeletion(this, model);
      this.slog('info', details, 'Model deleted from both remote and local.', 'single-sync');
    } else {
      await this.syncToRemoteP(model.uuid, model);
      this.slog('info', details, 'Remote saved the model.', 'single-sync');
    }
    return model;
  }

  /** Sends changes of a table that this user does not download. Answers what the server did not take. */
  uploadDueP(due: T[]): Promise<NotTaken[]> {
    return uploadDue(this, due);
  }

  // Synchronisation of the whole table

  synchroniseP(): Promise<void> {
    return synchroniseTwoWay(this);
  }

  synchroniseOneWayP(): Promise<void> {
    return synchroniseOneWay(this);
  }

  quickSyncP(): Promise<void> {
    return quickSync(this);
  }

  async checkForRemoteModelsAccess(): Promise<void> {
    await this.publishProgress('checkingRemoteForAccess');
    await this.checkForRemoteDeletedData();
    await this.publishProgress('done');
  }

  checkForRemoteDeletedData(): Promise<void> {
    return checkRowsOnServer(this);
  }

  removeRemoteDeletedLocalData(localQuery?: RuleGroup, remoteQuery?: RemoteRule | RemoteRuleQuery): Promise<void> {
    return hideUnlistedRows(this, localQuery, remoteQuery);
  }

  removeUnlistedBelow(column: keyof T & string, parents: readonly (string | number)[]): Promise<void> {
    return hideUnlistedBelow(this, column, parents);
  }

  /** Whether a row could not be read because it was deleted on the server: it is hidden then, and nobody asks again. */
  async hideIfGone(uuid: string, error: unknown): Promise<boolean> {
    if (!isMissing(error)) return false;
    await this.removeRemoteDeletedLocalData(allOf(is('uuid', uuid)));
    return !(await this.findOneLocalP({ uuid, deleted_at: null }));
  }

  compareLocalAndRemoteModel(uuid: string, leftOut: string[] = []): Promise<void> {
    return compareRow(this, uuid, leftOut);
  }

  compareLocalAndRemoteModels(
    leftOut: string[],
    conversions: MemberConversion[],
    remoteQuery: RemoteFindParams,
    localQuery: LocalRuleQuery,
  ): Promise<void> {
    return compareRows(this, leftOut, conversions, remoteQuery, localQuery);
  }

  /**
   * What changed since the date below these parents. One that no download has asked for yet may be new to this device,
   * while what belongs to it is old: all of that comes. `list` tells lists of parents apart where a table has several.
   */
  protected async changesBelow(
    field: string,
    type: RemoteRule['type'],
    parents: readonly unknown[],
    since: string,
    list = PARENTS,
  ): Promise<RemoteRuleQuery[]> {
    this.askedParents.set(list, parents);
    const known = await this.readParents(list);
    const { old = [], fresh = [] } = Object.groupBy(parents, parent => (known.has(parent) ? 'old' : 'fresh'));
    return [
      { values: fresh, date: environment.synchronisation.initialDate },
      { values: old, date: since },
    ]
      .filter(({ values }) => values.length)
      .map(({ values, date }) => all(isIn(field, type, values), changedSince(date)));
  }

  /** Whose rows have been downloaded. Of others the server may have some that are not here yet. */
  async readParents(list = PARENTS): Promise<Set<unknown>> {
    return new Set(await this.storage.get<unknown[]>(await this.dateKey(list)));
  }

  /** The requests for these changes, each with the same further parameters. */
  protected async paramsBelow(
    field: string,
    type: RemoteRule['type'],
    parents: readonly unknown[],
    since: string,
    more: Omit<RemoteFindParams, 'query'> = {},
  ): Promise<RemoteFindParams[]> {
    return (await this.changesBelow(field, type, parents, since)).map(query => ({ ...more, query }));
  }

  // Sync dates

  getLatestSyncDateP(): Promise<string | null> {
    return this.readDate('date');
  }

  async getLatestQuickSyncDate(user?: { username: string }): Promise<string> {
    return (await this.readDate('quick_sync_date', user)) ?? environment.synchronisation.initialDate;
  }

  async checkIsSyncedP(): Promise<boolean> {
    return !!(await this.getLatestSyncDateP());
  }

  async removeLatestSyncDate({
    user,
    reset = false,
  }: { user?: { username: string }; reset?: boolean } = {}): Promise<void> {
    const key = await this.dateKey('date', user);
    if (reset) await this.storage.set(key, environment.synchronisation.initialDate);
    else await this.storage.remove(key);
  }

  /** The server compares the download date with times of its own clock, which may be behind the device's. */
  async storeSyncDate(name: 'date' | 'quick_sync_date', date: string): Promise<void> {
    const begun = this.runningSync.startedAt ?? date;
    // The clock was set back meanwhile: what changes until then would never be asked for.
    if (begun > utcNow()) return;
    const stored = name === 'date' ? addSeconds(begun < date ? begun : date, -this.httpNative.serverDelay) : date;
    await this.storage.set(await this.dateKey(name), stored);
    if (name !== 'date') return;
    for (const [list, parents] of this.askedParents) await this.storage.set(await this.dateKey(list), parents);
  }

  async publishProgress(step: string): Promise<void> {
    const model = await this.getI18nModelName();
    this.events.publish('sync:model', { model, message: `synchronisation.message.progress.${step}` });
  }

  async publishModelEnd(): Promise<void> {
    this.events.publish('sync:model-end', { model: await this.getI18nModelName() });
  }

  private async readDate(name: string, user?: { username: string }): Promise<string | null> {
    return this.storage.get<string>(await this.dateKey(name, user));
  }

  private async dateKey(name: string, user?: { username: string }): Promise<string> {
    const username = (user ?? (await this.getAuthenticatedUserP()))?.username ?? '';
    return userKey(username, `synchronisation.${this.modelStorageKey}.${name}`);
  }

  logUpsertLocal({
    oldModel,
    data,
    newModel,
  }: {
    oldModel: T | null;
    data: OneOrMany<Writable<T>>;
    newModel: OneOrMany<T>;
  }): void {
    if (Array.isArray(newModel)) {
      this.slog('debug', { action: 'create', number: asList(data).length }, 'Mass create local models', 'model');
      return;
    }
    const { before, after } = changedColumns(this.getTableColumns(), oldModel, newModel);
    const details = { action: oldModel ? 'update' : 'create', uuid: newModel.uuid, old: before, new: after };
    this.slog('debug', details, oldModel ? 'Update local model' : 'Create local model', 'model');
  }
}
