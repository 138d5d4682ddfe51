import { inject, Injectable } from '@angular/core';
import { from, map, type Observable, switchMap } from 'rxjs';
import { CampaignSurvey, type Survey } from '../../data/entities/surveys';
import { asList, LocalModelService, type OneOrMany, type Writable } from '../../data/local-model.service';
import { missingPairs } from '../common/missing-pairs';
import { SurveyService } from './survey.service';

export type CampaignSurveyLink = Pick<CampaignSurvey, 'campaign_id' | 'survey_id'>;

/** Which surveys belong to a campaign; only the device keeps this. */
@Injectable({ providedIn: 'root' })
export class CampaignSurveyService extends LocalModelService<CampaignSurvey> {
  readonly modelType = CampaignSurvey;
  readonly tableAlias = 'campaign_survey';

  private readonly surveyService = inject(SurveyService);

  /** Answers the links that were new. */
  async _upsertLocal(data: OneOrMany<Writable<CampaignSurvey>>): Promise<CampaignSurvey[]> {
    const links = asList(data) as CampaignSurveyLink[];
    const columns = ['campaign_id', 'survey_id'] as ['campaign_id', 'survey_id'];
    return this.upsertLocalP(await missingPairs(this.databaseService, CampaignSurvey, columns, links));
  }

  getSurveysByCampaignId(campaign_id: number): Observable<Survey[]> {
    return from(this.findLocalP({ campaign_id })).pipe(
      map(links => links.map(({ survey_id }) => survey_id!)),
      switchMap(ids => this.surveyService.getSurveysByIds(ids)),
    );
  }
}
