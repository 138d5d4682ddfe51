import { Injectable, inject } from '@angular/core';
import { addSeconds, utcNow } from '../../core/dates';
import { Events } from '../../core/events';
import {
  isNetworkFailure,
  isRefusal,
  isSignedOut,
  isStorageFull,
  isWelcomeLater,
  STORAGE_FULL,
} from '../../core/failure';
import { serializeError } from '../../core/serialize-error';
import { JobResult, type QueueJob, QueueJobPriority, QueueJobStatus } from '../../data/entities/system';
import type { LocalModelService, OneOrMany, Writable } from '../../data/local-model.service';
import { allOf, where } from '../../data/sql/rules';
import type { UploadedModel } from '../../data/uploaded-tables';
import { inOneStep } from '../../data/write-step';
import { Network } from '../../platform/network';
import { HeldUploads } from './held-uploads';
import { judgeFailure } from './job-failure';
import {
  type JobFinishedPayload,
  type JobHandler,
  type JobOutcome,
  type JobRequest,
  singleSyncRequest,
  type SingleSyncOverrides,
  UPLOAD,
} from './job-request';
import { JobStore, SECTION } from './job-store';
import { SLOW_SECONDS, TaskEngine } from './task-engine';
import { UploadStep } from './upload-step';

/**
 * The app's background work: every job is a row of the user's database, so it outlives the app. A job names a method of
 * the handler object that `boot` receives.
 */
@Injectable({ providedIn: 'root' })
export class JobQueueService extends JobStore {
  private readonly events = inject(Events);
  private readonly network = inject(Network);
  private readonly queued = new Map<string, QueueJob>();
  private readonly held = new Set<string>();
  /** The server stumbles over these again and again. They go on being tried, but nobody can count on them. */
  private readonly stuck = new Map<string, QueueJob>();
  private refused = 0;
  private handlers: object = {};
  private engine?: TaskEngine<QueueJob>;
  private restarting?: Promise<void>;
  private latestResult = JobResult.Completed;
  private started = false;
  private isQueuePaused = true;

  get pendingJobs(): number {
    return this.queued.size;
  }

  /** Those that are held included: the server does not have their changes yet. */
  get pendingUploads(): number {
    const uploads = [...this.queued.values()].filter(({ payload_value }) => payload_value.event === UPLOAD);
    return new Set([...uploads.map(({ uuid }) => uuid), ...this.held]).size;
  }

  isUploadQueued(uuid: string): boolean {
    return [...this.queued.values()].some(({ payload_value }) => payload_value.eventParams?.['uuid'] === uuid);
  }

  /** What the jobs of an event are about that wait, run or will be tried again. */
  waitingFor(event: string): Record<string, unknown>[] {
    const all = [...this.queued.values(), ...this.stuck.values()];
    const jobs = all.filter(({ payload_value }) => payload_value.event === event);
    return jobs.map(({ payload_value }) => payload_value.eventParams ?? {});
  }

  /** Whether the same work waits for its run. What runs by now may miss what was entered since. */
  isWaiting({ event, eventParams }: Pick<JobRequest, 'event' | 'eventParams'>): boolean {
    const payload = JSON.stringify({ event, eventParams });
    return [...this.queued.values()].some(job => job.payload === payload && job.status !== QueueJobStatus.PROCESSING);
  }

  /** Whether an upload of the record waits that was never begun: the server can't know of it. */
  isUploadUntried(uuid: string): boolean {
    const uploads = [...this.queued.values()].filter(job => job.payload_value.eventParams?.['uuid'] === uuid);
    return uploads.length > 0 && uploads.every(job => !job.started_at);
  }

  /** Changes that the server has not taken. */
  get failedUploads(): number {
    return this.refused + this.stuck.size;
  }

  /** Their records. */
  async findGivenUp(): Promise<string[]> {
    const stuck = [...this.stuck.values()].map(({ payload_value }) => String(payload_value.eventParams?.['uuid']));
    return [...(await this.findRefused()), ...stuck];
  }

  get hasStarted(): boolean {
    return this.started;
  }

  get isPaused(): boolean {
    return this.isQueuePaused;
  }

  get isOn(): boolean {
    return this.started && !this.isQueuePaused;
  }

