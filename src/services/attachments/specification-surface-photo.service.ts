import { Injectable } from '@angular/core';
import type { Observable } from 'rxjs';
import { SpecificationSurface } from '../../data/entities/projects';
import { type Attachment, SpecificationAttachmentType } from '../../data/entities/tasks';
import type { RemoteRule } from '../../data/remote-params';
import { isIn } from '../../sync/remote-queries';
import { liveValues } from '../live-values';
import { AttachmentService } from './attachment.service';

@Injectable({ providedIn: 'root' })
export class SpecificationSurfacePhotoService extends AttachmentService {
  override readonly attachmentType = SpecificationAttachmentType.SPECIFICATION_SURFACE_PHOTO;
  override readonly uploadApiRoute = 'specification-surfaces';
  override readonly relatedModelEntity = 'SpecificationSurface';
  override readonly modelStorageKey = 'specification-surface-photo';
  override readonly apiIncludes = ['specificationSurfaces'];
  override readonly remoteAppends = ['attachment_link', 'specification_link'];
  override readonly saveLocally = false;

  override async getRelatedRules(): Promise<RemoteRule[]> {
    const surfaces = await liveValues(this.databaseService, SpecificationSurface, 'uuid');
    return [isIn('specificationSurfaces.uuid', 'string', surfaces)];
  }

  getSpecificationSurfacePhotos({
    specificationSurfaceUuid,
    includeSoftDeleted = false,
  }: {
    specificationSurfaceUuid: string;
    includeSoftDeleted?: boolean;
  }): Observable<Attachment[]> {
    return this.findLocal({
      ...this.photosOf(specificationSurfaceUuid),
      ...(includeSoftDeleted ? {} : { deleted_at: null }),
    });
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

  private photosOf = (related_model_uuid: string) => ({ related_model_uuid, type_id: this.attachmentType });
}
