import dayjs, { type ConfigType } from 'dayjs';
import isoWeek from 'dayjs/plugin/isoWeek.js';
import { DATE_FORMAT, utcToLocal } from '../../core/dates';
import { isAllDayEvent } from '../../core/event-day';
import type { VisitWithEvent } from '../../services/visits/event-window';

dayjs.extend(isoWeek);

export type CalendarMode = 'month' | 'week' | 'day';

type StoredVisit = VisitWithEvent & {
  calendar_event_subject?: string | null;
  calendar_event_is_all_day_event?: number | null;
};

export type CalendarVisit = StoredVisit & {
  title: string;
  /** Local times, "YYYY-MM-DD HH:mm:ss". */
  startTime: string;
  endTime: string;
  allDay: boolean;
  canBeDeleted: boolean;
};

export function toCalendarVisits(visits: StoredVisit[], userId: number): CalendarVisit[] {
  const shown = visits.map(visit => {
    const { calendar_event_start: start, calendar_event_end: end } = visit;
    const local = isAllDayEvent(start, end) ? (time: string) => time : utcToLocal;
    return Object.assign(visit, {
      title: visit.calendar_event_subject || 'N/A',
      startTime: local(start),
      endTime: local(end ?? start),
      allDay: !!visit.calendar_event_is_all_day_event,
      canBeDeleted: visit.canDelete(userId),
    });
  });
  return shown.sort((a, b) => a.startTime.localeCompare(b.startTime));
}

export const dayOf = ({ startTime }: CalendarVisit): string => startTime.slice(0, DATE_FORMAT.length);

/** An hour of the week or day view that no visit touches; those of all day do not show there. */
export function isFreeHour(visits: CalendarVisit[], time: ConfigType): boolean {
  const start = dayjs(time).startOf('hour');
  const end = start.add(1, 'hour');
  return !visits.some(({ allDay, startTime, endTime }) => !allDay && start.isBefore(endTime) && end.isAfter(startTime));
}

/** The month of a day with the whole of its first and last week, which the views show too. */
export const weeksOfMonth = (day: ConfigType): [start: dayjs.Dayjs, end: dayjs.Dayjs] => [
  dayjs(day).startOf('month').startOf('isoWeek'),
  dayjs(day).endOf('month').endOf('isoWeek'),
];

/** The month names the day that is selected; a week or day does not. */
export const isInView = (mode: CalendarMode, day: string, time: string): boolean =>
  mode === 'month' || dayjs(time).isSame(day, mode === 'week' ? 'isoWeek' : 'day');

const WORKING_DAY = ['08:00', '18:00'] as const;

/** The hours that a week or day shows: those of work, and of its visits before and after. */
export function shownHours(mode: CalendarMode, day: string, visits: CalendarVisit[]): [first: string, last: string] {
  const shown = visits.filter(({ allDay, startTime }) => !allDay && isInView(mode, day, startTime));
  const starts = shown.map(({ startTime }) => dayjs(startTime).format('HH:00'));
  // The calendar takes whole hours only: with a part of one it draws all visits too low.
  const ends = shown.map(({ startTime, endTime }) => {
    const end = dayjs(endTime).add(59, 'minutes');
    return end.isSame(startTime, 'day') ? end.format('HH:00') : '24:00';
  });
  return [[WORKING_DAY[0], ...starts].sort()[0], [WORKING_DAY[1], ...ends].sort().at(-1)!];
}

const TITLES: Record<CalendarMode, string> = { month: 'MMMM YYYY', week: 'MMMM YYYY', day: 'MMMM DD, YYYY' };

/** The calendar speaks English in every language, but for the word "Week". */
export function calendarTitle(mode: CalendarMode, day: string, week: string): string {
  const first = mode === 'week' ? dayjs(day).startOf('isoWeek') : dayjs(day);
  const title = first.locale('en').format(TITLES[mode]);
  return mode === 'week' ? `${title}, ${week} ${first.isoWeek()}` : title;
}

export const stepped = (mode: CalendarMode, day: string, step: number): string =>
  dayjs(day).add(step, mode).format(DATE_FORMAT);
