import { Column, Entity, Index, PrimaryGeneratedColumn } from 'typeorm';

@Entity({ name: 'visit_surveys' })
@Index(['visit_id', 'survey_id'], { unique: true })
export class VisitSurvey {
  @PrimaryGeneratedColumn({ type: 'integer' })
  id: number;

  @Column({ type: 'int', nullable: true })
  visit_id: number | null;

  @Column({ type: 'int', nullable: true })
  survey_id: number | null;
}
