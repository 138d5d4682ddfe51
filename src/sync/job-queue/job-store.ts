import { inject } from '@angular/core';
import { utcNow } from '../../core/dates';
import { isRefusal, isStorageFull, STORAGE_FULL } from '../../core/failure';
import { Feedback } from '../../core/feedback';
import { shortId } from '../../core/logger.service';
import { serializeError } from '../../core/serialize-error';
import { readUserName, userKey } from '../../core/signed-in-user';
import type { BaseModel } from '../../data/base.model';
import { QueueJob, QueueJobPriority, QueueJobStatus } from '../../data/entities/system';
import { LocalModelService } from '../../data/local-model.service';
import type { ModelClass } from '../../data/models';
import { RECORD_LINKS } from '../../data/record-links';
import { isDue, type RowStamps } from '../../data/row-stamps';
import { quote } from '../../data/sql/identifiers';
import { writeColumns } from '../../data/record-writer';
import { allOf, where } from '../../data/sql/rules';
import { describeRefusal } from '../refusal';
import { type JobRequest, UPLOAD } from './job-request';

export const SECTION = 'job-queue';

type UploadParams = Record<string, unknown>;

const REFUSED = 'refused.tmp';

/** The stored jobs, and how one speaks to the log and to the user. */
export abstract class JobStore extends LocalModelService<QueueJob> {
  readonly modelType = QueueJob;
  readonly tableAlias = 'queue_job';
  protected readonly feedback = inject(Feedback);
  /** All that waits fails on a full disk or a broken server: the user hears of it once, until something gets through. */
  protected readonly told = new Set<string>();

  async isOnQueue(name: string): Promise<boolean> {
    const count = await this.countWhereP(
      allOf(
        where('name', 'like', `%${name}%`),
        where('status', 'not in', [QueueJobStatus.PROCESSED, QueueJobStatus.CANCELED]),
      ),
    );
    return count > 0;
  }

  logJob(job: QueueJob, message: string, error?: unknown): Promise<string> {
    const { label, name, sync_id } = job;
    const details = { section: SECTION, job_label: label, job_name: name, job: JSON.stringify(job), sync_id };
    if (!error) return this.logger.debug(details, message);
    return this.logger.error({ ...details, error: JSON.stringify(serializeError(error)) }, message);
  }

  showMessageIfExists({ job, isError = false, logId }: { job: QueueJob; isError?: boolean; logId?: string }): void {
    const { success, error } = job.finish_message_value ?? {};
    if (!isError && success) this.feedback.presentI18nToast(success, 'success');
    if (isError && error) this.showError(job, error, logId);
  }

  /** What the server does not want the user can only mend when he knows what it is. */
  protected async showFailure(job: QueueJob, failure: unknown, logId: string): Promise<void> {
    const { error } = job.finish_message_value ?? {};
    const isFault = job.payload_value.event === UPLOAD && !isRefusal(failure);
    const common = isStorageFull(failure) ? STORAGE_FULL : isFault ? error : null;
    if (common) {
      if (!this.told.has(common)) this.showError(job, common, logId);
      this.told.add(common);
      return;
    }
    const record = isRefusal(failure) ? await this.readRecord(job) : null;
    if (!record) return this.showMessageIfExists({ job, isError: true, logId });
    const records = await describeRefusal(this.databaseService, record, failure);
    this.feedback.presentI18nToast('synchronisation.message.error.notTaken', 'warning', true, 'OK', { records });
  }

  private async readRecord({ payload_value: { event, eventParams } }: QueueJob): Promise<BaseModel | null> {
    const metadata = this.connection.entityMetadatas.find(({ tableName }) => tableName === eventParams?.['table']);
    if (event !== UPLOAD || !metadata) return null;
    const repository = this.databaseService.getRepository(metadata.target as ModelClass<BaseModel>);
    return repository.findOneBy({ uuid: eventParams!['uuid'] as string });
  }

  protected createJob(request: JobRequest): Promise<QueueJob> {
    return this.upsertLocalP(this.buildJob(request));
  }

