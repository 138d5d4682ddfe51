import { Injectable } from '@angular/core';
import { AttachmentType } from '../../data/entities/tasks';
import { Visit } from '../../data/entities/visits';
import type { RemoteFindParams } from '../../data/remote-params';
import { all, equal, isIn } from '../../sync/remote-queries';
import { liveValues } from '../live-values';
import { AttachmentService } from './attachment.service';

/** Photos taken at store visits. */
@Injectable({ providedIn: 'root' })
export class VisitAttachmentService extends AttachmentService {
  override readonly attachmentType = AttachmentType.PHOTO;
  override readonly uploadApiRoute = 'visits';
  override readonly relatedModelEntity = 'Visit';
  override readonly modelStorageKey = 'visit-photo';
  override readonly apiIncludes = ['visits'];

  /** Photos that have come since the last sync. */
  async fetchOfVisit(uuid: string): Promise<void> {
    const query = all(isIn('visits.uuid', 'string', [uuid]), equal('type_id', 'integer', this.attachmentType));
    const remoteAttachments = await this.findRemoteP({ include: this.apiIncludes, query });
    await this.insertRemoteAttachments({ remoteAttachments, localAttachments: await this.findAllOfType() });
  }

  override async getRemoteParams(since: string): Promise<RemoteFindParams[]> {
    const visits = await liveValues(this.databaseService, Visit, 'uuid');
    const ofType = equal('type_id', 'integer', this.attachmentType);
    const changes = await this.changesBelow('visits.uuid', 'string', visits, since);
    return changes.map(query => ({ include: this.apiIncludes, query: all(...query.rules, ofType) }));
  }
}
