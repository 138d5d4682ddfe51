import { mergeAnswers } from './answer-merge';

const answer = (uuid: string | undefined, values: object = {}) => ({
  uuid,
  survey_response_uuid: 'response',
  survey_question_id: 1,
  ...values,
});
const synced = { synced_at: '2024-05-01 10:00:00', updated_at: '2024-05-01 10:00:00' };
const edited = { synced_at: '2024-05-01 10:00:00', updated_at: '2024-05-01 12:00:00' };
const received = (uuid: string, time: string, values: object = {}) =>
  answer(uuid, { updated_at: `2024-05-01 ${time}`, noRefreshUpdateAt: true, ...values });

test.each<[string, object[], object[], object[], object[]]>([
  ['a first answer', [answer('a', { answer: '1' })], [], [{ uuid: 'a', answer: '1' }], []],
  [
    'an answer without uuid changes the stored one and keeps what it does not name',
    [answer(undefined, { answer: '2' })],
    [answer('a', { answer: '1', answer_meta: 'EUR' })],
    [{ uuid: 'a', answer: '2', answer_meta: 'EUR' }],
    [],
  ],
  [
    'an answer of another uuid takes the place of the stored one',
    [received('b', '11:00:00', { answer: '2' })],
    [answer('a', { answer_meta: 'EUR', ...synced })],
    [{ uuid: 'b', answer: '2', answer_meta: 'EUR' }],
    [{ uuid: 'a', by: 'b' }],
  ],
  ['an unsent later answer stays', [received('b', '11:00:00')], [answer('a', edited)], [], []],
  [
    'an unsent answer gives way to a later one of the server',
    [received('b', '13:00:00')],
    [answer('a', edited)],
    [{ uuid: 'b' }],
    [{ uuid: 'a', by: 'b' }],
  ],
  [
    'a deleted answer is given again',
    [answer(undefined, { answer: '2' })],
    [answer('a', { deleted_at: '2024-05-01 10:00:00' })],
    [{ uuid: 'a', answer: '2', deleted_at: null }],
    [],
  ],
  [
    'the last of two answers to one question',
    [received('a', '11:00:00'), received('b', '12:00:00')],
    [],
    [{ uuid: 'b' }],
    [{ uuid: 'a', by: 'b' }],
  ],
  [
    'answers to other questions, or to none that is named',
    [answer('b', { survey_question_id: 2 }), { uuid: 'c' }, { uuid: 'd' }],
    [answer('a')],
    [{ uuid: 'b' }, { uuid: 'c' }, { uuid: 'd' }],
    [],
  ],
])('%s', (_name, given, stored, answers, replaced) => {
  const merged = mergeAnswers(given, stored);
  expect(merged.answers).toMatchObject(answers);
  expect(merged.answers).toHaveLength(answers.length);
  expect(merged.replaced).toEqual(replaced);
});
