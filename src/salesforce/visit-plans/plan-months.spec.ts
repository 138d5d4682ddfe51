import { freeMonths } from './plan-months';

test('this month and the next two can get a plan, unless they have one', () => {
  const plans = [{ start_date: '2024-12-01' }, { start_date: '2025-01-15' }];
  expect(freeMonths('2024-11-30', plans)).toEqual(['2024-11-01', '2025-01-01']);
});
