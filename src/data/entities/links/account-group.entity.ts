/*
 * Stores account groups, which accounts join through the account_account_groups table. The class
 * extends ValidPeriodModel where Opportunity and Competitor extend BaseModel, so changes to that
 * base reach groups too.
 */
import { Column, Entity } from 'typeorm';
import { ValidPeriodModel } from '../../base.model';

@Entity({ name: 'account_groups' })
export class AccountGroup extends ValidPeriodModel {
  table = 'account_groups';

  @Column({ type: 'text', nullable: true })
  name: string | null;

  @Column({ type: 'text', nullable: true })
  purpose: string | null;

  @Column({ type: 'int', nullable: true })
  type_id: number | null;

  @Column({ type: 'int', nullable: true })
  status_id: number | null;

  @Column({ type: 'int', nullable: true })
  primary_vh_brand_id: number | null;

  @Column({ type: 'int', nullable: true })
  country_id: number | null;

  @Column({ type: 'int', nullable: true })
  account_group_id: number | null;

  @Column({ type: 'int', nullable: true })
  visibility_type_id: number | null;

  @Column({ type: 'int', nullable: true })
  region_id: number | null;

  /**
   * Kept apart from account_group_id; setting one of the two does not change the other.
   */
  @Column({ type: 'int', nullable: true })
  parent_id: number | null;
}
