import { inject, Injectable } from '@angular/core';
import { StoreSurveyService } from './store-survey.service';
import { SurveyResponseService } from './survey-response.service';

@Injectable({ providedIn: 'root' })
export class StoreSurveyResponseService extends SurveyResponseService {
  override readonly modelStorageKey = 'store-survey-responses';
  protected override readonly surveyService = inject(StoreSurveyService);
}
