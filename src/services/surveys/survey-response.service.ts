import { inject, Injectable } from '@angular/core';
import { type Observable, of } from 'rxjs';
import { streamOf } from '../../core/streams';
import { SurveyResponse } from '../../data/entities/surveys';
import type { RemoteFindParams, RemoteRuleQuery } from '../../data/remote-params';
import type { RuleGroup } from '../../data/sql/rule-query';
import { allOf, among } from '../../data/sql/rules';
import { RemoteModelService } from '../../sync/remote-model.service';
import { all, changedSince, equal, isIn } from '../../sync/remote-queries';
import { SurveyService } from './survey.service';

/** One filled-in questionnaire: the user's answers about one record. */
@Injectable({ providedIn: 'root' })
export class SurveyResponseService extends RemoteModelService<SurveyResponse> {
  readonly modelType = SurveyResponse;
  readonly tableAlias = 'survey_response';
  readonly modelApiPath = 'survey-responses';
  override readonly modelStorageKey: string = 'survey-responses';

  protected readonly surveyService: SurveyService = inject(SurveyService);

  override async getRemoteParams(since: string): Promise<RemoteFindParams> {
    const user = await this.getAuthenticatedUserP();
    return { query: all(equal('owner_id', 'integer', user?.id), await this.isWanted(), changedSince(since)) };
  }

  override async getLocalRules(): Promise<RuleGroup> {
    return allOf(among('survey_id', await this.surveyIds()));
  }

  async findLocalSurveyResponsesP(): Promise<SurveyResponse[]> {
    return this.findLocalWhereP(await this.getLocalRules());
  }

  /** A record that the server does not know yet has no response. */
  getSurveyResponse(
    survey_id: number,
    respondable_id: number | null,
    campaign_id: number | null,
  ): Observable<SurveyResponse | null> {
    return respondable_id ? streamOf(this.findOneLocalP({ survey_id, respondable_id, campaign_id })) : of(null);
  }

  /** Which of the user's responses come to the device. */
  protected async isWanted(): Promise<RemoteRuleQuery> {
    return all(isIn('survey_id', 'integer', await this.surveyIds()));
  }

  protected async surveyIds(): Promise<(number | null)[]> {
    return (await this.surveyService.findLocalSurveysP()).map(({ id }) => id);
  }
}
