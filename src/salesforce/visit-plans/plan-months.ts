import dayjs from 'dayjs';
import { DATE_FORMAT } from '../../core/dates';
import type { VisitPlan } from '../../data/entities/visits';

const MONTHS_AHEAD = [0, 1, 2];

/** The first day ("YYYY-MM-DD") of a month so many months from that of the given day. */
export const monthFrom = (day: string, months: number): string =>
  dayjs(day).startOf('month').add(months, 'month').format(DATE_FORMAT);

export const lastOfMonth = (day: string): string => dayjs(day).endOf('month').format(DATE_FORMAT);

/** The months, by their first day, that can still get a plan. */
export const freeMonths = (today: string, plans: Pick<VisitPlan, 'start_date'>[]): string[] =>
  MONTHS_AHEAD.map(months => monthFrom(today, months)).filter(
    first => !plans.some(({ start_date }) => start_date === first),
  );
