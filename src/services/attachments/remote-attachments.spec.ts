import { chooseNew } from './remote-attachments';

const byAnswer = { apiIncludes: [], relatedObjectProperty: 'survey_answer_uuid' };
const byVisit = { apiIncludes: ['visits'], relatedObjectProperty: null };

const answerFiles = ['x', 'y', 'x'].map((name, index) => ({ uuid: `${index}`, survey_answer_uuid: name }));
const visitFiles = [
  { uuid: '0', visits: { data: [{ uuid: 'x' }, { uuid: 'y' }] } },
  { uuid: '1', visits: { data: [] }, related_model_uuid: 'y' },
  { uuid: '2', visits: { data: [] } },
];

test.each([
  ['everything', answerFiles, ['*'], [], byAnswer, ['0 x', '1 y', '2 x']],
  ['nothing is allowed', answerFiles, [], [], byAnswer, []],
  ['files of one record', answerFiles, ['x'], [], byAnswer, ['0 x', '2 x']],
  ['known files', answerFiles, ['*'], ['0', '2', null], byAnswer, ['1 y']],
  ['a file listed twice', [...answerFiles, ...answerFiles], ['y'], [], byAnswer, ['1 y']],
  ['the first related record, else the own value', visitFiles, ['*'], [], byVisit, ['0 x', '1 y']],
])('chooses %s', (_, records, whitelist, known, settings, expected) => {
  const local = known.map(remote_uuid => ({ remote_uuid }));
  const chosen = chooseNew(records, local, whitelist, settings);
  expect(chosen.map(row => `${row.remote_uuid} ${row.related_model_uuid}`)).toEqual(expected);
});
