/*
 * Stores building parts with their name, code and two yes-or-no traits. The traits are boolean
 * columns that may also be null, so a check for false does not find rows where the trait is
 * unknown.
 */
import { Column, Entity } from 'typeorm';
import { BaseModel } from '../../base.model';

@Entity({ name: 'building_parts' })
export class BuildingPart extends BaseModel {
  table = 'building_parts';

  @Column({ type: 'int', nullable: true })
  system_set_id: number | null;

  @Column({ type: 'int', nullable: true })
  base_id: number | null;

  @Column({ type: 'boolean', nullable: true })
  is_inside: boolean | null;

  @Column({ type: 'boolean', nullable: true })
  is_new: boolean | null;

  @Column({ type: 'int', nullable: true })
  weight: number | null;

  @Column({ type: 'text' })
  name: string;

  @Column({ type: 'text' })
  code: string;
}
