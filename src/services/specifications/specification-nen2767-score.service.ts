import { Injectable } from '@angular/core';
import { SpecificationNen2767Score } from '../../data/entities/projects';
import { stdList } from '../common/joins';
import { BelowSpecificationService } from './below-specification.service';

export type ScoreWithBase = SpecificationNen2767Score & { base_value?: string | null };

/** Names the base that a score is about. */
export const baseOfScore = { ...stdList('base', 'base_id'), columns: ['value'] };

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
}
