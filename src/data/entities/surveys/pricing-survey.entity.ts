import { Entity } from 'typeorm';
import { InStoreSurvey } from './in-store-survey';

@Entity({ name: 'pricing_surveys' })
export class PricingSurvey extends InStoreSurvey {
  table = 'pricing_surveys';
}
