import { Column, Entity } from 'typeorm';
import { BaseModel } from '../../base.model';

@Entity({ name: 'survey_sections' })
export class SurveySection extends BaseModel {
  table = 'survey_sections';

  @Column({ type: 'varchar', nullable: true })
  name: string | null;

  @Column({ type: 'int', nullable: true })
  survey_id: number | null;

  @Column({ type: 'int', nullable: true })
  sort_order: number | null;
}
