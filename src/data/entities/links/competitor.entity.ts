/*
 * Stores competitors with their status, country and business area.
 */
import { Column, Entity } from 'typeorm';
import { BaseModel } from '../../base.model';

@Entity({ name: 'competitors' })
export class Competitor extends BaseModel {
  table = 'competitors';

  @Column({ type: 'text' })
  name: string;

  @Column({ type: 'int' })
  status_id: number;

  @Column({ type: 'int' })
  country_id: number;

  /**
   * Several ids share one text column, so it cannot be compared as a number.
   */
  @Column({ type: 'text' })
  visible_for_ids: string;

  @Column({ type: 'int' })
  business_area_id: number;
}
