/*
 * Links a product to a store type by two required ids, one pair per row.
 */
import { Column, Entity } from 'typeorm';
import { BaseModel } from '../../base.model';

@Entity({ name: 'product_store_types' })
export class ProductStoreType extends BaseModel {
  table = 'product_store_types';

  @Column({ type: 'int' })
  product_id: number;

  @Column({ type: 'int' })
  store_type_id: number;
}
