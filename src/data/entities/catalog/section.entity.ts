/*
 * Stores sections, which belong to a group through section_group_id and are linked to building
 * parts and painting systems by separate tables.
 */
import { Column, Entity } from 'typeorm';
import { BaseModel } from '../../base.model';

@Entity({ name: 'sections' })
export class Section extends BaseModel {
  table = 'sections';

  @Column({ type: 'int', nullable: true })
  system_set_id: number | null;

  @Column({ type: 'int', nullable: true })
  section_group_id: number | null;

  @Column({ type: 'text', nullable: true })
  code: string | null;

  @Column({ type: 'text', nullable: true })
  name: string | null;

  @Column({ type: 'text', nullable: true })
  description: string | null;

  @Column({ type: 'int', nullable: true })
  related_id: number | null;

  @Column({ type: 'int', nullable: true })
  sort_order: number | null;

  /**
   * Never null by declaration and 1 by default, so a plain comparison with 1 is enough.
   */
  @Column({ type: 'int', default: 1 })
  active: number;
}
