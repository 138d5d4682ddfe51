import { Injectable, Injector, inject, signal } from '@angular/core';
import { utcNow } from '../core/dates';
import { environment } from '../core/environment';
import { isItsOwnFault } from '../core/failure';
import { Feedback } from '../core/feedback';
import { LoggerService } from '../core/logger.service';
import { serializeError } from '../core/serialize-error';
import { readUserName, USER_KEY, userKey } from '../core/signed-in-user';
import { SubscriberBase } from '../core/subscriber-base';
import { Translator } from '../core/translator';
import type { BaseModel } from '../data/base.model';
import { DatabaseService } from '../data/database.service';
import { User } from '../data/entities/accounts';
import { toEntity } from '../data/entity-copy';
import { KeepAwake } from '../platform/keep-awake';
import { KeyValueStorage } from '../platform/key-value-storage';
import { AttachmentService } from '../services/attachments/attachment.service';
import { AppStateService } from '../services/users/app-state.service';
import { AuthService } from '../services/users/auth.service';
import { UserService } from '../services/users/user.service';
import { visitDataEntries } from '../services/users/visit-data';
import { RefusedRecords } from '../sync/refused-records';
import type { RemoteModelService } from '../sync/remote-model.service';
import { RunningSync } from '../sync/running-sync';
import { isOnlyUploads } from '../sync/upload-all';
import { SharedDataService } from './shared-data.service';
import {
  type EntityBeingSynced,
  type SyncInfo,
  type SyncLifecyclePayload,
  type SyncModalOptions,
  type SyncOutcome,
  SyncType,
} from './sync-info';
import { SyncProgress } from './sync-progress';
import { FULL_SYNC, QUICK_SYNC, SPECIFICATION_SYNC, type SyncRun } from './sync-runs';
import { stepsFor, type SyncStep } from './sync-step';
import { fullSyncGroups, quickSyncGroups, specificationSyncSteps } from './sync-steps';
import { entriesOfUser, syncDateEntries, syncEntries } from './user-entries';

type Named = Pick<User, 'username'>;

/** Seconds without an answer: where nothing gets through, a sync must not keep the user from his work for longer. */
const PATIENCE = 30;

/** Runs the long syncs and tells the rest of the app which one is running. */
@Injectable({ providedIn: 'root' })
export class SyncService extends SubscriberBase {
  private readonly storage = inject(KeyValueStorage);
  private readonly keepAwake = inject(KeepAwake);
  private readonly logger = inject(LoggerService);
  private readonly feedback = inject(Feedback);
  private readonly translator = inject(Translator);
  private readonly databaseService = inject(DatabaseService);
  private readonly authService = inject(AuthService);
  private readonly userService = inject(UserService);
  private readonly appState = inject(AppStateService);
  private readonly sharedData = inject(SharedDataService);
  private readonly runningSync = inject(RunningSync);
  private readonly refusedRecords = inject(RefusedRecords);
  private readonly injector = inject(Injector);

  private isSyncing = false;
  private syncType: SyncType | null = null;
  private entityBeingSynced: EntityBeingSynced = { table: null, uuid: null };
  private syncSteps: SyncStep[] = [];
  private readonly hasStalled = signal(false);
  private patience?: ReturnType<typeof setTimeout>;

  constructor() {
    super();
    this.followSyncs();
    this.followProgress();
  }

  getSyncInfo(): SyncInfo {
    const info = { is_syncing: this.isSyncing, type: this.syncType };
    if (this.syncType !== SyncType.SINGLE_ENTITY) return info;
    return { ...info, entity_being_synced: this.entityBeingSynced };
  }

  isSynchronising(): boolean {
    return this.isSyncing;
  }

  /** While a long sync runs, screens do not let the user change records. */
  isDbWritingEventsBlocked(): boolean {
    return this.isSyncing && this.syncType !== SyncType.SINGLE_ENTITY && !this.hasStalled();
  }

  // The syncs; each answers false when it did not run because another one was running

  synchroniseP(): Promise<boolean> {
    return this.run(FULL_SYNC, async (user, latest) => {
      await this.initializeSynchronization(latest ? await this.refreshUser(user) : user);
      if (latest) await this.readAnewForTeam(user);
      return this.syncSteps;
    });
  }

  synchorniseSpecifications(): Promise<boolean> {
    return this.run(SPECIFICATION_SYNC, async () => specificationSyncSteps);
  }

  quickSyncP(): Promise<boolean> {
    return this.run(QUICK_SYNC, async user => {
      this.initializeQuickSync(user);
      return this.syncSteps;
    });
  }

  async initializeSynchronization(user: User): Promise<void> {
    const edition = this.appState.state.appInfo?.name;
    if (user.roles?.data && edition) this.syncSteps = stepsFor(fullSyncGroups[edition], user);
  }

