import { inject, Injectable } from '@angular/core';
import { SurveySection } from '../../data/entities/surveys';
import type { RemoteFindParams } from '../../data/remote-params';
import { RemoteModelService } from '../../sync/remote-model.service';
import { StoreSurveyService } from './store-survey.service';

@Injectable({ providedIn: 'root' })
export class SurveySectionService extends RemoteModelService<SurveySection> {
  readonly modelType = SurveySection;
  readonly tableAlias = 'survey_section';
  readonly modelApiPath = 'survey-sections';
  override readonly modelStorageKey = 'survey-sections';

  private readonly storeSurveyService = inject(StoreSurveyService);

  override async getRemoteParams(since: string): Promise<RemoteFindParams[]> {
    const surveys = await this.storeSurveyService.findLocalSurveysP();
    const ids = surveys.map(({ id }) => id);
    return this.paramsBelow('survey_id', 'integer', ids, since);
  }
}
