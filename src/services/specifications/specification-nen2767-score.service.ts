import { Injectable, inject } from '@angular/core';
import type { Observable } from 'rxjs';
import { SpecificationNen2767Score } from '../../data/entities/projects';
import { StdListService } from '../standard-lists/std-list.service';

export type ScoreWithBase = SpecificationNen2767Score & { base?: string | null };
import { BelowSpecificationService } from './below-specification.service';

/** The condition of one base of a building. */
@Injectable({ providedIn: 'root' })
export class SpecificationNen2767ScoreService extends BelowSpecificationService<SpecificationNen2767Score> {
  readonly modelType = SpecificationNen2767Score;
  readonly tableAlias = 'specification_nen2767_score';
  readonly modelApiPath = 'specification-nen2767-scores';
  override readonly modelStorageKey = 'specification-nen2767-score';
  protected readonly parents = 'specifications';
  protected readonly parentColumn = 'specification_id';
  protected override readonly remoteAppends = ['false'];

  private readonly stdListService = inject(StdListService);

  override addAdditionalInformation(score: SpecificationNen2767Score): Observable<ScoreWithBase> {
    return this.stdListService.attachStdListItemValueTo(score, 'SelectionBuildingPartBase', 'base_id', 'base');
  }
}
