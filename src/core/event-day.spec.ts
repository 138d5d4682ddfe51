import { eventDay } from './event-day';

afterEach(() => vi.unstubAllEnvs());

test.each([
  ['all-day, west of UTC', 'America/Sao_Paulo', '2024-03-05 00:00:00', '2024-03-06 00:00:00', '2024-03-05'],
  ['all-day, east of UTC', 'Asia/Shanghai', '2024-03-05 00:00:00', '2024-03-06 00:00:00', '2024-03-05'],
  [
    'late UTC is the next morning in the east',
    'Asia/Shanghai',
    '2024-03-05 23:30:00',
    '2024-03-06 00:30:00',
    '2024-03-06',
  ],
  [
    'early UTC is the evening before in the west',
    'America/Sao_Paulo',
    '2024-03-05 01:00:00',
    '2024-03-05 02:00:00',
    '2024-03-04',
  ],
  ['only the start at midnight', 'America/Sao_Paulo', '2024-03-05 00:00:00', '2024-03-05 01:00:00', '2024-03-04'],
  ['only the end at midnight', 'Asia/Shanghai', '2024-03-05 23:00:00', '2024-03-06 00:00:00', '2024-03-06'],
  ['without an end', 'America/Sao_Paulo', '2024-03-05 00:00:00', null, '2024-03-04'],
])('%s', (_case, zone, start, end, day) => {
  vi.stubEnv('TZ', zone);
  expect(eventDay(start, end)).toBe(day);
});
