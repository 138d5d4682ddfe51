/*
 * Links products to product groups, one pair per row.
 */
import { Column, Entity } from 'typeorm';
import { BaseModel } from '../../base.model';

@Entity({ name: 'product_product_groups' })
export class ProductProductGroup extends BaseModel {
  table = 'product_product_groups';

  @Column({ type: 'int' })
  product_id: number;

  /**
   * May be null, so a row can name a product without a group.
   */
  @Column({ type: 'int', nullable: true })
  product_group_id: number | null;
}
