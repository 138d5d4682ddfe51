/*
 * Checks the date functions behind the calendar on fixed days of March 2024: local times and
 * order, free hours, titles, the range that is read for a month and the hours that a day shows.
 * Visits are given in local time and stored as UTC, so results can be stated in local time too.
 */
import { Visit, VisitStatus } from '../../data/entities/visits';
import { toEntity } from '../../data/entity-copy';
import { localToUtc } from '../../core/dates';
import {
  type CalendarMode,
  calendarTitle,
  dayOf,
  isFreeHour,
  shownHours,
  toCalendarVisits,
  weeksOfMonth,
} from './calendar-visits';

/**
 * Assigns onto a real Visit entity, because toCalendarVisits calls its canDelete method.
 */
const stored = (start: string, end: string, visit: Partial<Visit> = {}) =>
  Object.assign(toEntity(Visit, { owner_id: 7, status_id: VisitStatus.PLANNED, ...visit }), {
    calendar_event_start: localToUtc(start),
    calendar_event_end: localToUtc(end),
  });

test('visits show at their local time and in its order; open ones are deleted by their owner', () => {
  const visits = toCalendarVisits(
    [
      stored('2024-03-05 15:00', '2024-03-05 16:00', { status_id: VisitStatus.COMPLETED }),
      stored('2024-03-05 09:30', '2024-03-05 10:00'),
      stored('2024-03-05 11:00', '2024-03-05 12:00', { owner_id: 8 }),
    ],
    7,
  );
  // Only the first is both open and owned by user 7: the second belongs to 8 and the third is
  // completed.
  expect(visits.map(visit => [dayOf(visit), visit.startTime.slice(11), visit.canBeDeleted, visit.title])).toEqual([
    ['2024-03-05', '09:30:00', true, 'N/A'],
    ['2024-03-05', '11:00:00', false, 'N/A'],
    ['2024-03-05', '15:00:00', false, 'N/A'],
  ]);
});

// The visit touches the hours from 9 to 10 and from 10 to 11. It ends just as the next one begins,
// and a shared border does not count.
test.each([
  ['08:00', true],
  ['09:00', false],
  ['10:00', false],
  ['11:00', true],
])('beside a visit from 9:30 to 11:00 the hour at %s is free: %s', (time, free) => {
  const visits = toCalendarVisits([stored('2024-03-05 09:30', '2024-03-05 11:00')], 7);
  expect(isFreeHour(visits, `2024-03-05 ${time}`)).toBe(free);
});

test.each<[CalendarMode, string]>([
  ['month', 'March 2024'],
  ['week', 'March 2024, Woche 10'],
  ['day', 'March 05, 2024'],
])('the title of a %s is "%s"', (mode, title) => expect(calendarTitle(mode, '2024-03-05', 'Woche')).toBe(title));

test('a month is read with its whole weeks', () => {
  // 1 March 2024 is a Friday, so its week starts on 26 February; 31 March is a Sunday and needs no
  // more days.
  expect(weeksOfMonth('2024-03-05').map(day => day.format('MM-DD'))).toEqual(['02-26', '03-31']);
});

// Starts go down to the hour and ends up: 18:15 becomes 19:00, while 18:00 stays. An end of 23:45
// would round into the next day and gives 24:00 instead.
test.each([
  ['10:00', '11:00', '08:00', '18:00'],
  ['06:45', '18:00', '06:00', '18:00'],
  ['17:30', '18:15', '08:00', '19:00'],
  ['23:15', '23:45', '08:00', '24:00'],
])('a day with a visit from %s to %s shows the hours from %s to %s', (start, end, ...hours) => {
  const visits = toCalendarVisits([stored(`2024-03-05 ${start}`, `2024-03-05 ${end}`)], 7);
  expect(shownHours('day', '2024-03-05', visits)).toEqual(hours);
  // The day after has no visits and falls back on the hours of work.
  expect(shownHours('day', '2024-03-06', visits)).toEqual(['08:00', '18:00']);
});
