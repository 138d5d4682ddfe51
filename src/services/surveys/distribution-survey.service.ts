import { Injectable } from '@angular/core';
import { DistributionSurvey } from '../../data/entities/surveys';
import { LocalModelService } from '../../data/local-model.service';

@Injectable({ providedIn: 'root' })
export class DistributionSurveyService extends LocalModelService<DistributionSurvey> {
  readonly modelType = DistributionSurvey;
  readonly tableAlias = 'distribution_survey';
}
