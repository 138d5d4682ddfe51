/*
 * Turns the visits of the agenda's query into rows for display, and those rows into the marks of
 * the month grid. `parseVisitsToUi` has to run first, since the month marks use the title and the
 * all-day flag it adds.
 */
import { eventDay, isAllDayEvent } from '../../core/event-day';
import type { VisitWithEvent } from '../../services/visits/event-window';
import type { DayMark } from '../../ui/month-grid/month-grid.component';

/** A visit as the agenda's query answers it. */
export type AgendaVisit = VisitWithEvent & {
  calendar_event_subject?: string | null;
  account_uuid?: string | null;
  account_ocf_account_type_3_id?: number | null;
  account_external_id?: string | null;
  account_sap_id?: string | null;
  account_primary_address?: string | null;
  specifier_local_segmentation_three_i18n_key?: string | null;
};

export type AgendaRow = AgendaVisit & { title: string; typeIcon: string; allDay: boolean };

/**
 * Adds the fields to the given visit objects themselves and returns those same objects in a new
 * array, so the caller's visits change too. `||` makes an empty subject 'N/A', just like a missing
 * one.
 */
export const parseVisitsToUi = (visits: AgendaVisit[], iconOf: (type?: number | null) => string): AgendaRow[] =>
  visits.map(visit =>
    Object.assign(visit, {
      title: visit.calendar_event_subject || 'N/A',
      typeIcon: iconOf(visit.account_ocf_account_type_3_id),
      allDay: isAllDayEvent(visit.calendar_event_start, visit.calendar_event_end),
    }),
  );

const SHOWN_PER_DAY = 3;

/** What the month shows: the first three visits of each day. */
export function parseMonthVisitsToUi(rows: AgendaRow[]): Map<string, DayMark> {
  // Groups keep the order of `rows`, and nothing is sorted here, so the query's order decides
  // which three visits of a day are shown. A day without visits gets no entry in the map.
  const monthVisits = Map.groupBy(rows, row => eventDay(row.calendar_event_start, row.calendar_event_end));
  const entriesOf = (visits: AgendaRow[]) =>
    visits.slice(0, SHOWN_PER_DAY).map(({ title, allDay }) => ({ title, style: allDay ? 'all-day' : '' }));
  return new Map([...monthVisits].map(([date, visits]) => [date, { entries: entriesOf(visits) }]));
}
