import { Injectable } from '@angular/core';
import { DocumentFolder } from '../../data/entities/tasks';
import type { RemoteFindParams } from '../../data/remote-params';
import { RemoteModelService } from '../../sync/remote-model.service';
import { all, changedSince, equal } from '../../sync/remote-queries';

/** The folders of the maker's standards for stores. */
@Injectable({ providedIn: 'root' })
export class DocumentFoldersService extends RemoteModelService<DocumentFolder> {
  readonly modelType = DocumentFolder;
  readonly tableAlias = 'document_folder';
  readonly modelApiPath = 'document-folders';
  override readonly modelStorageKey = 'documents-folders';

  override getRemoteParams(since: string): RemoteFindParams {
    return { query: all(equal('parentFolder.name', 'string', 'Retail Standard'), changedSince(since)) };
  }
}
