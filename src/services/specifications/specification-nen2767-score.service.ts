import { Injectable, inject } from '@angular/core';
import type { Observable } from 'rxjs';
import { SpecificationNen2767Score } from '../../data/entities/projects';
import type { RemoteFindParams } from '../../data/remote-params';
import { RemoteModelService } from '../../sync/remote-model.service';
import { all, changedSince, isIn } from '../../sync/remote-queries';
import { StdListService } from '../standard-lists/std-list.service';
import { SpecificationService } from './specification.service';

export type ScoreWithBase = SpecificationNen2767Score & { base?: string | null };

/** The condition of one base of a building. */
@Injectable({ providedIn: 'root' })
export class SpecificationNen2767ScoreService extends RemoteModelService<SpecificationNen2767Score> {
  readonly modelType = SpecificationNen2767Score;
  readonly tableAlias = 'specification_nen2767_score';
  readonly modelApiPath = 'specification-nen2767-scores';
  override readonly modelStorageKey = 'specification-nen2767-score';

  private readonly specificationService = inject(SpecificationService);
  private readonly stdListService = inject(StdListService);

  override async getRemoteParams(since: string): Promise<RemoteFindParams> {
    const ids = await this.specificationService.findOpenIds();
    return { query: all(isIn('specification_id', 'integer', ids), changedSince(since)), appends: ['false'] };
  }

  override addAdditionalInformation(score: SpecificationNen2767Score): Observable<ScoreWithBase> {
    return this.stdListService.attachStdListItemValueTo(score, 'SelectionBuildingPartBase', 'base_id', 'base');
  }
}
