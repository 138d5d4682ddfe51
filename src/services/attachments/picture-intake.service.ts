import { Injectable, inject } from '@angular/core';
import type { Attachment } from '../../data/entities/tasks';
import type { Writable } from '../../data/local-model.service';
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
      const copy = await this.pictures.savePictureInLibrary({ ...splitPicturePath(uri), relatedModelUuid: recordUuid });
      if (copy) rows.push(this.rowOf(service, recordUuid, copy.name, valuesOf(at)));
    }
    return rows.length ? this.jobQueue.create(service, rows) : [];
  }

  /** For a record with one picture. The old one goes only when the new one is stored. */
  async replace(
    service: AttachmentService,
    recordUuid: string,
    uri: string,
    oldUuid?: string | null,
  ): Promise<Attachment | undefined> {
    const [added] = await this.add(service, recordUuid, [uri]);
    const old = added && oldUuid ? await service.findOneLocalP({ uuid: oldUuid }) : null;
    if (old) await this.jobQueue.remove(service, old);
    return added;
  }

  private rowOf(service: AttachmentService, related_model_uuid: string, file_path: string, values: object) {
    return { related_model_uuid, type_id: service.attachmentType, file_path, ...values };
  }
}
