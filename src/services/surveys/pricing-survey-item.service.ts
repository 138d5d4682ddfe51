import { Injectable } from '@angular/core';
import { PricingSurvey, PricingSurveyItem } from '../../data/entities/surveys';
import type { RemoteFindParams } from '../../data/remote-params';
import { RemoteModelService } from '../../sync/remote-model.service';
import { liveValues } from '../live-values';

@Injectable({ providedIn: 'root' })
export class PricingSurveyItemService extends RemoteModelService<PricingSurveyItem> {
  readonly modelType = PricingSurveyItem;
  readonly tableAlias = 'pricing_survey_item';
  readonly modelApiPath = 'pricing-survey-items';
  override readonly modelStorageKey = 'pricing-survey-items';

  override async getRemoteParams(since: string): Promise<RemoteFindParams[]> {
    const surveys = await liveValues(this.databaseService, PricingSurvey, 'id');
    return this.paramsBelow('pricing_survey_id', 'integer', surveys, since);
  }
}