  initializeQuickSync(user: User): void {
    if (user.roles?.data) this.syncSteps = stepsFor(quickSyncGroups, user);
  }

  /** Shows the progress when asked to and runs the sync; a failure is answered, never thrown. */
  async openSyncModal({
    syncType = SyncType.FULL,
    uiFeedback = false,
    isResume = false,
  }: SyncModalOptions = {}): Promise<SyncOutcome> {
    try {
      if (uiFeedback) await this.injector.get(SyncProgress).present();
      if (isResume) return { failed: false };
      if (syncType === SyncType.FULL) this.events.publish('sync:trigged');
      const ran = await this.runOfType(syncType);
      return { failed: false, skipped: !ran };
    } catch (error) {
      return { failed: true, error };
    }
  }

  triggerSync({ uiFeedback = false } = {}): Promise<SyncOutcome> {
    return this.openSyncModal({ uiFeedback });
  }

  // Dates and the user's data

  getLatestSyncDateP(user?: Named): Promise<string | null> {
    return this.readDate(FULL_SYNC, user);
  }

  setLatestSyncDateP(user?: Named): Promise<void> {
    return this.writeDate(FULL_SYNC, user);
  }

  async removeLatestSyncDate(user?: Named): Promise<void> {
    await this.storage.remove(await this.dateKey(FULL_SYNC, user));
  }

  getLatestQuickSyncDate(user?: Named): Promise<string | null> {
    return this.readDate(QUICK_SYNC, user);
  }

  setLatestQuickSyncDate(user?: Named): Promise<void> {
    return this.writeDate(QUICK_SYNC, user);
  }

  /** The next syncs read every model from the beginning. */
  async resetLatestSyncDates(date = environment.synchronisation.initialDate): Promise<void> {
    const keys = syncDateEntries(await this.storage.keys(), await readUserName(this.storage));
    for (const key of keys) if ((await this.storage.get<string>(key))! > date) await this.storage.set(key, date);
  }

  /** For a database that begins empty: the next sync is the user's first. */
  async forgetSyncs({ username }: Named): Promise<void> {
    const keys = await this.storage.keys();
    for (const key of [...syncEntries(keys, username), ...visitDataEntries(keys)]) await this.storage.remove(key);
  }

  async eraseUserData(): Promise<void> {
    const section = 'erase-user-data';
    void this.logger.debug({ section }, 'User has requested an app data clean up');
    const attachments = this.injector.get(AttachmentService);
    // Known as long as there is a database; one that cannot be read is erased all the same.
    const files = await attachments.findFileNames().catch(() => []);
    let error: unknown;
    const isDeleted = await this.databaseService.deleteDbFile({ section }).catch(reason => {
      error = serializeError(reason);
      return false;
    });
    if (!isDeleted) {
      const logId = await this.logger.error({ section, error }, 'The database file could not be deleted.');
      return this.feedback.presentErrorToast({ options: { logId } });
    }
    for (const name of files) await attachments.removeFile(name);
    void this.logger.debug({ section }, 'Cleaning local storage');
    await this.resetUserLocalStorage();
    void this.logger.debug({ section }, 'Logging out the user');
    this.events.publish('logout:trigger');
  }

  async resetUserLocalStorage(user?: Named): Promise<void> {
    const username = user?.username ?? (await readUserName(this.storage));
    const keys = await this.storage.keys();
    for (const key of [...entriesOfUser(keys, username), ...visitDataEntries(keys)]) await this.storage.remove(key);
  }

  // The frame of every long sync

  private async run(
    run: SyncRun,
    prepare: (user: User, latest: string | null) => Promise<SyncStep[]>,
  ): Promise<boolean> {
    if (this.isSyncing) return false;
    const payload: SyncLifecyclePayload = { sync_type: run.type };
    const log = (details: object, message: string) =>
      void this.logger.debug({ ...details, section: run.type }, message);
    this.events.publish('sync:started', payload);
    this.runningSync.startedAt = utcNow();
    try {
      await this.keepAwake.keepAwake();
      const user = await this.authService.getAuthenticatedUserP();
      if (!user) throw new Error('No user is signed in');
      const latest = await this.readDate(run, user);
      log({ latest_sync_date: latest }, run.started);
      const steps = await prepare(user, latest);
      this.sharedData.setSyncState({ progress: run.firstProgress });
      let failure: unknown;
      for (const [index, step] of steps.entries()) {
        const notDone = await this.runStep(step, user);
        failure ??= notDone;
        this.sharedData.setSyncState({ progress: (index + 1) / steps.length });
      }
      await this.refusedRecords.forgetSettled();
      if (failure) throw failure;
      await this.writeDate(run, user);
    } catch (error) {
      log({ error: JSON.stringify(serializeError(error)) }, run.failed);
      this.events.publish('sync:finished', { ...(error as object), ...payload, failed: true });
      throw error;
    } finally {
      this.runningSync.startedAt = null;
      this.refusedRecords.tell();
      await this.keepAwake.allowSleepAgain();
    }
    this.events.publish('sync:finished', payload);
    this.events.publish('view:update', payload);
    void this.logger.info({ section: run.type }, run.completed);
    return true;
  }

