/*
 * Links building parts to sections, one pair of ids per row, where either side may be null.
 */
import { Column, Entity } from 'typeorm';
import { BaseModel } from '../../base.model';

@Entity({ name: 'building_part_section' })
export class BuildingPartSection extends BaseModel {
  table = 'building_part_section';

  @Column({ type: 'int', nullable: true })
  building_part_id: number | null;

  @Column({ type: 'int', nullable: true })
  section_id: number | null;
}
