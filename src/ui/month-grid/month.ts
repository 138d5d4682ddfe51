import dayjs from 'dayjs';
import { DATE_FORMAT } from '../../core/dates';

export interface MonthDay {
  /** "YYYY-MM-DD" */
  date: string;
  number: number;
  isOther: boolean;
}

/** The weeks that touch the month of a day; 0 begins them on Sunday, 1 on Monday. */
export function monthDays(day: string, firstDay: number): MonthDay[] {
  const month = dayjs(day).startOf('month');
  const before = (month.day() - firstDay + 7) % 7;
  const weeks = Math.ceil((before + month.daysInMonth()) / 7);
  return Array.from({ length: weeks * 7 }, (_, index) => {
    const date = month.add(index - before, 'day');
    return { date: date.format(DATE_FORMAT), number: date.date(), isOther: date.month() !== month.month() };
  });
}

/** 2023 began on a Sunday. */
export function weekdayNames(locale: string, firstDay: number): string[] {
  const format = new Intl.DateTimeFormat(locale, { weekday: 'short' });
  return Array.from({ length: 7 }, (_, index) => format.format(new Date(2023, 0, 1 + firstDay + index)));
}
