import { Injectable } from '@angular/core';
import { Specification } from '../../data/entities/projects';
import { SpecificationAttachmentType } from '../../data/entities/tasks';
import type { RemoteRule } from '../../data/remote-params';
import { isIn } from '../../sync/remote-queries';
import { AttachmentService } from './attachment.service';

@Injectable({ providedIn: 'root' })
export class SpecificationPhotoService extends AttachmentService {
  override readonly attachmentType: SpecificationAttachmentType = SpecificationAttachmentType.SPECIFICATION_PHOTO;
  override readonly uploadApiRoute = 'specifications';
  override readonly relatedModelEntity = 'Specification';
  override readonly modelStorageKey: string = 'specification-photo';
  override readonly apiIncludes = ['specifications'];
  override readonly remoteAppends: string[] = ['attachment_link', 'specification_link'];
  override readonly saveLocally = false;

  /** Closed specifications keep their pictures on the server. */
  override async getRelatedRules(): Promise<RemoteRule[]> {
    const open: { id: number }[] = await this.connection.query(
      `SELECT id FROM "${this.connection.getMetadata(Specification).tableName}"
       WHERE is_open = 1 AND deleted_at IS NULL AND id IS NOT NULL ORDER BY id`,
    );
    const ids = open.map(({ id }) => id);
    return [isIn('specifications.id', 'integer', ids)];
  }
}
