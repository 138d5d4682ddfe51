import { monthDays, weekdayNames } from './month';

test.each([
  ['2024-02-29', 0, 35, '2024-01-28', '2024-03-02'],
  ['2024-09-10', 1, 42, '2024-08-26', '2024-10-06'],
  ['2026-02-01', 0, 28, '2026-02-01', '2026-02-28'],
  ['2024-10-27', 1, 35, '2024-09-30', '2024-11-03'],
])('the month of %s, weeks from day %i, has %i days from %s to %s', (day, firstDay, count, first, last) => {
  const days = monthDays(day, firstDay);
  expect(new Set(days.map(({ date }) => date)).size).toBe(count);
  expect([days[0].date, days.at(-1)!.date]).toEqual([first, last]);
  expect(days.filter(({ isOther }) => !isOther).map(({ number }) => number)[0]).toBe(1);
});

test('the weekdays begin with the first day of the week', () => {
  expect(weekdayNames('en-US', 1).join(' ')).toBe('Mon Tue Wed Thu Fri Sat Sun');
  expect(weekdayNames('pt-BR', 0)[0]).toMatch(/^dom/);
});
