/*
 * Binds one kind of record to the shared remote model service: the fields say which entity, query
 * alias, API path and storage key to use, and downloads are narrowed to what changed since the
 * given moment.
 */
import { Injectable } from '@angular/core';
import { UnitType } from '../../data/entities/tasks';
import type { RemoteFindParams } from '../../data/remote-params';
import { RemoteModelService } from '../../sync/remote-model.service';
import { all, changedSince } from '../../sync/remote-queries';

/** Product segments that assortment plans are made in. */
@Injectable({ providedIn: 'root' })
export class UnitTypeService extends RemoteModelService<UnitType> {
  readonly modelType = UnitType;
  readonly tableAlias = 'unit_type';
  readonly modelApiPath = 'unit-types';
  override readonly modelStorageKey = 'unit-types';

  override getRemoteParams(since: string): RemoteFindParams {
    return { query: all(changedSince(since)) };
  }
}
