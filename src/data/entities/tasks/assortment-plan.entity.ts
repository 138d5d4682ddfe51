import { Column, Entity } from 'typeorm';
import { BaseModel } from '../../base.model';

@Entity({ name: 'assortment_plans' })
export class AssortmentPlan extends BaseModel {
  table = 'assortment_plans';

  @Column({ type: 'int', nullable: true })
  unit_type_id: number | null;

  @Column({ type: 'int', nullable: true })
  total_volume: number | null;

  @Column({ type: 'int', nullable: true })
  total_value: number | null;

  @Column({ type: 'int', nullable: true })
  month: number | null;

  @Column({ type: 'int', nullable: true })
  year: number | null;

  @Column({ type: 'int', nullable: true })
  account_id: number | null;

  get month_id(): number | null {
    return this.month;
  }

  set month_id(id: number | null) {
    this.month = id;
  }
}
