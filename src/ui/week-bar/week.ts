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

export type FirstDay = 'sunday' | 'monday';

const text = (day: Dayjs): string => day.format(DATE_FORMAT);

const startOfWeek = (day: string, first: FirstDay): Dayjs =>
  dayjs(day).subtract((dayjs(day).day() + (first === 'monday' ? 6 : 0)) % 7, 'day');

const isWithin = (day: string, { min, max }: DayRange): boolean => (!min || day >= min) && (!max || day <= max);

/** The seven days of the week around the selected one. It begins on the same day whatever the language. */
export const weekDays = (selected: string, range: DayRange = {}, first: FirstDay = 'sunday'): WeekDay[] =>
  Array.from({ length: 7 }, (_, index) => {
    const day = startOfWeek(selected, first).add(index, 'day');
    const date = text(day);
    const name = `visitPlanDetail.weekday.${NAMES[day.day()]}`;
    return { name, date, isSelected: date === selected, disabled: !isWithin(date, range) };
  });

/** The number that calendars print beside a week from Monday on: it belongs to the year of its Thursday. */
export function weekNumber(day: string): number {
  const thursday = startOfWeek(day, 'monday').add(3, 'day');
  return Math.floor(thursday.diff(thursday.startOf('year'), 'day') / 7) + 1;
}

/**
 * The day selected by a step to another week: its Monday or the nearest day allowed; null when it has none. Weeks that
 * begin on Monday are turned like pages: back leads to the last day of the week before.
 */
export function dayInOtherWeek(
  selected: string,
  weeks: number,
  { min, max }: DayRange = {},
  first: FirstDay = 'sunday',
): string | null {
  const start = startOfWeek(selected, first).add(weeks, 'week');
  const end = start.add(6, 'day');
  if ((min && text(end) < min) || (max && text(start) > max)) return null;
  const monday = first === 'monday' ? start : start.add(1, 'day');
  const day = text(first === 'monday' && weeks < 0 ? end : monday);
  if (min && day < min) return min;
  return max && day > max ? max : day;
}