  get mostRecentJobResult(): JobResult {
    return this.latestResult;
  }

  async boot(handlers: object): Promise<void> {
    this.handlers = handlers;
    if (!this.databaseService.isConnected()) return;
    await (this.engine ? this.restart() : this.start());
  }

  async start(isRestart = false): Promise<void> {
    this.isQueuePaused = false;
    if (!isRestart) {
      void this.logger.debug({ section: SECTION }, 'Initialising Job Queue');
      this.events.subscribe('logout:trigger', () => {
        void this.logger.debug({ section: SECTION }, 'User logged out, pausing queue jobs.');
        this.pause();
        this.held.clear();
      });
      this.events.subscribe('sync:finished', async sync => {
        // The server works again: who asks for all data anew wants his own to arrive, too.
        if (sync?.sync_type === 'full-sync' && !sync.failed) this.engine?.retryNow();
        await this.countRefused();
      });
    }
    // It takes no job before all are there, so that the most urgent one runs first.
    const engine = this.createEngine();
    this.engine = engine;
    await this.loadJobs();
    this.started = true;
    await this.countRefused();
    if (!(await this.countWhereP(allOf(HOOK_JOBS)))) {
      await this.dispatch({ name: 'process-app-hooks', event: 'processAppHooks' });
    }
    if (!this.isQueuePaused) engine.resume();
  }

  /** Completes when the job is stored; its run is told by events and messages only. */
  async push(request: JobRequest): Promise<void> {
    const isStored = request.persist === false;
    const job = isStored ? await this.findOneLocalP({ name: request.name }) : await this.createJob(request);
    if (job) this.enqueue(job);
  }

  dispatch(request: JobRequest): Promise<void> {
    return this.push(request);
  }

  /**
   * Stores records of several services with their uploads: all, or nothing. Inside, write through the step only. Uploads
   * that are to be held wait there until they are sent.
   */
  async together<R>(work: (step: UploadStep) => Promise<R>, held?: Map<string, QueueJob>): Promise<R> {
    const { jobs, result } = await inOneStep(this.databaseService, async step => {
      const uploads = new UploadStep(step, request => this.buildJob(request), held);
      return { result: await work(uploads), jobs: uploads.jobs };
    });
    for (const [uuid, job] of jobs) {
      if (held) {
        held.set(uuid, job);
        this.held.add(job.uuid);
      } else this.enqueue(job);
    }
    if (held) this.publishLength();
    return result;
  }

  /** Stores the changed columns and queues the record's upload: never one without the other. */
  update<T extends UploadedModel>(
    service: LocalModelService<T>,
    uuid: string,
    changes: Writable<T>,
    overrides?: SingleSyncOverrides,
  ): Promise<T> {
    return this.together(step => step.update(service, uuid, changes, overrides));
  }

  /** The same for new records, or for some columns of several known ones. */
  create<T extends UploadedModel, D extends OneOrMany<Writable<T>>>(
    service: LocalModelService<T>,
    rows: D,
    overrides?: SingleSyncOverrides,
  ): Promise<D extends unknown[] ? T[] : T> {
    return this.together(step => step.create(service, rows, overrides));
  }

  /** Deletes the record with what depends on it. */
  remove<T extends UploadedModel>(
    service: LocalModelService<T>,
    record: T,
    overrides?: SingleSyncOverrides,
  ): Promise<void> {
    return this.together(step => step.remove(service, record, overrides));
  }

  /** Uploads a record that was stored without its job. */
  dispatchSingleEntitySync(
    record: { table?: string; uuid: string },
    overrides: SingleSyncOverrides = {},
  ): Promise<void> {
    return this.push(singleSyncRequest(record, overrides));
  }

  /** For records that the user works on for a while. */
  holdUploads(): HeldUploads {
    return new HeldUploads(this);
  }

  release(job: QueueJob): void {
    this.held.delete(job.uuid);
    this.enqueue(job);
  }

  async dispatchSingleEntitySyncBatch(records: { table?: string; uuid: string }[]): Promise<void> {
    for (const record of records) await this.dispatchSingleEntitySync(record);
  }

