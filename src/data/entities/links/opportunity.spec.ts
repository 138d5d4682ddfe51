/*
 * Checks how Opportunity derives its figures from percentages and how it reads competitor ids
 * received in several forms.
 */
import { Opportunity } from '.';

// One missing probability gives 0; then 50% of 80% is 40%, and 40% of 20000 is 8000.
test('probabilities multiply and adjust the yearly value', () => {
  const opportunity = Object.assign(new Opportunity(), { technical_probability_percentage: 50 });
  expect(opportunity.overall_probability_calc).toBe(0);
  Object.assign(opportunity, { commercial_probability_percentage: 80, estimated_yearly_value: 20000 });
  expect(opportunity.overall_probability_calc).toBe(40);
  expect(opportunity.probability_adjusted_yearly_value_calc).toBe(8000);
});

// Arrays and JSON text both end as numbers, and null becomes an empty list.
test.each([
  [
    [3, '7'],
    [3, 7],
  ],
  ['[3,"7"]', [3, 7]],
  ['null', []],
  [null, []],
])('competitors received as %j read as %j', (competitors_ids, competitors) => {
  const opportunity = Object.assign(new Opportunity(), { competitors_ids });
  opportunity.convertCompetitorIdsAttribute();
  expect(opportunity.competitors).toEqual(competitors);
  expect(Array.isArray(opportunity.competitors_ids)).toBe(false);
});
