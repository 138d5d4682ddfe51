import { namesOfFiles } from './answer-files';

const file = (uuid: string, remote_uuid: string | null, deleted_at: string | null = null) => ({
  uuid,
  remote_uuid,
  deleted_at,
});

test.each([
  ['a file that is not on the device stays', '["far","r1"]', [file('1', 'r1')], '["far","r1"]'],
  ['a deleted file goes', '["r1","r2"]', [file('1', 'r1', 'now'), file('2', 'r2')], '["r2"]'],
  ['a new file has no name yet', '["1"]', [file('1', null)], '[null]'],
  ['what is no list counts as none', 'x', [file('1', 'r1')], '["r1"]'],
])('%s', (_case, answer, files, names) => {
  expect(namesOfFiles(answer, files)).toBe(names);
});
