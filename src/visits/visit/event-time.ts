import { utcToLocal } from '../../core/dates';
import { isAllDayEvent } from '../../core/event-day';

/** The local start ("HH:mm") of an event stored with UTC times; empty for one that lasts all day. */
export const eventTime = (start?: string | null, end?: string | null): string =>
  !start || isAllDayEvent(start, end) ? '' : utcToLocal(start).slice(11, 16);
