/*
 * Pins down the calendar arithmetic of weekDays, dayInOtherWeek and weekNumber with fixed dates,
 * so nothing depends on the current day. The cases gather where the rules meet: weeks cut by a
 * range, a Sunday as selected day, and the turn of the year.
 */
import { dayInOtherWeek, weekDays, weekNumber } from './week';

const march = { min: '2024-03-01', max: '2024-03-31' };

test('a week runs from Sunday to Saturday around the selected day', () => {
  const days = weekDays('2024-03-01', march);
  expect(days.map(({ date }) => date.slice(5)).join(' ')).toBe('02-25 02-26 02-27 02-28 02-29 03-01 03-02');
  expect(days.filter(day => day.isSelected).map(day => day.name)).toEqual(['visitPlanDetail.weekday.fri']);
  // The range starts on Friday 1 March, so the five February days before it are shown but
  // disabled.
  expect(days.map(day => day.disabled)).toEqual([true, true, true, true, true, false, false]);
  expect(weekDays('2024-03-10')[0]).toMatchObject({ date: '2024-03-10', isSelected: true });
});

// From 7 March one week back covers 25 February to 2 March. Its Monday lies before the minimum,
// but the week still holds allowed days, so the step lands on 1 March. Only a week wholly outside
// the range gives null.
test.each([
  ['2024-05-01', 1, {}, '2024-05-06'],
  ['2024-05-05', -1, {}, '2024-04-29'],
  ['2024-03-07', -1, march, '2024-03-01'],
  ['2024-03-01', -1, march, null],
  ['2024-03-28', 1, march, '2024-03-31'],
  ['2024-03-31', 1, march, null],
  ['2024-03-13', -1, { min: '2024-03-06' }, '2024-03-06'],
])('from %s a step of %i week in %o selects %s', (day, weeks, range, selected) => {
  expect(dayInOtherWeek(day, weeks, range)).toBe(selected);
});

// A plan from a Wednesday to the Tuesday after, over the turn of the year.
const turn = { min: '2024-12-25', max: '2024-12-31' };

test('weeks from Monday on are turned like pages', () => {
  const open = (day: string) =>
    weekDays(day, turn, 'monday')
      .filter(({ disabled }) => !disabled)
      .map(({ date }) => date.slice(8))
      .join(' ');
  expect([open('2024-12-25'), open('2024-12-30')]).toEqual(['25 26 27 28 29', '30 31']);
  const step = (day: string, weeks: number) => dayInOtherWeek(day, weeks, turn, 'monday');
  expect([step('2024-12-25', -1), step('2024-12-25', 1)]).toEqual([null, '2024-12-30']);
  // Going back from Tuesday the 31st reaches the week of the 23rd and selects its last day, Sunday
  // the 29th.
  expect([step('2024-12-31', -1), step('2024-12-31', 1)]).toEqual(['2024-12-29', null]);
});

// 2 June 2024 is a Sunday, so its Thursday is 30 May, 150 days after 1 January: 150 / 7 rounds
// down to 21, plus 1 is 22.
test.each([
  ['2020-12-31', 53],
  ['2021-01-03', 53],
  ['2021-01-04', 1],
  ['2024-12-30', 1],
  ['2024-06-02', 22],
])('%s lies in week %i', (day, week) => {
  expect(weekNumber(day)).toBe(week);
});
