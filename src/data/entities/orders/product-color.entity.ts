/*
 * Maps product colours, which may belong to a country or have a null country_id.
 */
import { Column, Entity } from 'typeorm';
import { ValidPeriodModel } from '../../base.model';

@Entity({ name: 'product_colors' })
export class ProductColor extends ValidPeriodModel {
  table = 'product_colors';

  @Column({ type: 'varchar' })
  name: string;

  @Column({ type: 'int', nullable: true })
  country_id: number | null;
}
