import { Survey, SurveyAnswer } from '.';

test.each([
  [['a', 'b'], '["a","b"]'],
  ['["a","b"]', '["a","b"]'],
  [12, '12'],
  [0, 0],
  [null, null],
])('the answer %j is stored as %j', (answer, stored) => {
  const record = Object.assign(new SurveyAnswer(), { answer });
  record.convertAnswer();
  expect(record.answer).toBe(stored);
});

test.each([
  [[3, 5], '[3,5]'],
  [[], null],
  ['[3]', '[3]'],
])('the store types %j are stored as %j', (sfa_store_types_ids, stored) => {
  const survey = Object.assign(new Survey(), { sfa_store_types_ids });
  survey.convertStoreTypes();
  expect(survey.sfa_store_types_ids).toBe(stored);
});
