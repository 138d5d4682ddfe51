/*
 * Stores the layers of painting systems, with coverage, cost and area. The row has no painting
 * system id; the painting_system_section table holds painting_system_layer_id next to
 * painting_system_id and so makes that connection.
 */
import { Column, Entity } from 'typeorm';
import { BaseModel } from '../../base.model';

@Entity({ name: 'painting_system_layers' })
export class PaintingSystemLayer extends BaseModel {
  table = 'painting_system_layers';

  @Column({ type: 'varchar', nullable: true })
  name: string | null;

  @Column({ type: 'varchar', nullable: true })
  description: string | null;

  @Column({ type: 'int', nullable: true })
  m2_per_liter: number | null;

  @Column({ type: 'int', nullable: true })
  number_of_layers: number | null;

  @Column({ type: 'int', nullable: true })
  section_group_id: number | null;

  @Column({ type: 'int', nullable: true })
  varuredid_product_id: number | null;

  @Column({ type: 'decimal', nullable: true })
  cost: number | null;

  @Column({ type: 'decimal', nullable: true })
  area: number | null;

  /**
   * May be null, so code that sorts layers has to decide where such rows go.
   */
  @Column({ type: 'int', nullable: true })
  sort_order: number | null;
}
