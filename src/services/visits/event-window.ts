import dayjs, { type ConfigType } from 'dayjs';
import { DATETIME_FORMAT, utcToLocal } from '../../core/dates';
import { eventDay, isAllDayEvent } from '../../core/event-day';
import type { Visit } from '../../data/entities/visits';
import type { RuleGroup } from '../../data/sql/rule-query';
import { allOf, where } from '../../data/sql/rules';

/** A visit as queries with its calendar event answer it. */
export type VisitWithEvent = Visit & { calendar_event_start: string; calendar_event_end: string | null };

type EventTimes = Pick<VisitWithEvent, 'calendar_event_start' | 'calendar_event_end'>;

/**
 * Events that can lie between the two times. What is stored does not say by itself to which local day it belongs, so the
 * query takes the days' bounds as written and in UTC, whichever reaches further, and the functions below decide.
 */
export const startBounds = (first: ConfigType, last: ConfigType): [earliest: string, latest: string] => {
  const [from, to] = [dayjs(first).startOf('day'), dayjs(last).startOf('day').add(1, 'day')];
  const earliest = [from.format(DATETIME_FORMAT), from.utc().format(DATETIME_FORMAT)].sort()[0];
  const latest = [to.format(DATETIME_FORMAT), to.utc().format(DATETIME_FORMAT)].sort()[1];
  return [earliest, latest];
};

export const startsNear = (first: ConfigType, last: ConfigType): RuleGroup => {
  const [earliest, latest] = startBounds(first, last);
  return allOf(where('calendar_event.start', '>=', earliest), where('calendar_event.start', '<', latest));
};

/** The event belongs to one of the days ("YYYY-MM-DD"), both included. */
export const isOnDays =
  (first: string, last: string) =>
  ({ calendar_event_start, calendar_event_end }: EventTimes): boolean => {
    const day = eventDay(calendar_event_start, calendar_event_end);
    return day >= first && day <= last;
  };

/** The whole event lies between the two local times. */
export const isWithin = (from: ConfigType, to: ConfigType) => {
  const [earliest, latest] = [from, to].map(time => dayjs(time).format(DATETIME_FORMAT));
  return ({ calendar_event_start: start, calendar_event_end: end }: EventTimes): boolean => {
    const asShown = isAllDayEvent(start, end) ? (time: string) => time : utcToLocal;
    return !!end && asShown(start) >= earliest && asShown(end) <= latest;
  };
};

/** The user gave the event a time of day: neither of its ends lies in the first hour of a day. */
export const hasTimeOfDay = ({ calendar_event_start: start, calendar_event_end: end }: EventTimes): boolean =>
  !isAllDayEvent(start, end) && [start, end].every(time => !!time && dayjs(utcToLocal(time)).hour() !== 0);
