/*
 * Stores the groups that sections and painting system layers refer to by section_group_id.
 */
import { Column, Entity } from 'typeorm';
import { BaseModel } from '../../base.model';

@Entity({ name: 'section_groups' })
export class SectionGroup extends BaseModel {
  table = 'section_groups';

  @Column({ type: 'int', nullable: true })
  system_set_id: number | null;

  @Column({ type: 'text', nullable: true })
  code: string | null;

  @Column({ type: 'text', nullable: true })
  name: string | null;

  /**
   * An insert that leaves this out gets 1, so new groups start as active unless told otherwise.
   */
  @Column({ type: 'int', default: 1 })
  active: number;

  @Column({ type: 'int', nullable: true })
  sort_order: number | null;

  @Column({ type: 'int', nullable: true })
  used_for_painting_systems: number | null;
}
