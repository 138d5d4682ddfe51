/*
 * Links building parts to their pre-treatments, one pair per row, and both ids are required.
 */
import { Column, Entity } from 'typeorm';
import { BaseModel } from '../../base.model';

@Entity({ name: 'building_part_pre_treatment' })
export class BuildingPartPreTreatment extends BaseModel {
  table = 'building_part_pre_treatment';

  @Column({ type: 'int' })
  building_part_id: number;

  @Column({ type: 'int' })
  pre_treatment_id: number;
}
