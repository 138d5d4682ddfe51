/*
 * Links a specification to a building part by two required ids, in a table whose name is singular.
 */
import { Column, Entity } from 'typeorm';
import { BaseModel } from '../../base.model';

@Entity({ name: 'specification_building_part' })
export class SpecificationBuildingPart extends BaseModel {
  table = 'specification_building_part' as const;

  @Column({ type: 'int' })
  specification_id: number;

  @Column({ type: 'int' })
  building_part_id: number;
}
