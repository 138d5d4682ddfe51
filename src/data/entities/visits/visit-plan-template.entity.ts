import { Column, Entity } from 'typeorm';
import { parseJson } from '../../../core/json';
import { BaseModel } from '../../base.model';

export interface TemplateWeekday {
  /** 1 = Monday to 7 = Sunday */
  weekday: number;
  /** in the order of the visits */
  account_ids: number[];
}

@Entity({ name: 'visit_plan_templates' })
export class VisitPlanTemplate extends BaseModel {
  table = 'visit_plan_templates';

  @Column({ type: 'varchar', nullable: true })
  name: string | null;

  @Column({ type: 'varchar', nullable: true })
  details: string | null;

  get weekdays(): TemplateWeekday[] {
    return parseJson<TemplateWeekday[]>(this.details, []);
  }

  set weekdays(weekdays: TemplateWeekday[]) {
    this.details = JSON.stringify(weekdays);
  }

  get store_amount(): number {
    return new Set(this.weekdays.flatMap(day => day.account_ids)).size;
  }

  get working_days(): number[] {
    return this.weekdays.filter(day => day.account_ids.length > 0).map(day => day.weekday);
  }
}
