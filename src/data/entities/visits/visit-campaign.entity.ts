import { Column, Entity, PrimaryGeneratedColumn } from 'typeorm';

@Entity({ name: 'visit_campaigns' })
export class VisitCampaign {
  @PrimaryGeneratedColumn({ type: 'integer' })
  id: number;

  @Column({ type: 'int', nullable: true })
  visit_id: number | null;

  @Column({ type: 'int', nullable: true })
  campaign_id: number | null;
}
