/*
 * Links accounts to product clusters, optionally with a visit, a check date and availability.
 */
import { Column, Entity } from 'typeorm';
import { BaseModel } from '../../base.model';

@Entity({ name: 'account_product_cluster' })
export class AccountProductCluster extends BaseModel {
  /**
   * The 'as const' keeps the exact text as the field's type instead of widening it to string.
   */
  table = 'account_product_cluster' as const;

  @Column({ type: 'int' })
  product_cluster_id: number;

  @Column({ type: 'int' })
  account_id: number;

  @Column({ type: 'int', nullable: true })
  visit_id: number | null;

  @Column({ type: 'date', nullable: true })
  checked_at: string | null;

  @Column({ type: 'int', nullable: true })
  is_available: number | null;
}
