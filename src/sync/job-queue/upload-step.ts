import { QueueJob } from '../../data/entities/system';
import type { LocalModelService, OneOrMany, Writable } from '../../data/local-model.service';
import { type Companion, writeRecordsIn } from '../../data/record-writer';
import { currentUuid } from '../../data/replaced-uuids';
import { isHidden } from '../../data/row-stamps';
import { allOf, among } from '../../data/sql/rules';
import { isUploaded } from '../../data/uploaded-tables';
import type { WriteStep } from '../../data/write-step';
import { type JobRequest, singleSyncRequest, type SingleSyncOverrides } from './job-request';

/** Records stored together with their uploads. Those of a table that jobs do not send go up with the next full sync. */
export class UploadStep {
  /** With the uuids of their records. */
  readonly jobs: [string, QueueJob][] = [];

  constructor(
    private readonly step: WriteStep,
    private readonly buildJob: (request: JobRequest) => QueueJob,
    private readonly held?: ReadonlyMap<string, QueueJob>,
  ) {}

  /** One that a sync has hidden since it was read comes back: what was entered must not vanish with it. */
  async update<T extends object>(
    service: LocalModelService<T>,
    uuid: string,
    changes: Writable<T>,
    overrides?: SingleSyncOverrides,
  ): Promise<T> {
    const records = this.join(service);
    const stamps = (await records.readStored([{ uuid }])).get(uuid);
    const kept = stamps && isHidden(stamps) ? { deleted_at: null, ...changes } : changes;
    const stored = await records.updateLocal(uuid, kept, this.uploadsOf(service, overrides));
    if (!stored) throw new Error(`The record ${uuid} of ${service.getTableName()} is no longer on the device.`);
    return stored;
  }

  /** New records, or some columns of several known ones. */
  create<T extends object, D extends OneOrMany<Writable<T>>>(
    service: LocalModelService<T>,
    rows: D,
    overrides?: SingleSyncOverrides,
  ): Promise<D extends unknown[] ? T[] : T> {
    return this.join(service).upsertLocalP(rows, this.uploadsOf(service, overrides));
  }

  /**
   * Some columns of several records. One that a sync has taken away since they were read is left out, unless its changes
   * bring it back.
   */
  async updateKnown<T extends { uuid: string }>(
    service: LocalModelService<T>,
    rows: (Writable<T> & { uuid: string })[],
  ): Promise<void> {
    const uuids = rows.map(({ uuid }) => uuid);
    const found = await this.join(service).findLocalWhereP(allOf(among('uuid', uuids)));
    const known = new Map(found.map(row => [row.uuid, row as { deleted_at?: string | null }]));
    const stored = rows.filter(row => {
      const old = known.get(currentUuid(row.uuid));
      return old && !{ ...old, ...row }.deleted_at;
    });
    if (stored.length) await this.create(service, stored);
  }

  /** Deletes the record with what depends on it. */
  async remove<T extends object>(
    service: LocalModelService<T>,
    record: T,
    overrides?: SingleSyncOverrides,
  ): Promise<void> {
    await this.uploadsOf(service, overrides)(this.step.manager, [record]);
    await this.join(service).deleteP(record);
  }

  /** The service as a part of this step, for records that need no upload of their own. */
  join<S extends object>(service: S): S {
    return this.step.join(service);
  }

  /** Queues the upload of a record that changes with another one. */
  async upload({ table, uuid }: { table?: string; uuid: string }, overrides?: SingleSyncOverrides): Promise<void> {
    await this.storeJobs(table!, [uuid], overrides);
  }

  private uploadsOf<T extends object>(service: LocalModelService<T>, overrides?: SingleSyncOverrides): Companion<T> {
    const table = service.getTableName();
    const uuidsOf = (records: T[]) => (records as (T & { uuid: string })[]).map(({ uuid }) => uuid);
    return async (_manager, records) => {
      if (isUploaded(table)) await this.storeJobs(table, uuidsOf(records), overrides);
    };
  }

  private async storeJobs(table: string, uuids: string[], overrides?: SingleSyncOverrides): Promise<void> {
    const isHeld = (uuid: string) => this.held && (this.held.has(uuid) || this.jobs.some(([known]) => known === uuid));
    const jobs = uuids
      .filter(uuid => !isHeld(uuid))
      .map((uuid): [string, QueueJob] => [uuid, this.buildJob(singleSyncRequest({ table, uuid }, overrides))]);
    await writeRecordsIn(
      this.step.manager,
      QueueJob,
      jobs.map(([, job]) => job),
    );
    this.jobs.push(...jobs);
  }
}
