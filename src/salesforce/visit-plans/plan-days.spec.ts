import { firstShownDay, selectableDays } from './plan-days';

const march = { start_date: '2024-03-01', end_date: '2024-03-31' };

test.each([
  ['2024-02-20', '2024-03-01', '2024-03-01'],
  ['2024-03-10', '2024-03-10', '2024-03-10'],
  ['2024-03-31', '2024-03-31', '2024-03-31'],
  ['2024-04-01', '2024-03-01', '2024-03-01'],
])('on %s the plan opens on %s, and days from %s can be chosen', (today, shown, min) => {
  expect([firstShownDay(march, today), selectableDays(march, today)]).toEqual([shown, { min, max: '2024-03-31' }]);
});
