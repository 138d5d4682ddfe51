import { Injectable, inject } from '@angular/core';
import type { Observable } from 'rxjs';
import { addressBelow } from '../../core/address';
import { isMissing } from '../../core/failure';
import { serializeError } from '../../core/serialize-error';
import { type AuthToken, authorization, TOKEN_KEY } from '../../core/signed-in-user';
import { streamOf } from '../../core/streams';
import { Attachment } from '../../data/entities/tasks';
import { asList, type OneOrMany, type Writable } from '../../data/local-model.service';
import { writeColumns } from '../../data/record-writer';
import type { RemoteFindParams, RemoteRule } from '../../data/remote-params';
import type { RuleGroup } from '../../data/sql/rule-query';
import { allOf, is } from '../../data/sql/rules';
import { DeviceFiles } from '../../platform/device-files';
import { FileTransfer } from '../../platform/file-transfer';
import type { HttpHeaders } from '../../platform/http-client';
import { findOnServer } from '../../sync/find-on-server';
import { inOrder } from '../../sync/page-flow';
import { RemoteModelService } from '../../sync/remote-model.service';
import { all, changedSince, equal } from '../../sync/remote-queries';
import { REQUESTS_AT_A_TIME, type Row } from '../../sync/remote-resource';
import { markAttempt, settleUpload } from '../../sync/upload';
import type { NotTaken } from '../../sync/upload-all';
import { dataFilePath, newFileName } from '../device/data-file';
import { synchroniseAttachments, uploadFiles } from './attachment-sync';
import {
  AttachmentUploadError,
  MissingFileError,
  MissingServerCopyError,
  uploadForm,
  uploadTarget,
} from './attachment-upload';
import { chooseNew, EVERYTHING } from './remote-attachments';

export interface RemoteAttachments {
  remoteAttachments: Row[];
  localAttachments: Pick<Attachment, 'remote_uuid'>[];
  logSection?: string;
  /** Uuids of the records whose files may come to the device. */
  whitelist?: string[];
}

/**
 * Files that belong to records. The server copy of a file has a uuid of its own, `remote_uuid`; record and file travel
 * apart. A service for one kind of file declares its type, its related record and its filter.
 */
@Injectable({ providedIn: 'root' })
export class AttachmentService extends RemoteModelService<Attachment> {
  readonly modelType = Attachment;
  readonly tableAlias = 'attachments';
  readonly modelApiPath = 'attachments';
  override readonly neverUploaded = ['uuid', 'remote_uuid', 'file_path'];

  readonly attachmentType: number = 0;
  /** Resource below which files of this kind go up, and the back end's name of its records. */
  readonly uploadApiRoute: string = '';
  readonly relatedModelEntity: string = '';
  /** Member of a server record that names the related record, where no included relation does. */
  readonly relatedObjectProperty: string | null = null;
  readonly remoteAppends: string[] = [];
  /** Files come with the sync; otherwise a screen fetches the file that it shows. */
  readonly saveLocally: boolean = true;

  protected readonly files = inject(DeviceFiles);
  protected readonly transfer = inject(FileTransfer);

  // Synchronisation

  override synchroniseP(logSection = 'full-sync'): Promise<void> {
    return synchroniseAttachments(this, { upload: true, logSection });
  }

  override synchroniseOneWayP(logSection = 'full-sync'): Promise<void> {
    return synchroniseAttachments(this, { upload: false, logSection });
  }

  override quickSyncP(): Promise<void> {
    return this.synchroniseP('quick-sync');
  }

  override uploadDueP(due: Attachment[]): Promise<NotTaken[]> {
    return uploadFiles(this, due);
  }

  override async getRemoteParams(since: string): Promise<OneOrMany<RemoteFindParams>> {
    const ofType = equal('type_id', 'integer', this.attachmentType);
    return {
      include: this.apiIncludes,
      appends: this.remoteAppends,
      query: all(...(await this.getRelatedRules()), ofType, changedSince(since)),
    };
  }

  /** Restricts the download to files of records on this device. */
  getRelatedRules(): Promise<RemoteRule[]> {
    return Promise.resolve([]);
  }

  override async getLocalRules(): Promise<RuleGroup> {
    return allOf(is('type_id', this.attachmentType));
  }

  /** Soft-deleted ones too. */
  findAllOfType(): Promise<Attachment[]> {
    return this.findLocalP({ type_id: this.attachmentType });
  }

  /** Related records whose files may come to the device. */
  donwloadWhiteList(): Promise<string[]> {
    return Promise.resolve([EVERYTHING]);
  }

  // Downloads

