/*
 * Stores addresses and derives one usable position from the two coordinate pairs a row can hold.
 * Both getters pass the same four columns to choosePosition, so latitude and longitude come from
 * one pair as long as the row is unchanged between the reads. The results are not columns, so a
 * query has to work on the stored fields.
 */
import { Column, Entity } from 'typeorm';
import { BaseModel } from '../../base.model';
import { choosePosition } from './position';

@Entity({ name: 'addresses' })
export class Address extends BaseModel {
  /**
   * Repeats the name given to the Entity decorator; a renamed table has to be changed in both
   * places.
   */
  table = 'addresses';

  @Column({ type: 'int', nullable: true })
  account_id: number | null;

  @Column({ type: 'varchar', nullable: true })
  street: string | null;

  @Column({ type: 'varchar', nullable: true })
  housenumber: string | null;

  @Column({ type: 'varchar', nullable: true })
  housenumber_addition: string | null;

  @Column({ type: 'varchar', nullable: true })
  postalcode: string | null;

  @Column({ type: 'varchar', nullable: true })
  city: string | null;

  @Column({ type: 'int', nullable: true })
  country_id: number | null;

  @Column({ type: 'varchar', nullable: true })
  state: string | null;

  @Column({ type: 'int', nullable: true })
  main_address: number | null;

  @Column({ type: 'varchar', nullable: true })
  lat: string | null;

  @Column({ type: 'varchar', nullable: true })
  lon: string | null;

  @Column({ type: 'varchar', nullable: true })
  cn_lat: string | null;

  @Column({ type: 'varchar', nullable: true })
  cn_lon: string | null;

  @Column({ type: 'varchar', nullable: true })
  phone: string | null;

  @Column({ type: 'varchar', nullable: true })
  fax: string | null;

  @Column({ type: 'int' })
  type_id: number;

  @Column({ type: 'varchar', nullable: true })
  address: string | null;

  @Column({ type: 'int', nullable: true })
  region_of_sales_id: number | null;

  @Column({ type: 'varchar', nullable: true })
  province: string | null;

  @Column({ type: 'varchar', nullable: true })
  district: string | null;

  @Column({ type: 'varchar', nullable: true })
  city_class: string | null;

  /**
   * With cn_lat '31' and cn_lon null, the pair lat '52', lon '4' is used and this gives '52'.
   * Without a whole pair it gives null.
   */
  get latitude(): string | null {
    return choosePosition(this.cn_lat, this.cn_lon, this.lat, this.lon)?.latitude ?? null;
  }

  get longitude(): string | null {
    return choosePosition(this.cn_lat, this.cn_lon, this.lat, this.lon)?.longitude ?? null;
  }
}
