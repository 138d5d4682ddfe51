/*
 * Maps the sections of a specification, each pointing to a section and optionally to a group.
 */
import { Column, Entity } from 'typeorm';
import { BaseModel } from '../../base.model';

@Entity({ name: 'specification_section' })
export class SpecificationSection extends BaseModel {
  table = 'specification_section' as const;

  @Column({ type: 'int' })
  specification_id: number;

  @Column({ type: 'int' })
  section_id: number;

  @Column({ type: 'int', nullable: true })
  section_group_id: number | null;

  /**
   * The row has its own name and description, both of which may be null.
   */
  @Column({ type: 'text', nullable: true })
  name: string | null;

  @Column({ type: 'text', nullable: true })
  description: string | null;

  @Column({ type: 'int', nullable: true })
  weight: number | null;
}
