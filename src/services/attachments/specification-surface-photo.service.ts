import { Injectable } from '@angular/core';
import type { Observable } from 'rxjs';
import { IsNull } from 'typeorm';
import { streamOf } from '../../core/streams';
import { readEdits } from '../../data/local-edits';
import { type Attachment, SpecificationAttachmentType } from '../../data/entities/tasks';
import { findOnServer } from '../../sync/find-on-server';
import { mergeMeta, metaText } from './meta-text';
import { SpecificationPictureService } from './specification-picture.service';

@Injectable({ providedIn: 'root' })
export class SpecificationSurfacePhotoService extends SpecificationPictureService {
  override readonly attachmentType = SpecificationAttachmentType.SPECIFICATION_SURFACE_PHOTO;
  override readonly uploadApiRoute = 'specification-surfaces';
  override readonly relatedModelEntity = 'SpecificationSurface';
  override readonly modelStorageKey = 'specification-surface-photo';
  override readonly apiIncludes = ['specificationSurfaces'];
  protected readonly parents = 'surfaces';

  getSpecificationSurfacePhotos({
    specificationSurfaceUuid,
    includeSoftDeleted = false,
  }: {
    specificationSurfaceUuid: string;
    includeSoftDeleted?: boolean;
  }): Observable<Attachment[]> {
    return streamOf(
      this.findLocalP({
        ...this.photosOf(specificationSurfaceUuid),
        ...(includeSoftDeleted ? {} : { deleted_at: null }),
      }),
    );
  }

  countSpecificationSurfacePhotos(specificationSurfaceUuid: string): Observable<number> {
    return this.count({ ...this.photosOf(specificationSurfaceUuid), deleted_at: null });
  }

  /** By surface; those without photos are left out. */
  async countOfSurfaces(uuids: string[]): Promise<Map<string, number>> {
    const rows: { uuid: string; total: number }[] = await this.connection.query(
      `SELECT related_model_uuid AS uuid, COUNT(*) AS total FROM attachments
       WHERE type_id = ? AND deleted_at IS NULL AND related_model_uuid IN (SELECT value FROM json_each(?))
       GROUP BY related_model_uuid`,
      [this.attachmentType, JSON.stringify(uuids)],
    );
    return new Map(rows.map(({ uuid, total }) => [uuid, total]));
  }

  /** The office may have written a caption since then, and the user have put the photo in another place only. */
  override async updateAttachmentRemote(remoteUuid: string, row: Attachment): Promise<Attachment> {
    const edits = (await readEdits(this.getEntityManager(), [row.uuid])).get(row.uuid);
    const server = edits && (await findOnServer(this, { uuid: remoteUuid }));
    if (server) {
      const { before } = edits['meta'] ?? { before: row.meta };
      const meta = mergeMeta(before, row.meta, metaText(server).meta);
      await this.getRepository().update({ uuid: row.uuid, meta: row.meta ?? IsNull() }, { meta });
      row.meta = meta;
    }
    return super.updateAttachmentRemote(remoteUuid, row);
  }

  private photosOf = (related_model_uuid: string) => ({ related_model_uuid, type_id: this.attachmentType });
}
