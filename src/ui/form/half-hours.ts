import { utcToLocal } from '../../core/dates';
import { isAllDayEvent } from '../../core/event-day';

const LAST = '22:00';

const minutesOf = (time: string): number => {
  const [hours, minutes] = time.split(':').map(Number);
  return hours * 60 + minutes;
};

const timeAt = (minutes: number): string => `${Math.floor(minutes / 60)}:${String(minutes % 60).padStart(2, '0')}`;

/** The times of day that can be chosen, "H:mm", each half hour until 22:00. */
export const halfHours = (first: string): string[] => {
  const start = minutesOf(first);
  return Array.from({ length: (minutesOf(LAST) - start) / 30 + 1 }, (_, index) => timeAt(start + index * 30));
};

/** One hour later, but within the list as long as that leaves any time at all. */
export function defaultEnd(start: string): string {
  const [hourLater, last] = [minutesOf(start) + 60, minutesOf(LAST)];
  return timeAt(minutesOf(start) < last ? Math.min(hourLater, last) : hourLater);
}

/** A time that the event already has stays offered, even beside the half hours. */
export const withChosen = (times: string[], chosen: string): string[] =>
  !chosen || times.includes(chosen) ? times : [...times, chosen].sort((a, b) => minutesOf(a) - minutesOf(b));

/** The ends offered for a start. */
export function endTimes(start: string, chosen = ''): string[] {
  const later = halfHours(start).slice(1);
  return withChosen(later.length ? later : [defaultEnd(start)], chosen);
}

/** The end to store: never empty and always after the start. */
export const endAfter = (start: string, end: string): string =>
  end && minutesOf(end) > minutesOf(start) ? end : defaultEnd(start);

/** What an event's stored UTC times preset; all-day events have no time yet. */
export function eventTimes(
  event: { start: string; end: string | null },
  usualStart: string,
): { start: string; end: string } {
  if (isAllDayEvent(event.start, event.end)) return { start: usualStart, end: '' };
  const timeOf = (utc: string | null) => (utc ? timeAt(minutesOf(utcToLocal(utc).slice(11, 16))) : '');
  return { start: timeOf(event.start), end: timeOf(event.end) };
}

/** A local day ("YYYY-MM-DD") and a time ("H:mm") as local date-time text. */
export const getDateInTime = (date: string, time: string): string => `${date.slice(0, 10)} ${time.padStart(5, '0')}:00`;