  async cancel(job: QueueJob, removeRow = true): Promise<void> {
    if (job.queue_key) this.engine?.cancel(job.queue_key);
    this.forget(job);
    if (removeRow) await this.deleteLocalP(job);
    else await this.saveJob(job, { status: QueueJobStatus.CANCELED });
    this.publishLength();
  }

  /** Before the queue has started there is nothing to pause; it starts by itself then. */
  pause(): void {
    if (!this.engine) return;
    void this.logger.info({ section: SECTION }, 'Job queue paused.');
    this.engine.pause();
    this.isQueuePaused = true;
  }

  resume(): void {
    if (!this.engine) return;
    void this.logger.info({ section: SECTION }, 'Job queue resumed.');
    this.engine.retryNow(isNetworkFailure);
    this.engine.resume();
    this.isQueuePaused = false;
  }

  /** For work that needs what could not be sent a moment ago. */
  retryNow(): void {
    this.engine?.retryNow();
  }

  /** Runs all stored jobs anew, without waiting for their next try. */
  restart(): Promise<void> {
    this.restarting ??= this.stop()
      .then(() => this.start(true))
      .finally(() => (this.restarting = undefined));
    return this.restarting;
  }

  /** Drops all jobs, the waiting uploads too. */
  async destroy(): Promise<void> {
    await this.stop();
    await this.getRepository().clear();
    this.held.clear();
    void this.logger.debug({ section: SECTION }, 'Queue cleared.');
    this.publishLength();
  }

  private async stop(): Promise<void> {
    this.pause();
    const engine = this.engine;
    this.engine = undefined;
    await engine?.destroy();
    this.queued.clear();
    this.stuck.clear();
  }

  private createEngine(): TaskEngine<QueueJob> {
    return new TaskEngine<QueueJob>(
      {
        work: job => this.run(job),
        priority: job => job.priority || QueueJobPriority.LOW,
        precondition: () => this.checkNetwork(),
        accepted: (job, id) => void this.noteAcceptance(job, id),
        hasLittleHope: job => this.stuck.has(job.uuid),
      },
      true,
    );
  }

  private checkNetwork(): boolean {
    if (this.network.online) return true;
    void this.logger.debug({ section: SECTION }, "Job wasn't accepted because the device has no internet connection.");
    return false;
  }

  private async noteAcceptance(job: QueueJob, id: string): Promise<void> {
    job.queue_key = id;
    try {
      await this.saveJob(job, { accepeted_at: utcNow(), queue_key: id });
      await this.logJob(job, 'Job created.');
    } catch (error) {
      await this.logJob(job, 'Job acceptance was not stored.', error);
    }
  }

  /** A job stored before the queue has started is loaded with the others. */
  private enqueue(job: QueueJob, isSlow = false): void {
    if (!this.engine || this.queued.has(job.uuid)) return;
    this.queued.set(job.uuid, job);
    this.engine.push(job, isSlow);
    this.publishLength();
  }

  private async loadJobs(): Promise<void> {
    const jobs = (await this.readWaitingJobs()).filter(({ uuid }) => !this.held.has(uuid));
    void this.logger.debug(
      { section: SECTION, number: jobs.length },
      'Jobs to be processed. Inserting them into The Job Queue.',
    );
    for (const job of jobs) {
      void this.logger.debug(
        { section: SECTION, job_uuid: job.uuid, job: JSON.stringify(job) },
        'Adding job to the queue at initialisation.',
      );
      this.enqueue(job, tookLong(job));
    }
  }

  private async run(job: QueueJob): Promise<void> {
    void this.logJob(job, 'Processing job');
    this.events.publish('job:started', { job });
    await this.noteRun(job, { started_at: utcNow(), status: QueueJobStatus.PROCESSING });
    // The record's uuid may have changed while the job was waiting.
    job.payload = (await this.findOneLocalP({ uuid: job.uuid }))?.payload ?? job.payload;
    let outcome: JobOutcome | void;
    try {
      outcome = await this.callHandler(job);
      await this.saveJob(job, { processed_at: utcNow(), status: QueueJobStatus.PROCESSED });
    } catch (error) {
      await this.fail(job, error);
      throw error;
    }
    await this.complete(job, outcome);
  }

