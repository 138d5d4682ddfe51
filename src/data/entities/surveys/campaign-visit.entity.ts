import { Column, Entity } from 'typeorm';
import { BaseModel } from '../../base.model';

@Entity({ name: 'campaign_visits' })
export class CampaignVisit extends BaseModel {
  table = 'campaign_visits';

  @Column({ type: 'int', nullable: true })
  campaign_id: number | null;

  @Column({ type: 'int', nullable: true })
  type_id: number | null;

  @Column({ type: 'varchar', nullable: true })
  subject: string | null;

  @Column({ type: 'varchar', nullable: true })
  location: string | null;

  @Column({ type: 'varchar', nullable: true })
  description: string | null;

  @Column({ type: 'int', nullable: true })
  campaign_activity_id: number | null;
}
