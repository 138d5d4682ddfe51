import { QueueJob } from '../../data/entities/system';
import type { LocalModelService, OneOrMany, Writable } from '../../data/local-model.service';
import { type Companion, writeRecordsIn } from '../../data/record-writer';
import { isUploaded } from '../../data/uploaded-tables';
import type { WriteStep } from '../../data/write-step';
import { type JobRequest, singleSyncRequest, type SingleSyncOverrides } from './job-request';

/** Records stored together with their uploads. Those of a table that jobs do not send go up with the next full sync. */
export class UploadStep {
  readonly jobs: QueueJob[] = [];

  constructor(
    private readonly step: WriteStep,
    private readonly buildJob: (request: JobRequest) => QueueJob,
  ) {}

  async update<T extends object>(
    service: LocalModelService<T>,
    uuid: string,
    changes: Writable<T>,
    overrides?: SingleSyncOverrides,
  ): Promise<T> {
    const stored = await this.join(service).updateLocal(uuid, changes, this.uploadsOf(service, overrides));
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

  private uploadsOf<T extends object>(service: LocalModelService<T>, overrides?: SingleSyncOverrides): Companion<T> {
    const table = service.getTableName();
    return async (manager, records) => {
      if (!isUploaded(table)) return;
      const uuids = (records as (T & { uuid: string })[]).map(({ uuid }) => uuid);
      const jobs = uuids.map(uuid => this.buildJob(singleSyncRequest({ table, uuid }, overrides)));
      await writeRecordsIn(manager, QueueJob, jobs);
      this.jobs.push(...jobs);
    };
  }
}
