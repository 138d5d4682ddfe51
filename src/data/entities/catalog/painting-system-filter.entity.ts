/*
 * Stores the filters that filter options refer to by id; code and name may both be null.
 */
import { Column, Entity } from 'typeorm';
import { BaseModel } from '../../base.model';

@Entity({ name: 'painting_system_filters' })
export class PaintingSystemFilter extends BaseModel {
  table = 'painting_system_filters';

  @Column({ type: 'text', nullable: true })
  code: string | null;

  @Column({ type: 'text', nullable: true })
  name: string | null;
}
