import { Column, Entity } from 'typeorm';
import { BaseModel } from '../../base.model';

@Entity({ name: 'china_cities' })
export class ChinaCity extends BaseModel {
  table = 'china_cities';

  @Column({ type: 'varchar', nullable: true })
  city_code: string | null;

  @Column({ type: 'varchar', nullable: true })
  city_name: string | null;

  @Column({ type: 'varchar', nullable: true })
  city_class: string | null;

  @Column({ type: 'varchar', nullable: true })
  province_code: string | null;

  @Column({ type: 'varchar', nullable: true })
  province_name: string | null;

  @Column({ type: 'varchar', nullable: true })
  region_code: string | null;

  @Column({ type: 'varchar', nullable: true })
  region_name: string | null;

  @Column({ type: 'varchar', nullable: true })
  transportation_zone: string | null;

  @Column({ type: 'varchar', nullable: true })
  county_code: string | null;

  @Column({ type: 'varchar', nullable: true })
  postal_code: string | null;

  @Column({ type: 'int', nullable: true })
  region_stdlist_id: number | null;

  @Column({ type: 'varchar', nullable: true })
  districts: string | null;
}
