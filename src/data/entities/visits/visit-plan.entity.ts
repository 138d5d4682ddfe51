import { Column, Entity } from 'typeorm';
import { BaseModel } from '../../base.model';

@Entity({ name: 'visit_plans' })
export class VisitPlan extends BaseModel {
  table = 'visit_plans' as const;

  @Column({ type: 'varchar', nullable: true })
  name: string | null;

  @Column({ type: 'int', nullable: true })
  approval_status_id: number | null;

  @Column({ type: 'date', nullable: true })
  start_date: string | null;

  @Column({ type: 'date', nullable: true })
  end_date: string | null;

  @Column({ type: 'int', default: 0 })
  request_approval: number;

  @Column({ type: 'int', default: 0 })
  recall_approval: number;

  @Column({ type: 'int', nullable: true })
  month: number | null;

  @Column({ type: 'int', nullable: true })
  year: number | null;

  @Column({ type: 'varchar', nullable: true })
  notes: string | null;

  @Column({ type: 'int', nullable: true })
  number_total_visits: number | null;

  @Column({ type: 'int', nullable: true })
  number_planned_visits: number | null;

  @Column({ type: 'int', nullable: true })
  number_engagement_strategy_visits: number | null;

  @Column({ type: 'int', nullable: true })
  number_accounts: number | null;

  @Column({ type: 'int', nullable: true })
  number_unplanned_accounts: number | null;

  @Column({ type: 'int', nullable: true })
  number_prospect_accounts: number | null;

  @Column({ type: 'int', nullable: true })
  number_prospect_visits: number | null;

  @Column({ type: 'int', nullable: true })
  number_engagement_target_visits: number | null;

  @Column({ type: 'int', nullable: true })
  number_planned_accounts: number | null;

  @Column({ type: 'int', nullable: true })
  number_fully_planned_accounts: number | null;

  @Column({ type: 'int', nullable: true })
  total_days_planned: number | null;
}
