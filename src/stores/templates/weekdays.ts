import type { VisitPlanTemplate } from '../../data/entities/visits';

/** Monday is 1. The names are translation keys. */
export const WEEKDAYS = ['mon', 'tue', 'wed', 'thu', 'fri', 'sat', 'sun'].map((day, at) => ({
  value: at + 1,
  text: `templateList.weekday.${day}`,
}));

/** The days on which the template has stores. */
export const workingDays = ({ working_days }: Pick<VisitPlanTemplate, 'working_days'>): string[] =>
  WEEKDAYS.filter(({ value }) => working_days.includes(value)).map(({ text }) => text);
