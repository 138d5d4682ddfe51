import { Column, Entity } from 'typeorm';
import { BaseModel } from '../../base.model';
import { SurveyQuestionRequired } from './survey.enums';

@Entity({ name: 'survey_questions' })
export class SurveyQuestion extends BaseModel {
  table = 'survey_questions';

  @Column({ type: 'int' })
  survey_id: number;

  @Column({ type: 'varchar' })
  question: string;

  @Column({ type: 'varchar' })
  question_meta: string;

  @Column({ type: 'int' })
  type_id: number;

  @Column({ type: 'int' })
  required_id: number;

  @Column({ type: 'int', nullable: true })
  survey_section_id: number | null;

  @Column({ type: 'int', nullable: true })
  sort_order: number | null;

  @Column({ type: 'int', nullable: true })
  pricelist_id: number | null;

  get required(): boolean {
    return this.required_id === SurveyQuestionRequired.REQUIRED;
  }
}
