import dayjs from 'dayjs';
import { DATE_FORMAT } from '../../core/dates';
import type { TemplateWeekday } from '../../data/entities/visits';
import type { VisitWithEvent } from '../../services/visits/event-window';
import { weekDays } from '../../ui/week-bar/week';

/** Both days ("YYYY-MM-DD") included. */
export interface Period {
  first: string;
  last: string;
}

export interface PlannedStore {
  date: string;
  accountId: number;
  order: number;
}

/** The stores of each day of the week around `day`, in the order of their visits. */
export const weekOf = (visits: Pick<VisitWithEvent, 'account_id' | 'calendar_event_start'>[], day: string) =>
  weekDays(day, {}, 'monday').map(({ date }, at): TemplateWeekday => {
    const onDay = visits.filter(({ calendar_event_start }) => calendar_event_start === `${date} 12:00:00`);
    return { weekday: at + 1, account_ids: onDay.map(({ account_id }) => account_id!) };
  });

/** The stores that a template puts on the days of a period. */
export function storesOf(weekdays: TemplateWeekday[], { first, last }: Period): PlannedStore[] {
  const planned: PlannedStore[] = [];
  for (let day = dayjs(first); day.format(DATE_FORMAT) <= last; day = day.add(1, 'day')) {
    const stores = weekdays.find(({ weekday }) => weekday === (day.day() || 7))?.account_ids ?? [];
    planned.push(...stores.map((accountId, order) => ({ date: day.format(DATE_FORMAT), accountId, order })));
  }
  return planned;
}
