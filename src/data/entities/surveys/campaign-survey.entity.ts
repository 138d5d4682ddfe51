import { Column, Entity, Index, PrimaryGeneratedColumn } from 'typeorm';

@Entity({ name: 'campaign_surveys' })
@Index(['campaign_id', 'survey_id'], { unique: true })
export class CampaignSurvey {
  @PrimaryGeneratedColumn({ type: 'integer' })
  id: number;

  @Column({ type: 'int', nullable: true })
  campaign_id: number | null;

  @Column({ type: 'int', nullable: true })
  survey_id: number | null;
}
