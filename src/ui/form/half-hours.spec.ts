import { localToUtc } from '../../core/dates';
import { defaultEnd, endAfter, endTimes, eventTimes, getDateInTime, halfHours } from './half-hours';

test('times are offered each half hour until 22:00', () => {
  const times = halfHours('8:30');
  expect([times.length, ...times.slice(0, 3), times.at(-1)]).toEqual([28, '8:30', '9:00', '9:30', '22:00']);
  expect(halfHours('7:00')).toHaveLength(31);
});

test.each([
  ['9:00', '10:00'],
  ['21:00', '22:00'],
  ['21:30', '22:00'],
  ['22:00', '23:00'],
])('a start at %s ends at %s', (start, end) => {
  expect([defaultEnd(start), endAfter(start, ''), endAfter(start, '8:00')]).toEqual([end, end, end]);
  expect(endTimes(start)).toContain(end);
});

test('an end beside the half hours stays offered', () => {
  expect(endTimes('21:00', '21:45')).toEqual(['21:30', '21:45', '22:00']);
  expect(endAfter('21:00', '21:45')).toBe('21:45');
});

test('an event presets its own times', () => {
  const event = { start: localToUtc('2024-05-03 10:15:00'), end: localToUtc('2024-05-03 11:30:00') };
  expect(eventTimes(event, '9:00')).toEqual({ start: '10:15', end: '11:30' });
});

test('an all-day event presets no end', () => {
  const event = { start: '2024-05-03 00:00:00', end: '2024-05-04 00:00:00' };
  expect(eventTimes(event, '9:00')).toEqual({ start: '9:00', end: '' });
  expect(getDateInTime('2024-05-03', '9:00')).toBe('2024-05-03 09:00:00');
});
