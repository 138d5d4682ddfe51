import { Column, Entity } from 'typeorm';
import { BaseModel } from '../../base.model';

@Entity({ name: 'campaigns' })
export class Campaign extends BaseModel {
  table = 'campaigns';

  @Column({ type: 'text' })
  name: string;

  @Column({ type: 'text', nullable: true })
  description: string | null;

  @Column({ type: 'date', nullable: true })
  start_date: string | null;

  @Column({ type: 'date', nullable: true })
  end_date: string | null;

  @Column({ type: 'int' })
  status_id: number;

  @Column({ type: 'int' })
  type_id: number;

  @Column({ type: 'text', nullable: true })
  objective: string | null;

  @Column({ type: 'text', nullable: true })
  conclusion: string | null;

  @Column({ type: 'int', nullable: true })
  pricelist_id: number | null;

  @Column({ type: 'int' })
  country_id: number;

  @Column({ type: 'int' })
  visibility_id: number;

  @Column({ type: 'int' })
  approval_status_id: number;

  @Column({ type: 'int', nullable: true })
  brand_id: number | null;

  @Column({ type: 'int', nullable: true })
  primary_vh_brand_id: number | null;
}
