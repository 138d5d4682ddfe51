/*
 * Checks how visit times are shown, moved and stored. Expected values are built from local times
 * with the same helpers, so the tests hold in different time zones.
 */
import dayjs from 'dayjs';
import { localToUtc } from '../../core/dates';
import { storedTime, visitTime, withStart } from './visit-time';

/**
 * The form shown on the page, with offset; utc below gives the stored form.
 */
const at = (time: string) => dayjs(`2024-03-05 ${time}`).format();
const utc = (time: string) => localToUtc(`2024-03-05 ${time}`);

// The middle row is the edge: an end equal to the start counts as not after it and moves.
test.each([
  ['15:00', '14:00', '16:00'],
  ['14:00', '14:00', '15:00'],
  ['13:00', '14:00', '14:00'],
])('a start at %s with an end at %s ends at %s', (start, end, expected) => {
  expect(withStart({ start: null, end: at(end) }, at(start))).toEqual({ start: at(start), end: at(expected) });
});

// Changing just the end rewrites the start too, without its seconds. The all-day event must come
// back unshifted.
test('an edited time is stored in UTC without seconds; one that was left alone stays as it is', () => {
  const event = { start: utc('09:00'), end: utc('10:00') };
  const time = visitTime(event);
  expect(time).toEqual({ start: at('09:00'), end: at('10:00') });
  expect(storedTime(event, time)).toEqual(event);
  const later = { start: utc('09:00').slice(0, 16), end: utc('11:00').slice(0, 16) };
  expect(storedTime(event, { ...time, end: at('11:00') })).toEqual(later);
  const allDay = { start: '2024-03-05 00:00:00', end: '2024-03-06 00:00:00' };
  expect(storedTime(allDay, visitTime(allDay))).toEqual(allDay);
});
