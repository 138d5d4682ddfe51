import { inject, Injectable } from '@angular/core';
import { firstValueFrom, type Observable } from 'rxjs';
import { streamOf } from '../../core/streams';
import { Campaign, CampaignVisit, type Survey } from '../../data/entities/surveys';
import { asList, type OneOrMany, type Writable } from '../../data/local-model.service';
import type { RemoteFindParams } from '../../data/remote-params';
import { RemoteModelService } from '../../sync/remote-model.service';
import { all, changedSince, isIn } from '../../sync/remote-queries';
import { included, uniqueBy } from '../common/included';
import { type CampaignSurveyLink, CampaignSurveyService } from './campaign-survey.service';
import { SurveyQuestionService } from './survey-question.service';
import { SurveyService } from './survey.service';

/** The visits that a campaign asks for, as templates. */
@Injectable({ providedIn: 'root' })
export class CampaignVisitService extends RemoteModelService<CampaignVisit> {
  readonly modelType = CampaignVisit;
  readonly tableAlias = 'campaign_visit';
  readonly modelApiPath = 'campaign-visits';
  override readonly modelStorageKey = 'campaign-visit';
  override readonly apiIncludes = ['surveys', 'surveys.questions'];

  private readonly surveyService = inject(SurveyService);
  private readonly surveyQuestionService = inject(SurveyQuestionService);
  private readonly campaignSurveyService = inject(CampaignSurveyService);

  override async getRemoteParams(since: string): Promise<RemoteFindParams> {
    const campaigns = await firstValueFrom(this.findLocalCampaigns());
    const ids = campaigns.map(({ id }) => id);
    return {
      include: this.apiIncludes,
      appends: ['false'],
      query: all(isIn('campaign_id', 'integer', ids), changedSince(since)),
    };
  }

  findLocalCampaigns(): Observable<Campaign[]> {
    return streamOf(this.databaseService.getRepository(Campaign).find());
  }

  buildCampaignSurveys(surveys: Writable<Survey>[], campaign_id: number | null): CampaignSurveyLink[] {
    return surveys.map(({ id }) => ({ campaign_id, survey_id: id ?? null }));
  }

  override async syncIncludesP(data: OneOrMany<Writable<CampaignVisit>>): Promise<OneOrMany<CampaignVisit>> {
    const surveysOf = (visit: object) => included<Writable<Survey>>(visit, 'surveys');
    const surveys = uniqueBy(asList(data).flatMap(surveysOf), 'id');
    if (surveys.length) {
      const links = asList(data).flatMap(visit =>
        this.buildCampaignSurveys(surveysOf(visit), visit.campaign_id ?? null),
      );
      await this.surveyService.storeFromServer(surveys);
      await this.campaignSurveyService._upsertLocal(links);
      await this.surveyQuestionService.storeFromServer(surveys.flatMap(survey => included(survey, 'questions')));
    }
    return data as OneOrMany<CampaignVisit>;
  }
}
