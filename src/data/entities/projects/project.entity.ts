/*
 * Maps projects with their address, values, painting period and classification. Most of the class
 * is plain nullable data; the one derived member, paint_development, gives a stored percentage
 * under a shorter name.
 */
import { Column, Entity } from 'typeorm';
import { BaseModel } from '../../base.model';

@Entity({ name: 'projects' })
export class Project extends BaseModel {
  table = 'projects';

  @Column({ type: 'varchar', nullable: true })
  name: string | null;

  @Column({ type: 'varchar', nullable: true })
  street: string | null;

  @Column({ type: 'varchar', nullable: true })
  postalcode: string | null;

  @Column({ type: 'varchar', nullable: true })
  city: string | null;

  @Column({ type: 'varchar', nullable: true })
  province: string | null;

  @Column({ type: 'varchar', nullable: true })
  district: string | null;

  @Column({ type: 'varchar', nullable: true })
  state: string | null;

  @Column({ type: 'int', nullable: true })
  country_id: number | null;

  /**
   * Latitude and longitude are held as text and may be null, so convert them before calculating:
   * '5' + '1' is '51'.
   */
  @Column({ type: 'varchar', nullable: true })
  lat: string | null;

  @Column({ type: 'varchar', nullable: true })
  lon: string | null;

  @Column({ type: 'varchar', nullable: true })
  description: string | null;

  @Column({ type: 'int', nullable: true })
  status_id: number | null;

  @Column({ type: 'int', nullable: true })
  primary_vh_brand_id: number | null;

  @Column({ type: 'int', nullable: true })
  type_id: number | null;

  /**
   * Required, as is total_paint_value, and neither has a default, so both must be filled before a
   * project can be saved.
   */
  @Column({ type: 'int' })
  region_of_sales_id: number;

  @Column({ type: 'varchar', nullable: true })
  external_id: string | null;

  @Column({ type: 'int' })
  total_paint_value: number;

  /**
   * This currency is a text, while the gross development value refers to its currency by id; the
   * two cannot be compared directly.
   */
  @Column({ type: 'varchar', nullable: true })
  total_paint_value_currency: string | null;

  @Column({ type: 'int', nullable: true })
  gross_development_value: number | null;

  @Column({ type: 'int', nullable: true })
  gross_development_value_currency_id: number | null;

  @Column({ type: 'int', nullable: true })
  paint_lifecycle_id: number | null;

  @Column({ type: 'int', nullable: true })
  industry_sector_id: number | null;

  @Column({ type: 'date', nullable: true })
  painting_start_date: string | null;

  @Column({ type: 'date', nullable: true })
  painting_end_date: string | null;

  @Column({ type: 'date', nullable: true })
  suggested_repaint_date: string | null;

  @Column({ type: 'int', nullable: true })
  funding_id: number | null;

  @Column({ type: 'int', nullable: true, default: 0 })
  paint_development_percentage_calculated: number | null;

  /**
   * There is no setter, so assigning to this name throws in strict code, also through
   * Object.assign. Write to the stored column instead.
   */
  get paint_development(): number | null {
    return this.paint_development_percentage_calculated;
  }
}
