import { Injectable } from '@angular/core';
import { RelationshipType } from '../../data/entities/links';
import type { RemoteFindParams } from '../../data/remote-params';
import { RemoteModelService } from '../../sync/remote-model.service';
import { changedSince } from '../../sync/remote-queries';

export enum RelationshipTypeName {
  SHIP_TO = 'SH SHIP TO',
}

/** The kinds of links between accounts. */
@Injectable({ providedIn: 'root' })
export class RelationshipTypeService extends RemoteModelService<RelationshipType> {
  readonly modelType = RelationshipType;
  readonly tableAlias = 'relationship_types';
  readonly modelApiPath = 'relationship-types';
  override readonly modelStorageKey = 'relationship-types';

  override getRemoteParams(since: string): RemoteFindParams {
    return { limit: 1000, appends: ['false'], query: changedSince(since) };
  }
}
