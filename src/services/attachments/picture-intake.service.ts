import { Injectable, inject } from '@angular/core';
import type { Attachment } from '../../data/entities/tasks';
import { asList, type OneOrMany, type Writable } from '../../data/local-model.service';
import { allOf, among, live } from '../../data/sql/rules';
import { JobQueueService } from '../../sync/job-queue/job-queue.service';
import { splitPicturePath } from '../device/picture-path';
import { PictureService } from '../device/picture.service';
import type { AttachmentService } from './attachment.service';

/** What the new row of a picture holds beside file, type and record; `at` is its place among those chosen. */
type ValuesOf = (at: number) => Writable<Attachment>;

/**
 * Makes pictures that the user took or chose (`PictureService.addPictures`) files of a record: each is copied beside the
 * app's data, stored, and goes up.
 */
@Injectable({ providedIn: 'root' })
export class PictureIntake {
  private readonly pictures = inject(PictureService);
  private readonly jobQueue = inject(JobQueueService);

  /** The user is told of those that can't be copied; the others are added. */
  async add(
    service: AttachmentService,
    recordUuid: string,
    uris: string[],
    valuesOf: ValuesOf = () => ({}),
  ): Promise<Attachment[]> {
    const rows: Writable<Attachment>[] = [];
    for (const [at, uri] of uris.entries()) {
      const row = await this.copy(service, recordUuid, uri);
      if (row) rows.push({ ...row, ...valuesOf(at) });
    }
    return rows.length ? this.jobQueue.create(service, rows) : [];
  }

  /** For a record with one picture. What was there stays when the new one can't be copied. */
  async replace(
    service: AttachmentService,
    recordUuid: string,
    uri: string,
    oldUuids?: OneOrMany<string>,
  ): Promise<Attachment | undefined> {
    const row = await this.copy(service, recordUuid, uri);
    return row && this.exchange(service, row, oldUuids);
  }

  /** The row of a file that is there already takes the place of another one: both happen, or neither. */
  async exchange(
    service: AttachmentService,
    row: Writable<Attachment>,
    oldUuids: OneOrMany<string> = [],
  ): Promise<Attachment> {
    const replaced = await service.findLocalWhereP(allOf(live(), among('uuid', asList(oldUuids))));
    return this.jobQueue.together(async step => {
      const added = await step.create(service, row);
      for (const old of replaced) await step.remove(service, old);
      return added;
    });
  }

  private async copy(service: AttachmentService, related_model_uuid: string, uri: string) {
    const place = { ...splitPicturePath(uri), relatedModelUuid: related_model_uuid };
    const copy = await this.pictures.savePictureInLibrary(place);
    return copy && { related_model_uuid, type_id: service.attachmentType, file_path: copy.name };
  }
}
