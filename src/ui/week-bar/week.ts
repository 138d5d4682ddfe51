import dayjs, { type Dayjs } from 'dayjs';
import { DATE_FORMAT } from '../../core/dates';

/** The first and last day ("YYYY-MM-DD") that can be chosen. */
export interface DayRange {
  min?: string;
  max?: string;
}

export interface WeekDay {
  /** Translation key. */
  name: string;
  date: string;
  isSelected: boolean;
  disabled: boolean;
}

const NAMES = ['sun', 'mon', 'tue', 'wed', 'thu', 'fri', 'sat'];

const text = (day: Dayjs): string => day.format(DATE_FORMAT);

/** Weeks begin on Sunday, whatever the language. */
const sundayOf = (day: string): Dayjs => dayjs(day).subtract(dayjs(day).day(), 'day');

const isWithin = (day: string, { min, max }: DayRange): boolean => (!min || day >= min) && (!max || day <= max);

/** The seven days, Sunday to Saturday, around the selected one. */
export const weekDays = (selected: string, range: DayRange = {}): WeekDay[] =>
  NAMES.map((name, index) => {
    const date = text(sundayOf(selected).add(index, 'day'));
    const disabled = !isWithin(date, range);
    return { name: `visitPlanDetail.weekday.${name}`, date, isSelected: date === selected, disabled };
  });

/** The day selected by a step to another week: its Monday or the nearest day allowed; null when it has none. */
export function dayInOtherWeek(selected: string, weeks: number, { min, max }: DayRange = {}): string | null {
  const sunday = sundayOf(selected).add(weeks, 'week');
  if ((min && text(sunday.add(6, 'day')) < min) || (max && text(sunday) > max)) return null;
  const monday = text(sunday.add(1, 'day'));
  if (min && monday < min) return min;
  return max && monday > max ? max : monday;
}
