import dayjs from 'dayjs';
import { utcToLocal } from '../../core/dates';
import { isAllDayEvent } from '../../core/event-day';
import type { CalendarEvent } from '../../data/entities/visits';

/** When a visit takes place, as ISO texts with the device's offset. */
export interface VisitTime {
  start: string | null;
  end: string | null;
}

type EventTime = Pick<CalendarEvent, 'start' | 'end'>;

export function visitTime({ start, end }: EventTime): VisitTime {
  const local = isAllDayEvent(start, end) ? (time: string) => time : utcToLocal;
  const shown = (time: string | null) => (time ? dayjs(local(time)).format() : null);
  return { start: shown(start), end: shown(end) };
}

/** An end that is not after the new start moves to one hour later. */
export const withStart = ({ end }: VisitTime, start: string): VisitTime => ({
  start,
  end: end && dayjs(start).isBefore(end) ? end : dayjs(start).add(1, 'hour').format(),
});

const stored = (time: string | null) => time && dayjs(time).utc().format('YYYY-MM-DD HH:mm');

/** What to store for an edited time; an event that kept its time keeps its texts too. */
export function storedTime(event: EventTime, time: VisitTime): EventTime {
  const before = visitTime(event);
  if (before.start === time.start && before.end === time.end) return { start: event.start, end: event.end };
  return { start: stored(time.start), end: stored(time.end) };
}
