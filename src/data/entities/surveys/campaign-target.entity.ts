import { Column, Entity } from 'typeorm';
import { BaseModel } from '../../base.model';
import { CampaignTargetStatus } from './survey.enums';

@Entity({ name: 'campaign_targets' })
export class CampaignTarget extends BaseModel {
  table = 'campaign_targets';

  @Column({ type: 'int' })
  campaign_id: number;

  @Column({ type: 'int' })
  targetable_id: number;

  @Column({ type: 'int', nullable: true })
  contact_id: number | null;

  @Column({ type: 'int', nullable: true })
  address_id: number | null;

  @Column({ type: 'int' })
  status_id: number;

  @Column({ type: 'int', nullable: true })
  report_id: number | null;

  get account_id(): number {
    return this.targetable_id;
  }

  set account_id(id: number) {
    this.targetable_id = id;
  }

  get hasOpenVisitActivities(): boolean {
    return this.status_id === CampaignTargetStatus.OPEN;
  }

  get hasCompletedVisitActivities(): boolean {
    return this.status_id === CampaignTargetStatus.PLANNED || this.status_id === CampaignTargetStatus.COMPLETED;
  }
}
