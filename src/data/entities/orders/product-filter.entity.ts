/*
 * Maps product filters per country, which can refer to a parent.
 */
import { Column, Entity, Index } from 'typeorm';
import { ValidPeriodModel } from '../../base.model';

@Entity({ name: 'product_filters' })
export class ProductFilter extends ValidPeriodModel {
  table = 'product_filters';

  @Index()
  @Column({ type: 'varchar' })
  name: string;

  @Column({ type: 'varchar' })
  code: string;

  /**
   * Null is allowed here, unlike in ProductGroup, so a filter can have no parent.
   */
  @Index()
  @Column({ type: 'int', nullable: true })
  parent_id: number | null;

  @Column({ type: 'int' })
  country_id: number;
}
