import { Entity } from 'typeorm';
import { InStoreSurvey } from './in-store-survey';

@Entity({ name: 'distribution_surveys' })
export class DistributionSurvey extends InStoreSurvey {
  table = 'distribution_surveys';
}
