import { Injectable } from '@angular/core';
import { DistributionSurvey, DistributionSurveyItem } from '../../data/entities/surveys';
import type { RemoteFindParams } from '../../data/remote-params';
import { RemoteModelService } from '../../sync/remote-model.service';
import { liveValues } from '../live-values';

@Injectable({ providedIn: 'root' })
export class DistributionSurveyItemService extends RemoteModelService<DistributionSurveyItem> {
  readonly modelType = DistributionSurveyItem;
  readonly tableAlias = 'distribution_survey_item';
  readonly modelApiPath = 'distribution-survey-items';
  override readonly modelStorageKey = 'distribution-survey-items';

  override async getRemoteParams(since: string): Promise<RemoteFindParams[]> {
    const surveys = await liveValues(this.databaseService, DistributionSurvey, 'id');
    return this.paramsBelow('distribution_survey_id', 'integer', surveys, since);
  }
}
