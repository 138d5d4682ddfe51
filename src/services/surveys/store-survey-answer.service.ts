import { inject, Injectable } from '@angular/core';
import type { RuleOperator } from '../../data/sql/rule-query';
import { StoreSurveyResponseService } from './store-survey-response.service';
import { SurveyAnswerService } from './survey-answer.service';

@Injectable({ providedIn: 'root' })
export class StoreSurveyAnswerService extends SurveyAnswerService {
  override readonly modelStorageKey = 'store-survey-answers';
  protected override readonly surveyResponseService = inject(StoreSurveyResponseService);
  protected override readonly storeTypes: RuleOperator = 'is not';
}
