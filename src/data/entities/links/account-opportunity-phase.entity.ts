/*
 * Links account opportunities to phases, one pair of ids per row, with both sides required.
 */
import { Column, Entity } from 'typeorm';
import { BaseModel } from '../../base.model';

@Entity({ name: 'account_opportunity_phases' })
export class AccountOpportunityPhase extends BaseModel {
  table = 'account_opportunity_phases';

  @Column({ type: 'int' })
  account_opportunity_id: number;

  @Column({ type: 'int' })
  phase_id: number;
}
