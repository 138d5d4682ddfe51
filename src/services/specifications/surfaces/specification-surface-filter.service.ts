import { Injectable } from '@angular/core';
import { SpecificationSurface, SpecificationSurfaceFilter } from '../../../data/entities/projects';
import type { RemoteFindParams } from '../../../data/remote-params';
import { RemoteModelService } from '../../../sync/remote-model.service';
import { all, changedSince, isIn } from '../../../sync/remote-queries';
import { liveValues } from '../../live-values';

/** The filter options under which a surface's painting system was chosen. */
@Injectable({ providedIn: 'root' })
export class SpecificationSurfaceFilterService extends RemoteModelService<SpecificationSurfaceFilter> {
  readonly modelType = SpecificationSurfaceFilter;
  readonly tableAlias = 'specification_surface_filter';
  readonly modelApiPath = 'specification-surface-filters';
  override readonly modelStorageKey = 'specification-surface-filter';

  override async getRemoteParams(since: string): Promise<RemoteFindParams> {
    const uuids = await liveValues(this.databaseService, SpecificationSurface, 'uuid');
    return { query: all(isIn('specification_surface_uuid', 'string', uuids), changedSince(since)) };
  }
}
