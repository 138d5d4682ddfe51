import { inject, Injectable } from '@angular/core';
import type { Survey } from '../../data/entities/surveys';
import { asList, type OneOrMany, type Writable } from '../../data/local-model.service';
import type { RemoteFindParams } from '../../data/remote-params';
import { included } from '../common/included';
import { SurveyQuestionService } from './survey-question.service';
import { SurveyResponseService } from './survey-response.service';
import { SurveyService } from './survey.service';

/** All surveys of a sales-force user, with their questions and his responses, at every sync. */
@Injectable({ providedIn: 'root' })
export class MySurveyService extends SurveyService {
  override readonly apiIncludes = ['questions', 'responses'];

  private readonly surveyQuestionService = inject(SurveyQuestionService);
  private readonly surveyResponseService = inject(SurveyResponseService);

  override getMobileApiPath(): string {
    return 'mobile-app/my-surveys';
  }

  override async getRemoteParams(): Promise<RemoteFindParams> {
    return { include: this.apiIncludes };
  }

  override async syncIncludesP(data: OneOrMany<Writable<Survey>>): Promise<OneOrMany<Survey>> {
    await this.insertRelatedData(asList(data));
    return data as OneOrMany<Survey>;
  }

  async insertRelatedData(surveys: object[]): Promise<void> {
    await this.surveyQuestionService.storeFromServer(surveys.flatMap(survey => included(survey, 'questions')));
    await this.surveyResponseService.storeFromServer(surveys.flatMap(survey => included(survey, 'responses')));
  }
}
