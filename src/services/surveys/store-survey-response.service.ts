import { inject, Injectable } from '@angular/core';
import { StoreSurveyService } from './store-survey.service';
import { SurveyResponseService } from './survey-response.service';

@Injectable({ providedIn: 'root' })
export class StoreSurveyResponseService extends SurveyResponseService {
  override readonly modelStorageKey = 'store-survey-responses';
  protected override readonly surveyService = inject(StoreSurveyService);

  /** Also of surveys that were replaced since. */
  protected override async surveyIds(): Promise<(number | null)[]> {
    const surveys = await this.surveyService.findLocalWhereP(await this.surveyService.getLocalRules());
    return surveys.map(({ id }) => id);
  }
}
