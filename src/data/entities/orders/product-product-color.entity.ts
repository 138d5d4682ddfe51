/*
 * Links a product to a colour, one pair per row; both ids are required.
 */
import { Column, Entity } from 'typeorm';
import { ValidPeriodModel } from '../../base.model';

@Entity({ name: 'product_product_colors' })
export class ProductProductColor extends ValidPeriodModel {
  table = 'product_product_colors';

  @Column({ type: 'int' })
  product_id: number;

  @Column({ type: 'int' })
  product_color_id: number;
}