  protected buildJob(request: JobRequest): QueueJob {
    const { name, event, eventParams, finishMessage, priority, maxRetries } = request;
    const job = Object.assign(new QueueJob(), {
      name: `${name}_${crypto.randomUUID()}`,
      priority: priority || QueueJobPriority.LOW,
      max_retries: maxRetries ?? 2,
      sync_id: shortId(),
      payload: JSON.stringify({ event, eventParams }),
      finish_message: finishMessage ? JSON.stringify(finishMessage) : null,
    });
    void this.logJob(job, 'Created new job');
    return job;
  }

  /** Writes the named columns only, so that a job cancelled meanwhile does not come back. */
  protected async saveJob(job: QueueJob, changes: Partial<QueueJob>): Promise<void> {
    Object.assign(job, changes);
    await writeColumns(this.connection, QueueJob, [{ uuid: job.uuid, ...changes, updated_at: utcNow() }]);
  }

  /** What waits since the app ran last, in the order in which it was queued. */
  protected async readWaitingJobs(): Promise<QueueJob[]> {
    const repository = this.getRepository();
    await repository.delete({ status: QueueJobStatus.PROCESSED });
    const rows: object[] = await repository.query(
      `SELECT * FROM "${this.getTableName()}" WHERE status <> ? ORDER BY priority, created_at, rowid`,
      [QueueJobStatus.CANCELED],
    );
    const jobs = this.convertObjectsIntoT(rows);
    const { readable = [], damaged = [] } = Object.groupBy(jobs, job =>
      typeof job.payload_value.event === 'string' ? 'readable' : 'damaged',
    );
    for (const job of damaged) await this.setAside(job);
    return readable;
  }

  /** Under its own name it would pass for a job that still waits. */
  private async setAside(job: QueueJob): Promise<void> {
    const error = new Error(`The stored job ${job.name} cannot be read`);
    const logId = await this.logJob(job, 'Stored job cannot be read. It was set aside.', error);
    this.showError(job, 'synchronisation.message.error.syncError', logId);
    await this.saveJob(job, { status: QueueJobStatus.CANCELED, name: `unreadable_${job.name}` });
  }

  /** Without this note nobody would know that the record still differs from the server's. */
  protected async noteRefused({ payload_value: { event, eventParams } }: QueueJob): Promise<void> {
    if (event !== UPLOAD || !eventParams) return;
    const noted = await this.readRefused();
    if (noted.some(params => JSON.stringify(params) === JSON.stringify(eventParams))) return;
    await this.storage.set(await this.ownKey(REFUSED), [...noted, eventParams]);
  }

  /** Records whose upload was refused and that still differ from the server's; those that agree are forgotten. */
  protected async findRefused(): Promise<string[]> {
    const noted = await this.readRefused();
    const due: UploadParams[] = [];
    for (const params of noted) {
      if (await this.hasDue(String(params['table']), 'uuid', [String(params['uuid'])])) due.push(params);
    }
    if (due.length < noted.length) await this.storage.set(await this.ownKey(REFUSED), due);
    return due.map(({ uuid }) => String(uuid));
  }

  private async readRefused(): Promise<UploadParams[]> {
    return (await this.storage.get<UploadParams[]>(await this.ownKey(REFUSED))) ?? [];
  }

  /** What belongs to a record goes up with it, and may be what the server did not take. Files have jobs of their own. */
  private async hasDue(table: string, column: string, uuids: string[]): Promise<boolean> {
    const rows: (RowStamps & { uuid: string })[] = await this.connection.query(
      `SELECT uuid, synced_at, updated_at, deleted_at FROM ${quote(table)}
       WHERE ${quote(column)} IN (SELECT value FROM json_each(?))`,
      [JSON.stringify(uuids)],
    );
    if (!rows.length || rows.some(isDue)) return rows.length > 0;
    const found = rows.map(({ uuid }) => uuid);
    for (const link of RECORD_LINKS.filter(({ parent }) => parent === table)) {
      if (link.table !== 'attachments' && (await this.hasDue(link.table, link.uuid, found))) return true;
    }
    return false;
  }

  protected async ownKey(name: string): Promise<string> {
    return userKey(await readUserName(this.storage), name);
  }

  private showError({ sync_id }: QueueJob, key: string, logId?: string): void {
    void this.feedback.presentErrorToast({ key, options: { logId, syncId: sync_id ?? undefined } });
  }
}
