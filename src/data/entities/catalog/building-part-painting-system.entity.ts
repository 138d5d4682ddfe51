/*
 * Links building parts to painting systems, one pair of ids per row; either id may be null, so a
 * join can miss.
 */
import { Column, Entity } from 'typeorm';
import { BaseModel } from '../../base.model';

@Entity({ name: 'building_part_painting_system' })
export class BuildingPartPaintingSystem extends BaseModel {
  table = 'building_part_painting_system';

  @Column({ type: 'int', nullable: true })
  building_part_id: number | null;

  @Column({ type: 'int', nullable: true })
  painting_system_id: number | null;
}
