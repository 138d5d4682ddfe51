import { Injectable } from '@angular/core';
import type { Observable } from 'rxjs';
import { streamOf } from '../../../core/streams';
import { Attachment } from '../../../data/entities/tasks';
import { RemoteModelService } from '../../../sync/remote-model.service';
import { all, equal } from '../../../sync/remote-queries';
import type { Row } from '../../../sync/remote-resource';
import type { SpecificationDocument } from './report-records';

/** Templates and attachments for reports. They are only asked for, never stored. */
@Injectable({ providedIn: 'root' })
export class SpecificationDocumentService extends RemoteModelService<Attachment> {
  readonly modelType = Attachment;
  readonly tableAlias = 'specification-document';
  readonly modelApiPath = 'specification-documents';
  override readonly modelStorageKey = 'specification-documents';

  findRemoteDocuments(systemSetId: number): Observable<SpecificationDocument[]> {
    const found = this.findRemoteP({ query: all(equal('system_set_id', 'integer', systemSetId)) });
    return streamOf(found as Promise<unknown> as Promise<SpecificationDocument[]>);
  }

  override async getRemoteDataP(_since: string): Promise<Row[]> {
    return [];
  }
}