  private async callHandler({ payload_value, sync_id }: QueueJob): Promise<JobOutcome | void> {
    const { event = '', eventParams } = payload_value;
    const handler = (this.handlers as Record<string, JobHandler | undefined>)[event];
    if (typeof handler !== 'function') throw new Error(`There is no handler for jobs of the event "${event}"`);
    return handler.call(this.handlers, eventParams && { ...eventParams, syncId: sync_id });
  }

  private async complete(job: QueueJob, outcome: JobOutcome | void): Promise<void> {
    this.told.delete(STORAGE_FULL);
    this.forget(job);
    void this.logJob(job, 'Job processing completed.');
    if (job.payload_value.event === UPLOAD) {
      this.told.clear();
      // What found no way to the server, or a broken one, may get through as well.
      this.engine?.callBack(failure => !isWelcomeLater(failure));
    }
    if (!outcome?.refused) this.showMessageIfExists({ job });
    await this.deleteLocalP(job);
    this.publishLength();
    this.publishEnd('completed');
  }

  private async fail(job: QueueJob, error: unknown): Promise<void> {
    if (isSignedOut(error)) this.events.publish('request:unauthorized');
    const { isRecoverable, isStuck, canceledBecause, ...counts } = judgeFailure(job, error);
    this.latestResult = isRecoverable ? JobResult.RetryableError : JobResult.FatalError;
    await this.noteRun(job, { ...counts, failed_at: utcNow(), status: QueueJobStatus.FAIL });
    if (canceledBecause) {
      void this.logJob(job, canceledBecause, error);
      const logId = await this.logJob(job, 'Job exceeded max tries.', error);
      if (!isSignedOut(error)) await this.showFailure(job, error, logId);
      if (isRefusal(error)) await this.noteRefused(job);
      await this.cancel(job);
      await this.countRefused();
    } else {
      const message = isRecoverable
        ? 'Job processing ran into recoverable error. Retrying soon.'
        : 'Job processing failed.';
      const logId = await this.logJob(job, message, error);
      if ((!isRecoverable || isStorageFull(error)) && !this.stuck.has(job.uuid)) {
        await this.showFailure(job, error, logId);
      }
      if (isStuck) await this.setStuck(job);
    }
    await this.noteLatestFailure(job, error);
    this.publishEnd(isRecoverable && !canceledBecause ? 'retryable-error' : 'fatal-error');
  }

  /** On a full disk the job runs all the same, and its failure is told. */
  private async noteRun(job: QueueJob, changes: Partial<QueueJob>): Promise<void> {
    try {
      await this.saveJob(job, changes);
    } catch (error) {
      void this.logJob(job, 'The state of the job was not stored.', error);
    }
  }

  private async noteLatestFailure(job: QueueJob, error: unknown): Promise<void> {
    try {
      await this.storage.set(await this.ownKey('latest.job.failed.tmp'), { ...job, error: serializeError(error) });
    } catch (reason) {
      void this.logJob(job, 'The failure of the job was not stored.', reason);
    }
  }

  /** Each sends the record as it is by then, so one of several is enough. */
  private async setStuck(job: QueueJob): Promise<void> {
    const isTwin = ({ uuid, payload }: QueueJob) => uuid !== job.uuid && payload === job.payload;
    if ([...this.stuck.values()].some(isTwin)) return this.cancel(job);
    this.forget(job);
    this.stuck.set(job.uuid, job);
    this.publishLength();
  }

  private forget({ uuid }: QueueJob): void {
    for (const jobs of [this.queued, this.held, this.stuck]) jobs.delete(uuid);
  }

  private async countRefused(): Promise<void> {
    if (!this.databaseService.isConnected()) return;
    this.refused = (await this.findRefused()).length;
    this.publishLength();
  }

  private publishLength(): void {
    this.events.publish('queue:changed', { length: this.pendingJobs });
  }

  private publishEnd(result: JobFinishedPayload['result']): void {
    this.events.publish('job:finished', { result });
  }
}

const HOOK_JOBS = where('name', 'like', 'process-app-hooks%');

const tookLong = ({ started_at, failed_at }: QueueJob): boolean =>
  !!started_at && !!failed_at && failed_at > addSeconds(started_at, SLOW_SECONDS);
