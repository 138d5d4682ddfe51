import { Injectable, inject } from '@angular/core';
import { DatabaseService } from '../../data/database.service';
import { Campaign, DistributionSurvey, PricingSurvey, Survey, SurveyQuestion } from '../../data/entities/surveys';
import { storeServerRows } from '../common/server-rows';
import { CampaignSurveyService } from '../surveys/campaign-survey.service';
import { CalendarEventService } from './calendar-event.service';
import { VisitCampaignService } from './visit-campaign.service';
import type { VisitRelations } from './visit-relations';
import { VisitSurveyService } from './visit-survey.service';

/** Stores what came along with visits. */
@Injectable({ providedIn: 'root' })
export class VisitRelationsService {
  private readonly database = inject(DatabaseService);
  private readonly events = inject(CalendarEventService);
  private readonly visitCampaigns = inject(VisitCampaignService);
  private readonly visitSurveys = inject(VisitSurveyService);
  private readonly campaignSurveys = inject(CampaignSurveyService);

  async store(rows: VisitRelations): Promise<void> {
    await storeServerRows(this.database, Campaign, rows.campaigns);
    await storeServerRows(this.database, DistributionSurvey, rows.distributionSurveys);
    await storeServerRows(this.database, PricingSurvey, rows.pricingSurveys);
    await storeServerRows(this.database, Survey, rows.surveys);
    await storeServerRows(this.database, SurveyQuestion, rows.questions);
    await this.visitCampaigns.upsertLocalP(rows.visitCampaigns);
    await this.visitSurveys.upsertLocalP(rows.visitSurveys);
    if (rows.campaignSurveys.length) await this.campaignSurveys._upsertLocal(rows.campaignSurveys);
    if (rows.events.length) await this.events.storeFromServer(rows.events);
  }
}
