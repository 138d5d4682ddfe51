/*
 * Stores products that painting system layers and sections refer to by varuredid_product_id.
 */
import { Column, Entity } from 'typeorm';
import { BaseModel } from '../../base.model';

@Entity({ name: 'varuredid_products' })
export class VaruredidProduct extends BaseModel {
  table = 'varuredid_products';

  @Column({ type: 'text', nullable: true })
  code: string | null;

  @Column({ type: 'text', nullable: true })
  name: string | null;

  /**
   * Thinning and film values are text, not numbers, so they have to be parsed before any
   * arithmetic or numeric sorting.
   */
  @Column({ type: 'text', nullable: true })
  thinning_agent: string | null;

  @Column({ type: 'text', nullable: true })
  thinning_ratio: string | null;

  @Column({ type: 'text', nullable: true })
  dft: string | null;

  @Column({ type: 'text', nullable: true })
  wft: string | null;

  @Column({ type: 'int', nullable: true })
  country_id: number | null;

  @Column({ type: 'text', nullable: true })
  image_url: string | null;
}
