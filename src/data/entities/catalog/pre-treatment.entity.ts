/*
 * Stores pre-treatments with their coverage and number of layers. Building parts refer to them
 * through the building_part_pre_treatment table. The active column is nullable without a default,
 * so null has to be handled beside 0 and 1.
 */
import { Column, Entity } from 'typeorm';
import { BaseModel } from '../../base.model';

@Entity({ name: 'pre_treatments' })
export class PreTreatment extends BaseModel {
  table = 'pre_treatments';

  @Column({ type: 'text', nullable: true })
  code: string | null;

  @Column({ type: 'text', nullable: true })
  name: string | null;

  @Column({ type: 'text', nullable: true })
  description: string | null;

  @Column({ type: 'int', nullable: true })
  system_set_id: number | null;

  @Column({ type: 'int', nullable: true })
  active: number | null;

  @Column({ type: 'int', nullable: true })
  m2_per_liter: number | null;

  @Column({ type: 'int', nullable: true })
  number_of_layers: number | null;
}
