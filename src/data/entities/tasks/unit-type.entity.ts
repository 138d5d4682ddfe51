import { Column, Entity } from 'typeorm';
import { BaseModel } from '../../base.model';

@Entity({ name: 'unit_types' })
export class UnitType extends BaseModel {
  table = 'unit_types';

  @Column({ type: 'int', nullable: true })
  country_id: number | null;

  @Column({ type: 'text', nullable: true })
  name: string | null;

  @Column({ type: 'int', nullable: true })
  month: number | null;

  @Column({ type: 'int', nullable: true })
  value: number | null;

  @Column({ type: 'text', nullable: true })
  visible_for_ids: string | null;
}
