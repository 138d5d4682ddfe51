/*
 * Turns an event's start and end into its day and its times, or into null when it has no start.
 */
import { utcToLocal } from '../../core/dates';
import { eventDay } from '../../core/event-day';
import { eventTime } from '../../visits/visit/event-time';

export interface EventSpan {
  day: string;
  /** "HH:mm - HH:mm", empty for an event that lasts all day. */
  times: string;
}

export function eventSpan(start: string | null, end: string | null): EventSpan | null {
  if (!start) return null;
  const from = eventTime(start, end);
  // Characters 11 to 15 of '2999-05-03 09:30:00' are '09:30'. Without a start time the end is left
  // out too.
  const until = from && end ? ` - ${utcToLocal(end).slice(11, 16)}` : '';
  return { day: eventDay(start, end), times: from + until };
}
