/*
 * Stores painting systems with their texts, maintenance figures and warranty. Sections, building
 * parts and filter options are not listed here but point to a system from their own link tables.
 */
import { Column, Entity } from 'typeorm';
import { BaseModel } from '../../base.model';

@Entity({ name: 'painting_systems' })
export class PaintingSystem extends BaseModel {
  table = 'painting_systems';

  @Column({ type: 'int', nullable: true })
  system_set_id: number | null;

  @Column({ type: 'text', nullable: true })
  code: string | null;

  @Column({ type: 'text', nullable: true })
  name: string | null;

  @Column({ type: 'text', nullable: true })
  top_coat_name: string | null;

  @Column({ type: 'text', nullable: true })
  description: string | null;

  @Column({ type: 'int', nullable: true })
  maintenance_base: number | null;

  @Column({ type: 'int', nullable: true })
  maintenance_check: number | null;

  @Column({ type: 'int', nullable: true })
  maintenance_repaint: number | null;

  @Column({ type: 'int', nullable: true })
  warranty: number | null;

  /**
   * Has no default here, unlike the same column in Section, so null is possible and a query for
   * active = 1 passes over it.
   */
  @Column({ type: 'int', nullable: true })
  active: number | null;

  @Column({ type: 'int', nullable: true })
  sort_order: number | null;
}
