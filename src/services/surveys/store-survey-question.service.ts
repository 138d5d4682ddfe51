import { inject, Injectable } from '@angular/core';
import { StoreSurveyService } from './store-survey.service';
import { SurveyQuestionService } from './survey-question.service';

@Injectable({ providedIn: 'root' })
export class StoreSurveyQuestionService extends SurveyQuestionService {
  override readonly modelStorageKey = 'store-survey-questions';
  protected override readonly surveyService = inject(StoreSurveyService);
}
