/*
 * Maps product groups with a type and a parent.
 */
import { Column, Entity } from 'typeorm';
import { ValidPeriodModel } from '../../base.model';

@Entity({ name: 'product_groups' })
export class ProductGroup extends ValidPeriodModel {
  table = 'product_groups';

  /**
   * Not nullable, so even a group without a parent needs a number here.
   */
  @Column({ type: 'int' })
  parent_id: number;

  @Column({ type: 'text' })
  groupid: string;

  @Column({ type: 'int' })
  type_id: number;

  @Column({ type: 'text' })
  name: string;
}
