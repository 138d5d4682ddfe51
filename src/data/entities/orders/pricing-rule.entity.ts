/*
 * Maps pricing rules, which pair a value with an account, a product or a group of either.
 */
import { Column, Entity } from 'typeorm';
import { BaseModel } from '../../base.model';

@Entity({ name: 'pricing_rules' })
export class PricingRule extends BaseModel {
  table = 'pricing_rules';

  /**
   * Like the other columns declared here, this may be null, so code must cope with a rule that has
   * no type, target, value or period.
   */
  @Column({ type: 'int', nullable: true })
  pricing_rule_type_id: number | null;

  @Column({ type: 'int', nullable: true })
  account_id: number | null;

  @Column({ type: 'int', nullable: true })
  account_group_id: number | null;

  @Column({ type: 'int', nullable: true })
  product_id: number | null;

  @Column({ type: 'int', nullable: true })
  product_group_id: number | null;

  @Column({ type: 'decimal', nullable: true })
  value: number | null;

  @Column({ type: 'date', nullable: true })
  start_date: string | null;

  @Column({ type: 'date', nullable: true })
  end_date: string | null;

  @Column({ type: 'int', nullable: true })
  country_id: number | null;
}
