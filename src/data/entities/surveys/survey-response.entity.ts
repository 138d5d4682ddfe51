import { Column, Entity } from 'typeorm';
import { BaseModel } from '../../base.model';

@Entity({ name: 'survey_responses' })
export class SurveyResponse extends BaseModel {
  table = 'survey_responses' as const;

  @Column({ type: 'int', nullable: true })
  survey_id: number | null;

  @Column({ type: 'int', nullable: true })
  complete: number | null;

  @Column({ type: 'int', nullable: true })
  respondable_id: number | null;

  @Column({ type: 'varchar', nullable: true })
  respondable_type: string | null;

  @Column({ type: 'int', nullable: true })
  campaign_id: number | null;
}