  private runOfType(syncType: SyncType): Promise<boolean> {
    if (syncType === SyncType.FULL) return this.synchroniseP();
    if (syncType === SyncType.SPECIFICATIONS) return this.synchorniseSpecifications();
    return Promise.resolve(false);
  }

  /** Permissions may have changed since the last sync, and they decide what is downloaded. */
  private async refreshUser({ username }: Named): Promise<User> {
    const user = toEntity(User, await this.userService.remoteWhoAmIP(PATIENCE));
    // Who has logged out meanwhile must not be signed in again. The database closes before his entry goes.
    const isSignedIn = (await readUserName(this.storage)) === username && this.databaseService.isConnected();
    if (!isSignedIn) throw new Error('No user is signed in');
    const storing = this.storage.set(USER_KEY, user);
    this.events.publish('user:updated', user);
    await storing;
    return user;
  }

  /**
   * Answers the failure of what the server does not take, or does not give of one table. It may never do so: the other
   * tables come all the same. When that one comes at last, they begin again where it had stopped.
   */
  private async runStep({ service, run, downloads }: SyncStep, { username }: Named): Promise<unknown> {
    const model = this.injector.get(service) as Partial<RemoteModelService<BaseModel>>;
    const table = downloads && model.modelStorageKey;
    const key = userKey(username, 'synchronisation.missing');
    const missing = (await this.storage.get<unknown[]>(key)) ?? [];
    const isMissing = !!table && missing.includes(table);
    const stoppedAt = isMissing ? await model.getLatestSyncDateP?.() : null;
    try {
      await run(this.injector);
    } catch (error) {
      if (isOnlyUploads(error)) return error;
      if (!isItsOwnFault(error)) throw error;
      if (table && !isMissing) await this.storage.set(key, [...missing, table]);
      return error;
    }
    if (!isMissing) return undefined;
    await this.resetLatestSyncDates(stoppedAt ?? undefined);
    const others = missing.filter(name => name !== table);
    await this.storage.set(key, others);
    return undefined;
  }

  /** What belongs to people who are new in the user's team is mostly older than his last sync. */
  private async readAnewForTeam(user: User): Promise<void> {
    const key = userKey(user.username, 'synchronisation.team');
    const known = await this.storage.get<number[]>(key);
    const team = (await this.userService.getMinionsTree({ user })).map(({ id }) => id!);
    if (known && team.some(id => !known.includes(id))) await this.resetLatestSyncDates();
    await this.storage.set(key, team);
  }

  private async readDate(run: SyncRun, user?: Named): Promise<string | null> {
    return this.storage.get<string>(await this.dateKey(run, user));
  }

  private async writeDate(run: SyncRun, user?: Named): Promise<void> {
    await this.storage.set(await this.dateKey(run, user), utcNow());
  }

  private async dateKey({ dateKey }: SyncRun, user?: Named): Promise<string> {
    return userKey(user?.username ?? (await readUserName(this.storage)), dateKey);
  }

  private followSyncs(): void {
    this.subscribers.push(
      this.events.subscribe('sync:started', payload => {
        this.isSyncing = true;
        this.awaitProgress();
        if (!payload) return;
        this.syncType = payload.sync_type ?? null;
        this.entityBeingSynced = payload.entity_being_synced ?? { table: null, uuid: null };
      }),
      this.events.subscribe('sync:finished', () => {
        this.isSyncing = false;
        clearTimeout(this.patience);
        this.syncType = null;
        this.entityBeingSynced = { table: null, uuid: null };
      }),
    );
  }

  private awaitProgress(): void {
    clearTimeout(this.patience);
    this.hasStalled.set(false);
    if (this.isSyncing) this.patience = setTimeout(() => this.hasStalled.set(true), PATIENCE * 1000);
  }

  private followProgress(): void {
    const showPages = (paginationText: string) => {
      this.awaitProgress();
      this.sharedData.setSyncState({ paginationText });
    };
    this.subscribers.push(
      this.events.subscribe('sync:model', async ({ model, message }) => {
        this.awaitProgress();
        const text = await this.translator.translate(message);
        this.sharedData.setSyncState({ totalProgressMessage: `${model} - ${text}` });
      }),
      this.events.subscribe('sync:pagination-info', ({ count, current_page, total }) =>
        showPages(`${count * current_page} / ${total}`),
      ),
      this.events.subscribe('sync:pagination-done', () => showPages(' ')),
      this.events.subscribe('sync:donwload-progress', ({ current, total }) => showPages(`${current} / ${total}`)),
    );
  }
}
