import type { VisitPlan } from '../../data/entities/visits';
import type { DayRange } from '../../ui/week-bar/week';

type Period = Pick<VisitPlan, 'start_date' | 'end_date'>;

const isNow = ({ start_date, end_date }: Period, today: string): boolean =>
  !!start_date && !!end_date && start_date <= today && today <= end_date;

/** Today, or the first day of a plan for another time. */
export const firstShownDay = (plan: Period, today: string): string => (isNow(plan, today) ? today : plan.start_date!);

/** What lies behind cannot be planned any more; a plan that has ended can still be looked at. */
export const selectableDays = (plan: Period, today: string): DayRange => ({
  min: isNow(plan, today) ? today : plan.start_date!,
  max: plan.end_date!,
});
