import { Injectable } from '@angular/core';
import type { Observable } from 'rxjs';
import { streamOf } from '../../../core/streams';
import { type PaintingSystemFilter, PaintingSystemFilterOption } from '../../../data/entities/catalog';
import { RemoteModelService } from '../../../sync/remote-model.service';
import type { WithJoined } from '../../common/joined-columns';
import { related } from '../../common/joins';

export type FilterOption = WithJoined<PaintingSystemFilterOption, 'painting_system_filter', PaintingSystemFilter>;

@Injectable({ providedIn: 'root' })
export class PaintingSystemOptionFilterService extends RemoteModelService<PaintingSystemFilterOption> {
  readonly modelType = PaintingSystemFilterOption;
  readonly tableAlias = 'painting_system_filter_option';
  readonly modelApiPath = 'painting-system-filter-options';
  override readonly modelStorageKey = 'painting-system-filter-options';

  /** The options of every filter, under the filter's name. */
  getPSFilterOptionsGroupedByFilterGroup(): Observable<Map<string, FilterOption[]>> {
    const filter = related('painting_system_filters', 'painting_system_filter', 'painting_system_filter_id');
    const options = this.findLocalP({ deleted_at: null }, [filter]) as Promise<FilterOption[]>;
    return streamOf(options.then(found => Map.groupBy(found, option => option.painting_system_filter_name ?? '')));
  }
}