  /** False when a file did not arrive that the next sync may bring. */
  async insertRemoteAttachments({
    remoteAttachments,
    localAttachments,
    logSection = 'full-sync',
    whitelist,
  }: RemoteAttachments): Promise<boolean> {
    const allowed = whitelist ?? (await this.donwloadWhiteList());
    const records = chooseNew(remoteAttachments, localAttachments, allowed, this);
    const details = { received: remoteAttachments.length, number: records.length };
    this.slog('debug', details, 'New remote attachments chosen', logSection);
    const fetchFile = async ([index, record]: [number, Writable<Attachment>]) => {
      this.events.publish('sync:donwload-progress', { current: index + 1, total: records.length });
      return !this.saveLocally || (await this.downloadNew(record, logSection)) !== undefined;
    };
    let isComplete = true;
    for await (const arrived of inOrder(records.entries(), REQUESTS_AT_A_TIME, fetchFile)) isComplete &&= arrived;
    if (!this.saveLocally && records.length) await this.upsertLocalP(records);
    this.publishPagination();
    return isComplete;
  }

  /** Fetches the file of a record that has none yet. Nothing is answered when that fails. */
  async insertRemoteAttachmentInLocal({
    attachment,
    logSection = 'full-sync',
  }: {
    attachment: Attachment;
    logSection?: string;
    uiFeedback?: boolean;
  }): Promise<Attachment | undefined> {
    const stored = await this.download(attachment.remote_uuid || attachment.uuid, logSection, async file_path => {
      await writeColumns(this.connection, Attachment, [{ uuid: attachment.uuid, file_path }]);
      return Object.assign(attachment, { file_path });
    });
    return stored ?? undefined;
  }

  private downloadNew(record: Writable<Attachment>, logSection: string): Promise<Attachment | null | undefined> {
    return this.download(record.remote_uuid!, logSection, file_path => this.upsertLocalP({ ...record, file_path }));
  }

  /** Null when the server has lost the file: asking again would bring nothing. */
  private async download(
    remoteUuid: string,
    logSection: string,
    store: (fileName: string) => Promise<Attachment>,
  ): Promise<Attachment | null | undefined> {
    const name = newFileName(remoteUuid);
    const details = { remote_uuid: remoteUuid, file_path: name };
    try {
      this.slog('debug', details, 'Downloading remote attachment to device', logSection);
      await this.transfer.download({
        url: addressBelow(this.getEndpointUrl(), remoteUuid, 'download'),
        filePath: await dataFilePath(this.files, name),
        headers: await this.getAuthorizationHeader(),
      });
      const stored = await store(name);
      this.slog('debug', details, 'Remote attachment successfully downloaded', logSection);
      return stored;
    } catch (error) {
      this.logFailure(error, details, 'Error downloading remote attachment', logSection);
      await this.removeFile(name);
      return isMissing(error) ? null : undefined;
    }
  }

  // Uploads

  override async syncToRemoteP(_uuid: string, model: Writable<Attachment>): Promise<Attachment> {
    const row = model as Attachment;
    const remoteUuid = row.remote_uuid || (await this.findLostCopy(row));
    if (!remoteUuid) return this.uploadAttachment(row);
    return this.updateAttachmentRemote(remoteUuid, row).catch(async (error: unknown) => {
      const copy = row.file_path ? await findOnServer(this, { uuid: remoteUuid }).catch(() => undefined) : undefined;
      if (copy !== null) throw error;
      // It was deleted there for good, but the user goes on with it.
      return this.uploadAttachment(Object.assign(row, { id: null, remote_uuid: null }));
    });
  }

  async uploadAttachment(row: Attachment): Promise<Attachment> {
    const filePath = await dataFilePath(this.files, row.file_path);
    if (!(await this.files.exists(filePath)))
      throw new MissingFileError(`The file of attachment ${row.uuid} is missing`);
    const sent = { ...row };
    if (!(await markAttempt(this, row))) return row;
    const headers = await this.getAuthorizationHeader();
    try {
      await this.transfer.upload({
        ...uploadForm(row, this.relatedModelEntity),
        filePath,
        url: addressBelow(this.apiUrl(this.uploadApiRoute), uploadTarget(row), 'attachments'),
        headers,
      });
      this.slog('debug', { uuid: row.uuid }, 'Local attachment successfully uploaded');
      const copy = await this.findServerCopy(row.file_path!);
      if (!copy) throw new MissingServerCopyError(new Error('Remote attachment not found.'));
      const answer = { ...copy, uuid: row.uuid, remote_uuid: copy.uuid };
      return await settleUpload(this, row.uuid, row, sent, answer, ['id', 'remote_uuid']);
    } catch (error) {
      this.logFailure(error, { uuid: row.uuid }, 'Error uploading local attachment');
      if (error instanceof AttachmentUploadError) throw error;
      throw new AttachmentUploadError(await this.httpNative.confirm(error, headers));
    }
  }

