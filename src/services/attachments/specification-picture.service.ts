import { utcNow } from '../../core/dates';
import type { Attachment } from '../../data/entities/tasks';
import { writeColumns } from '../../data/record-writer';
import type { RemoteFindParams } from '../../data/remote-params';
import { isDue, syncedStamp } from '../../data/row-stamps';
import { hideMissing } from '../../sync/deletion-check';
import { all, equal, isIn } from '../../sync/remote-queries';
import type { Row } from '../../sync/remote-resource';
import { findOpen } from '../specifications/open-records';
import { AttachmentService, type RemoteAttachments } from './attachment.service';
import { metaText } from './meta-text';

/** Pictures of open specifications or of their surfaces. The files come when a screen shows them. */
export abstract class SpecificationPictureService extends AttachmentService {
  protected abstract readonly parents: 'specifications' | 'surfaces';
  override readonly saveLocally = false;
  override readonly remoteAppends: string[] = ['attachment_link', 'specification_link'];

  override async getRemoteParams(since: string): Promise<RemoteFindParams[]> {
    const { field, type, values } = await this.findParents();
    const ofType = equal('type_id', 'integer', this.attachmentType);
    const changes = await this.changesBelow(field, type, values, since);
    return changes.map(query => ({
      include: this.apiIncludes,
      appends: this.remoteAppends,
      query: all(...query.rules, ofType),
    }));
  }

  override async synchroniseP(logSection?: string): Promise<void> {
    await super.synchroniseP(logSection);
    await this.hideDeleted();
  }

  override async insertRemoteAttachments(received: RemoteAttachments): Promise<boolean> {
    await this.refreshKnown(received.remoteAttachments);
    return super.insertRemoteAttachments(received);
  }

  /** Captions and order are changed on other devices, too. */
  private async refreshKnown(received: Row[]): Promise<void> {
    const stored = new Map((await this.findAllOfType()).map(row => [row.remote_uuid, row]));
    const now = utcNow();
    const changed = received.flatMap(record => {
      const known = stored.get(record.uuid);
      if (!known || isDue(known)) return [];
      const updated_at = record['updated_at'] as string;
      return [{ uuid: known.uuid, ...metaText(record), updated_at, synced_at: syncedStamp(now, updated_at) }];
    });
    await writeColumns(this.connection, this.modelType, changed);
  }

  private async hideDeleted(): Promise<void> {
    const { field, type, values, uuids } = await this.findParents();
    const belongs = ({ remote_uuid, deleted_at, related_model_uuid }: Attachment) =>
      remote_uuid && !deleted_at && uuids.has(related_model_uuid!);
    const known = (await this.findAllOfType()).filter(belongs);
    const ofType = equal('type_id', 'integer', this.attachmentType);
    await hideMissing(this, known, all(isIn(field, type, values), ofType), 'uuid', 'remote_uuid');
  }

  private async findParents() {
    const parents = await findOpen(this.databaseService, this.parents);
    const uuids = new Set(parents.map(({ uuid }) => uuid));
    return this.parents === 'specifications'
      ? { field: 'specifications.id', type: 'integer' as const, values: parents.map(({ id }) => id), uuids }
      : { field: 'specificationSurfaces.uuid', type: 'string' as const, values: [...uuids], uuids };
  }
}
