import type {
  Campaign,
  CampaignSurvey,
  DistributionSurvey,
  PricingSurvey,
  Survey,
  SurveyQuestion,
} from '../../data/entities/surveys';
import type { CalendarEvent, Visit, VisitCampaign, VisitSurvey } from '../../data/entities/visits';
import { included, uniqueBy } from '../common/included';

export interface VisitRelations {
  events: CalendarEvent[];
  campaigns: Campaign[];
  visitCampaigns: Pick<VisitCampaign, 'visit_id' | 'campaign_id'>[];
  distributionSurveys: DistributionSurvey[];
  pricingSurveys: PricingSurvey[];
  surveys: Survey[];
  questions: SurveyQuestion[];
  campaignSurveys: Pick<CampaignSurvey, 'campaign_id' | 'survey_id'>[];
  visitSurveys: Pick<VisitSurvey, 'visit_id' | 'survey_id'>[];
}

type ServerVisit = Partial<Visit> & object;

/** Surveys belong to a campaign, so those of a visit without one are left out. */
const surveysOf = (visit: ServerVisit): Survey[] =>
  included(visit, 'primaryCampaign').length ? uniqueBy(included<Survey>(visit, 'surveys'), 'uuid') : [];

const inStoreSurveys = <T extends DistributionSurvey | PricingSurvey>(visit: ServerVisit, relation: string): T[] =>
  included<T>(visit, relation).map(survey => ({ ...survey, visit_id: visit.id ?? null }));

/** The rows of other tables that visits from the server carry. */
export function visitRelations(visits: readonly ServerVisit[]): VisitRelations {
  const accountCampaigns = (visit: ServerVisit) =>
    included(visit, 'account').flatMap(account => included<Campaign>(account, 'campaigns'));
  const primaryCampaigns = (visit: ServerVisit) => included<Campaign>(visit, 'primaryCampaign');
  const surveys = visits.flatMap(surveysOf);
  return {
    events: visits.flatMap(visit => included<CalendarEvent>(visit, 'calendarEvent')),
    campaigns: uniqueBy(
      visits.flatMap(visit => [...primaryCampaigns(visit), ...accountCampaigns(visit)]),
      'uuid',
    ),
    visitCampaigns: visits.flatMap(visit =>
      accountCampaigns(visit).map(campaign => ({ visit_id: visit.id ?? null, campaign_id: campaign.id })),
    ),
    distributionSurveys: uniqueBy(
      visits.flatMap(visit => inStoreSurveys<DistributionSurvey>(visit, 'distributionSurveys')),
      'uuid',
    ),
    pricingSurveys: uniqueBy(
      visits.flatMap(visit => inStoreSurveys<PricingSurvey>(visit, 'pricingSurveys')),
      'uuid',
    ),
    surveys: uniqueBy(surveys, 'uuid'),
    questions: uniqueBy(
      surveys.flatMap(survey => included<SurveyQuestion>(survey, 'questions')),
      'uuid',
    ),
    campaignSurveys: visits.flatMap(visit =>
      surveysOf(visit).map(survey => ({ campaign_id: primaryCampaigns(visit)[0].id, survey_id: survey.id })),
    ),
    visitSurveys: visits.flatMap(visit =>
      surveysOf(visit).map(survey => ({ visit_id: visit.id ?? null, survey_id: survey.id })),
    ),
  };
}
