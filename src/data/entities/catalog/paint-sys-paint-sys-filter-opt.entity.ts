/*
 * Links painting systems to filter options, one pair per row, so a system can carry several
 * options; both ids are nullable.
 */
import { Column, Entity } from 'typeorm';
import { BaseModel } from '../../base.model';

@Entity({ name: 'paint_sys_paint_sys_filter_opt' })
export class PaintSysPaintSysFilterOpt extends BaseModel {
  table = 'paint_sys_paint_sys_filter_opt';

  @Column({ type: 'int', nullable: true })
  painting_system_id: number | null;

  @Column({ type: 'int', nullable: true })
  painting_system_filter_option_id: number | null;
}
