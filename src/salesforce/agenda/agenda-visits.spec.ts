/*
 * Checks that the month marks group visits by local day, keep three per day and replace an empty
 * subject.
 */
import { localToUtc } from '../../core/dates';
import { type AgendaVisit, parseMonthVisitsToUi, parseVisitsToUi } from './agenda-visits';

const visit = (calendar_event_subject: string, calendar_event_start: string, calendar_event_end: string) =>
  ({ calendar_event_subject, calendar_event_start, calendar_event_end }) as AgendaVisit;

const timed = (subject: string, localDay: string, hour: string) =>
  visit(subject, localToUtc(`${localDay} ${hour}:00:00`), localToUtc(`${localDay} ${hour}:30:00`));

test('the month shows the first three visits of each local day', () => {
  // Four of the five visits fall on 6 May, so the one named 'fourth' is cut. The hours 22 and 01
  // lie near midnight: grouping by UTC date would put one of them on the wrong day wherever the
  // offset is two hours or more.
  const visits = [
    visit('', '2024-05-06 00:00:00', '2024-05-07 00:00:00'),
    ...['early', 'late', 'fourth'].map(subject => timed(subject, '2024-05-06', subject === 'early' ? '05' : '22')),
    timed('next day', '2024-05-07', '01'),
  ];
  const marks = parseMonthVisitsToUi(parseVisitsToUi(visits, () => 'icon'));
  const shown = [...marks].flatMap(([date, { entries = [] }]) =>
    entries.map(({ title, style }) => `${date} ${title} ${style}`.trim()),
  );
  expect(shown).toEqual(['2024-05-06 N/A all-day', '2024-05-06 early', '2024-05-06 late', '2024-05-07 next day']);
});
