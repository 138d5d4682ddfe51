import { Column, Entity } from 'typeorm';
import { BaseModel } from '../../base.model';

@Entity({ name: 'distribution_survey_items' })
export class DistributionSurveyItem extends BaseModel {
  table = 'distribution_survey_items';

  @Column({ type: 'int', nullable: true })
  distribution_survey_id: number | null;

  @Column({ type: 'int', nullable: true })
  product_id: number | null;

  @Column({ type: 'int', nullable: true })
  quantity: number | null;
}
