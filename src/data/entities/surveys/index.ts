import { Campaign } from './campaign.entity';
import { CampaignProduct } from './campaign-product.entity';
import { CampaignSurvey } from './campaign-survey.entity';
import { CampaignTarget } from './campaign-target.entity';
import { CampaignVisit } from './campaign-visit.entity';
import { DistributionSurvey } from './distribution-survey.entity';
import { DistributionSurveyItem } from './distribution-survey-item.entity';
import { PricingSurvey } from './pricing-survey.entity';
import { PricingSurveyItem } from './pricing-survey-item.entity';
import { Survey } from './survey.entity';
import { SurveyAnswer } from './survey-answer.entity';
import { SurveyQuestion } from './survey-question.entity';
import { SurveyResponse } from './survey-response.entity';
import { SurveySection } from './survey-section.entity';

export const surveyModels = {
  Campaign,
  CampaignTarget,
  CampaignProduct,
  CampaignVisit,
  CampaignSurvey,
  Survey,
  SurveySection,
  SurveyQuestion,
  SurveyResponse,
  SurveyAnswer,
  DistributionSurvey,
  DistributionSurveyItem,
  PricingSurvey,
  PricingSurveyItem,
};

export * from './campaign.entity';
export * from './campaign-product.entity';
export * from './campaign-survey.entity';
export * from './campaign-target.entity';
export * from './campaign-visit.entity';
export * from './distribution-survey.entity';
export * from './distribution-survey-item.entity';
export * from './pricing-survey.entity';
export * from './pricing-survey-item.entity';
export * from './survey.entity';
export * from './survey-answer.entity';
export * from './survey-question.entity';
export * from './survey-response.entity';
export * from './survey-section.entity';
export * from './survey.enums';
