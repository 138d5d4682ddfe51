/*
 * Links a product to a filter, one pair per row; both ids are required.
 */
import { Column, Entity } from 'typeorm';
import { ValidPeriodModel } from '../../base.model';

@Entity({ name: 'product_product_filters' })
export class ProductProductFilter extends ValidPeriodModel {
  table = 'product_product_filters';

  @Column({ type: 'int' })
  product_id: number;

  @Column({ type: 'int' })
  product_filter_id: number;
}
