/*
 * Ties a painting system to a section and can also name the layer, product, weight and number of
 * coats for that combination. All these columns are nullable, so a row may be only partly filled.
 */
import { Column, Entity } from 'typeorm';
import { BaseModel } from '../../base.model';

@Entity({ name: 'painting_system_section' })
export class PaintingSystemSection extends BaseModel {
  table = 'painting_system_section';

  @Column({ type: 'int', nullable: true })
  painting_system_id: number | null;

  @Column({ type: 'int', nullable: true })
  section_id: number | null;

  @Column({ type: 'int', nullable: true })
  painting_system_layer_id: number | null;

  @Column({ type: 'int', nullable: true })
  varuredid_product_id: number | null;

  @Column({ type: 'int', nullable: true })
  weight: number | null;

  @Column({ type: 'int', nullable: true })
  number_of_coats: number | null;
}
