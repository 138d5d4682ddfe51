/*
 * Stores the options of painting system filters. An option points to its filter through
 * painting_system_filter_id, which may be null and so leave it without one.
 */
import { Column, Entity } from 'typeorm';
import { BaseModel } from '../../base.model';

@Entity({ name: 'painting_system_filter_options' })
export class PaintingSystemFilterOption extends BaseModel {
  table = 'painting_system_filter_options';

  @Column({ type: 'int', nullable: true })
  painting_system_filter_id: number | null;

  @Column({ type: 'text', nullable: true })
  code: string | null;

  @Column({ type: 'text', nullable: true })
  name: string | null;
}
