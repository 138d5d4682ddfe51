/*
 * Maps rows of owner_delegations, each naming a source user and a target user with an optional
 * period.
 */
import { Column, Entity } from 'typeorm';
import { BaseModel } from '../../base.model';

@Entity({ name: 'owner_delegations' })
export class OwnerDelegation extends BaseModel {
  table = 'owner_delegations';

  @Column({ type: 'varchar', nullable: true })
  subject: string | null;

  @Column({ type: 'int' })
  source_user_id: number;

  @Column({ type: 'int' })
  target_user_id: number;

  @Column({ type: 'date', nullable: true })
  start_date: string | null;

  @Column({ type: 'date', nullable: true })
  end_date: string | null;

  @Column({ type: 'varchar', nullable: true })
  notes: string | null;

  /**
   * A nullable number rather than a boolean, so null stays distinct from 0 in strict comparisons.
   */
  @Column({ type: 'int', nullable: true })
  all_accounts: number | null;
}
