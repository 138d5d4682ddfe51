/*
 * Maps product clusters with a name, a code and a numeric active mark.
 */
import { Column, Entity } from 'typeorm';
import { BaseModel } from '../../base.model';

@Entity({ name: 'product_clusters' })
export class ProductCluster extends BaseModel {
  table = 'product_clusters';

  @Column({ type: 'varchar' })
  name: string;

  @Column({ type: 'varchar' })
  code: string;

  /**
   * A number, so comparing it strictly with true fails.
   */
  @Column({ type: 'int' })
  active: number;
}