  async updateAttachmentRemote(remoteUuid: string, row: Attachment): Promise<Attachment> {
    const sent = { ...row };
    try {
      const answer = { ...(await this.updateRemoteP(remoteUuid, row)), uuid: row.uuid };
      return await settleUpload(this, row.uuid, row, sent, answer, ['id']);
    } catch (error) {
      const message = 'Sync error, trying to update remote attachment via PATCH';
      this.logFailure(error, { uuid: row.uuid }, message, 'attachment-remote-update');
      throw error;
    }
  }

  getRemoteAttachmentByPath(fileName: string): Observable<Row[]> {
    return streamOf(this.findRemoteByPath(fileName));
  }

  /** Uploads whose answer was lost: their server copies must not come down as new files. */
  async findLostCopies(): Promise<void> {
    for (const row of await this.findLocalP({ type_id: this.attachmentType, remote_uuid: null })) {
      await this.findLostCopy(row);
    }
  }

  private async findLostCopy(row: Attachment): Promise<string | null> {
    if (!row.synced_at || !row.file_path) return null;
    const copy = await this.findServerCopy(row.file_path);
    if (!copy) return null;
    const found = { id: copy['id'] as number, remote_uuid: copy.uuid };
    await writeColumns(this.connection, Attachment, [{ uuid: row.uuid, ...found }]);
    Object.assign(row, found);
    return copy.uuid;
  }

  /** A device may send a file again by itself when the connection breaks. Names are given once, so others are doubles. */
  private async findServerCopy(fileName: string): Promise<Row | undefined> {
    const [copy, ...doubles] = await this.findRemoteByPath(fileName);
    for (const { uuid } of doubles) await super.deleteRemoteP(uuid);
    return copy;
  }

  private findRemoteByPath(fileName: string): Promise<Row[]> {
    return this.findRemoteP({ query: all(equal('path', 'text', fileName)) }, this.modelApiPath);
  }

  // Deletions

  /** Deletes the server copy of the local row with this uuid. */
  override async deleteRemoteP(uuid: string): Promise<Row | null> {
    const row = await this.findOneLocalP({ uuid });
    const remoteUuid = row && (row.remote_uuid || (await this.findLostCopy(row)));
    if (!remoteUuid) {
      const message = row ? 'Model was probably not remote inserted yet.' : 'Model not found.';
      this.slog('warn', { uuid }, message, 'Attachment Delete Remote');
      return null;
    }
    try {
      return await super.deleteRemoteP(remoteUuid);
    } catch (error) {
      this.logFailure(error, { uuid }, 'Error deleting local attachment remotely');
      throw error;
    }
  }

  /** Removes the rows and then their files. */
  override async deleteLocalP(data: OneOrMany<Writable<Attachment>>): Promise<OneOrMany<Attachment> | undefined> {
    const uuids = asList(data).map(({ uuid }) => uuid);
    const stored: { file_path: string }[] = await this.connection.query(
      'SELECT file_path FROM attachments WHERE file_path > ? AND uuid IN (SELECT value FROM json_each(?))',
      ['', JSON.stringify(uuids)],
    );
    const deleted = await super.deleteLocalP(data);
    await this.databaseService.afterCommit(async () => {
      for (const { file_path } of stored) await this.removeFile(file_path);
    });
    return deleted;
  }

  /** The files of all records on the device, whatever their kind. */
  async findFileNames(): Promise<string[]> {
    const rows: { file_path: string }[] = await this.connection.query(
      'SELECT file_path FROM attachments WHERE file_path > ?',
      [''],
    );
    return rows.map(({ file_path }) => file_path);
  }

  async removeFile(name: string): Promise<void> {
    try {
      await this.files.remove(await dataFilePath(this.files, name));
    } catch (error) {
      this.logFailure(error, { file_path: name }, 'The file of an attachment was not removed.');
    }
  }

  async getAuthorizationHeader(): Promise<HttpHeaders> {
    const token = await this.storage.get<AuthToken>(TOKEN_KEY);
    if (!token) throw new Error('Nobody is signed in');
    return { Authorization: authorization(token) };
  }

  override slog(...[level, details, message, section]: Parameters<RemoteModelService<Attachment>['slog']>): void {
    super.slog(level, { attachment_type_id: this.attachmentType, ...details }, message, section);
  }

  private logFailure(error: unknown, details: object, message: string, section?: string): void {
    this.slog(
      'error',
      { ...details, error_object_stringified: JSON.stringify(serializeError(error)) },
      message,
      section,
    );
  }
}
