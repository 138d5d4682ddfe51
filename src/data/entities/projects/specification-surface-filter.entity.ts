/*
 * Links a surface to a filter option.
 */
import { Column, Entity } from 'typeorm';
import { BaseModel } from '../../base.model';

@Entity({ name: 'specification_surface_filters' })
export class SpecificationSurfaceFilter extends BaseModel {
  table = 'specification_surface_filters' as const;

  /**
   * The surface is referred to by uuid only; there is no numeric id column for it.
   */
  @Column({ type: 'text', nullable: true })
  specification_surface_uuid: string | null;

  @Column({ type: 'int', nullable: true })
  painting_system_filter_option_id: number | null;
}
