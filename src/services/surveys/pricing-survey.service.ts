import { Injectable } from '@angular/core';
import { PricingSurvey } from '../../data/entities/surveys';
import { LocalModelService } from '../../data/local-model.service';

@Injectable({ providedIn: 'root' })
export class PricingSurveyService extends LocalModelService<PricingSurvey> {
  readonly modelType = PricingSurvey;
  readonly tableAlias = 'pricing_survey';
}
