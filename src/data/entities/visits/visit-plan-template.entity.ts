import { Column, Entity } from 'typeorm';
import { parseJson } from '../../../core/json';
import { BaseModel } from '../../base.model';

export interface TemplateWeekday {
  /** 1 = Monday to 7 = Sunday */
  weekday: number;
  /** in the order of the visits */
  account_ids: number[];
}

/** Some back ends write a list as an object with its places as names. */
const membersOf = (list: unknown): unknown[] => (list && typeof list === 'object' ? Object.values(list) : []);

/** Ids come as texts, too. */
const numbersOf = (list: unknown): number[] => membersOf(list).map(Number).filter(Boolean);

@Entity({ name: 'visit_plan_templates' })
export class VisitPlanTemplate extends BaseModel {
  table = 'visit_plan_templates';

  @Column({ type: 'varchar', nullable: true })
  name: string | null;

  @Column({ type: 'varchar', nullable: true })
  details: string | null;

  get weekdays(): TemplateWeekday[] {
    // The text of a list may have been made a JSON text once more.
    const days = membersOf(parseJson(parseJson<unknown>(this.details, []), [])) as Partial<TemplateWeekday>[];
    return days.flatMap(day => {
      const weekday = Number(day?.weekday);
      return weekday ? [{ ...day, weekday, account_ids: numbersOf(day.account_ids) }] : [];
    });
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
