import { Injectable } from '@angular/core';
import { Document, DocumentFolder } from '../../data/entities/tasks';
import type { RemoteFindParams } from '../../data/remote-params';
import { RemoteModelService } from '../../sync/remote-model.service';
import { all, changedSince, isIn } from '../../sync/remote-queries';
import { liveValues } from '../live-values';

@Injectable({ providedIn: 'root' })
export class DocumentsService extends RemoteModelService<Document> {
  readonly modelType = Document;
  readonly tableAlias = 'document';
  readonly modelApiPath = 'documents';
  override readonly modelStorageKey = 'documents';

  override async getRemoteParams(since: string): Promise<RemoteFindParams> {
    const folders = await liveValues(this.databaseService, DocumentFolder, 'id');
    return { query: all(isIn('folder_id', 'integer', folders), changedSince(since)) };
  }
}
