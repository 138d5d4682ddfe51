import type { BaseModel } from '../../data/base.model';
import type { RemoteFindParams } from '../../data/remote-params';
import { RemoteModelService } from '../../sync/remote-model.service';
import { linkType } from '../../sync/remote-queries';
import { findOpen, type OpenRecords } from './open-records';

/** Records that belong to one of a specification. They come to the device with it, and go when the server has lost them. */
export abstract class BelowSpecificationService<T extends BaseModel> extends RemoteModelService<T> {
  protected abstract readonly parents: OpenRecords;
  /** Names the parent: by its id when it ends so, else by its uuid. */
  protected abstract readonly parentColumn: keyof T & string;
  protected readonly remoteAppends?: string[];

  override async getRemoteParams(since: string): Promise<RemoteFindParams[]> {
    return this.paramsBelow(this.parentColumn, linkType(this.parentColumn), await this.findParents(), since, {
      appends: this.remoteAppends,
    });
  }

  override async synchroniseP(): Promise<void> {
    await super.synchroniseP();
    await this.removeUnlistedBelow(this.parentColumn, await this.findParents());
  }

  private async findParents(): Promise<(string | number)[]> {
    const key = linkType(this.parentColumn) === 'integer' ? 'id' : 'uuid';
    const parents = await findOpen(this.databaseService, this.parents);
    return parents.map(parent => parent[key]!);
  }
}
