import { Injectable, Injector, inject, signal } from '@angular/core';
import { firstValueFrom } from 'rxjs';
import { environment } from '../core/environment';
import { LoggerService } from '../core/logger.service';
import { serializeError } from '../core/serialize-error';
import { readUserName, userKey } from '../core/signed-in-user';
import { SubscriberBase } from '../core/subscriber-base';
import type { BaseModel } from '../data/base.model';
import { DatabaseService } from '../data/database.service';
import { DUE, isDue, isHidden } from '../data/row-stamps';
import { quote } from '../data/sql/identifiers';
import { KeyValueStorage } from '../platform/key-value-storage';
import { AppName, AppStateService } from '../services/users/app-state.service';
import { readStoredUser } from '../services/users/stored-user';
import { JobQueueService } from '../sync/job-queue/job-queue.service';
import { RemoteModelService } from '../sync/remote-model.service';
import { type SyncLifecyclePayload, SyncType } from './sync-info';
import { stepsFor } from './sync-step';
import { fullSyncGroups } from './sync-steps';
import { SyncService } from './sync.service';

/** Many writes in a row are counted once. */
const DELAY_MS = 300;
const NOT_TAKEN = 'synchronisation.notTaken';

/** One state of a record: the next edit makes another. */
const stateOf = ({ uuid, updated_at, deleted_at }: BaseModel): string => [uuid, updated_at, deleted_at].join();

/** What waits for the next full sync. The sales-force edition has no such records: jobs send its changes. */
@Injectable({ providedIn: 'root' })
export class UnsentRecords extends SubscriberBase {
  /** Without those that a job sends. */
  readonly count = signal(0);

  private readonly injector = inject(Injector);
  private readonly appState = inject(AppStateService);
  private readonly databaseService = inject(DatabaseService);
  private readonly jobQueue = inject(JobQueueService);
  private readonly logger = inject(LoggerService);
  private readonly storage = inject(KeyValueStorage);
  private readonly syncService = inject(SyncService);
  private timer?: ReturnType<typeof setTimeout>;
  private counting = Promise.resolve();
  private beforeSync = new Set<string>();

  constructor() {
    super();
    void firstValueFrom(this.appState.appInfo$).then(({ name }) => name === AppName.BRC && this.follow());
  }

  private follow(): void {
    this.subscribers = [
      this.events.subscribe('database:opened', () => this.countSoon()),
      this.events.subscribe('database:written', () => {
        if (!this.timer && !this.syncService.isSynchronising()) this.countSoon();
      }),
      this.events.subscribe<SyncLifecyclePayload | undefined>('sync:started', payload => {
        if (payload?.sync_type === SyncType.FULL) this.enqueue(() => this.noteBeforeSync());
      }),
      this.events.subscribe<(SyncLifecyclePayload & { failed?: boolean }) | undefined>('sync:finished', payload => {
        if (payload?.sync_type === SyncType.FULL && !payload.failed) this.enqueue(() => this.noteNotTaken());
        this.enqueue(() => this.update());
      }),
    ];
    this.countSoon();
  }

  private countSoon(): void {
    this.timer ??= setTimeout(() => {
      this.timer = undefined;
      this.enqueue(() => this.update());
    }, DELAY_MS);
  }

  private enqueue(work: () => Promise<void>): void {
    this.counting = this.counting
      .then(() => (this.databaseService.isConnected() ? work() : undefined))
      .catch((error: unknown) => {
        void this.logger.error({ error: serializeError(error) }, 'The records to be sent were not counted.');
      });
  }

  private async update(): Promise<void> {
    const due = await this.findDue();
    const notTaken = due.length ? ((await this.storage.get<string[]>(await this.notTakenKey())) ?? []) : [];
    const waiting = due.filter(row => !notTaken.includes(stateOf(row)) && !this.jobQueue.isUploadQueued(row.uuid));
    this.count.set(waiting.length);
  }

  private async noteBeforeSync(): Promise<void> {
    this.beforeSync = new Set((await this.findDue()).map(stateOf));
  }

  /** A sync that succeeds passes over files whose record is gone from the server: they would be counted for ever. */
  private async noteNotTaken(): Promise<void> {
    const left = (await this.findDue()).map(stateOf).filter(state => this.beforeSync.has(state));
    await this.storage.set(await this.notTakenKey(), left);
  }

  /** What the full sync would send now. Only tables that hold something due are asked by its own, dearer rules. */
  async findDue(): Promise<BaseModel[]> {
    const services = await this.findServices();
    const tables = [...new Set(services.map(service => service.getTableName()))];
    if (!tables.length) return [];
    const parts = tables.map(
      name => `SELECT '${name}' AS name WHERE EXISTS (SELECT 1 FROM ${quote(name)} WHERE ${DUE} = 1)`,
    );
    const found: { name: string }[] = await this.databaseService.getConnection().query(parts.join(' UNION ALL '));
    const concerned = services.filter(service => found.some(({ name }) => name === service.getTableName()));
    const changes = concerned.map(service => service.getLocalDataP(environment.synchronisation.initialDate));
    const rows = (await Promise.all(changes)).flat().filter(row => isDue(row) && !isHidden(row));
    return [...new Map(rows.map(row => [row.uuid, row])).values()];
  }

  private async findServices(): Promise<RemoteModelService<BaseModel>[]> {
    const user = await readStoredUser(this.storage);
    if (!user?.roles?.data) return [];
    const steps = stepsFor(fullSyncGroups[AppName.BRC], user).filter(step => step.uploads);
    return [...new Set(steps.map(({ service }) => this.injector.get(service)))].filter(
      service => service instanceof RemoteModelService,
    );
  }

  private async notTakenKey(): Promise<string> {
    return userKey(await readUserName(this.storage), NOT_TAKEN);
  }
}
