import { Column, Entity } from 'typeorm';
import { BaseModel } from '../../base.model';

@Entity({ name: 'pricing_survey_items' })
export class PricingSurveyItem extends BaseModel {
  table = 'pricing_survey_items';

  @Column({ type: 'int', nullable: true })
  pricing_survey_id: number | null;

  @Column({ type: 'int', nullable: true })
  product_id: number | null;

  @Column({ type: 'decimal', nullable: true })
  price_in_store: number | null;

  @Column({ type: 'int', nullable: true })
  price_in_store_currency_id: number | null;
}
