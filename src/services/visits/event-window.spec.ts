import { hasTimeOfDay, isOnDays, isWithin } from './event-window';

afterEach(() => vi.unstubAllEnvs());

const event = (start: string, end: string) => ({ calendar_event_start: start, calendar_event_end: end });
const allDay = event('2024-03-05 00:00:00', '2024-03-06 00:00:00');
const lateUtc = event('2024-03-05 22:30:00', '2024-03-05 23:30:00');

test.each([
  ['UTC', allDay, '2024-03-05', false],
  ['America/Sao_Paulo', allDay, '2024-03-05', false],
  ['Asia/Shanghai', allDay, '2024-03-05', false],
  ['UTC', lateUtc, '2024-03-05', true],
  ['Asia/Shanghai', lateUtc, '2024-03-06', true],
  ['Europe/Berlin', event('2024-03-05 22:30:00', '2024-03-05 23:15:00'), '2024-03-05', false],
  ['UTC', event('2024-03-05 09:00:00', '2024-03-06 00:00:00'), '2024-03-05', false],
])('in %s the event %j is on %s, with a time of day: %s', (zone, times, day, timed) => {
  vi.stubEnv('TZ', zone);
  const days = ['2024-03-04', '2024-03-05', '2024-03-06'];
  expect(days.filter(date => isOnDays(date, date)(times))).toEqual([day]);
  expect(hasTimeOfDay(times)).toBe(timed);
});

test('a schedule takes the events that lie within it for the user', () => {
  vi.stubEnv('TZ', 'Asia/Shanghai');
  expect(isWithin('2024-03-06 00:00:00', '2024-03-06 23:59:59')(lateUtc)).toBe(true);
  expect(isWithin('2024-03-05 00:00:00', '2024-03-05 23:59:59')(lateUtc)).toBe(false);
  expect(isWithin('2024-03-06 07:00:00', '2024-03-06 12:00:00')(lateUtc)).toBe(false);
  expect(isWithin('2024-03-05 00:00:00', '2024-03-06 00:00:00')(allDay)).toBe(true);
});
