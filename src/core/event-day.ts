import { utcToLocal } from './dates';

type Time = string | null | undefined;

const isMidnight = (time: Time): boolean => !!time?.endsWith('00:00:00');

/** An all-day event is stored with its plain dates; every other event is stored in UTC. */
export const isAllDayEvent = (start: Time, end: Time): boolean => isMidnight(start) && isMidnight(end);

/** The day ("YYYY-MM-DD") to which an event belongs for the user. */
export function eventDay(start: string, end: Time): string {
  return (isAllDayEvent(start, end) ? start : utcToLocal(start)).slice(0, 10);
}
