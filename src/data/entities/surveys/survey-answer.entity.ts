import { BeforeInsert, BeforeUpdate, Column, Entity } from 'typeorm';
import { toJsonText } from '../../../core/json';
import { BaseModel } from '../../base.model';

@Entity({ name: 'survey_answers' })
export class SurveyAnswer extends BaseModel {
  table = 'survey_answers' as const;

  @Column({ type: 'varchar', nullable: true })
  survey_response_uuid: string | null;

  @Column({ type: 'int', nullable: true })
  survey_question_id: number | null;

  @Column({ type: 'varchar', nullable: true })
  answer: string | null;

  @Column({ type: 'varchar', nullable: true })
  answer_meta: string | null;

  @BeforeInsert()
  onInsertAnswer(): void {
    this.convertAnswer();
  }

  @BeforeUpdate()
  onUpdateAnswer(): void {
    this.convertAnswer();
  }

  convertAnswer(): void {
    if (!this.answer) return;
    try {
      this.answer = toJsonText(this.answer);
    } catch (error) {
      console.error('Survey answer cannot be stored as text.', error);
    }
  }
}
