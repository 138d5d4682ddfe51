/*
 * Maps the pre-treatments of a surface, which is referred to by uuid only.
 */
import { Column, Entity } from 'typeorm';
import { BaseModel } from '../../base.model';

@Entity({ name: 'specification_surface_pre_treatment' })
export class SpecificationSurfacePreTreatment extends BaseModel {
  table = 'specification_surface_pre_treatment' as const;

  @Column({ type: 'text', nullable: true })
  specification_surface_uuid: string | null;

  /**
   * Null is possible while name and description are filled, so code cannot count on a linked
   * pre-treatment.
   */
  @Column({ type: 'int', nullable: true })
  pre_treatment_id: number | null;

  @Column({ type: 'text', nullable: true })
  name: string | null;

  @Column({ type: 'text', nullable: true })
  description: string | null;

  @Column({ type: 'int', nullable: true })
  weight: number | null;
}
