import { entriesOfUser, syncDateEntries } from './user-entries';

const keys = [
  'ann.settings.language',
  'ann.synchronisation.accounts.date',
  'ann.synchronisation.visits.quick_sync_date',
  'ann.synchronisation.latestSyncDate',
  'add-field.ann',
  'joanne.synchronisation.accounts.date',
  'ann.lee.settings.language',
  'ann.lee.synchronisation.accounts.date',
  'add-field.ann.lee',
  'jo.ann.settings.language',
  'add-field.jo.ann',
  'authentication.user',
];

test('dates to reset are those of the models of this user', () => {
  expect(syncDateEntries(keys, 'ann')).toEqual([keys[1], keys[2]]);
});

test.each([
  ['ann', [0, 1, 2, 3, 4]],
  ['ann.lee', [6, 7, 8]],
  ['jo.ann', [9, 10]],
])('erasing %s leaves the entries of users with similar names', (username, expected) => {
  expect(entriesOfUser(keys, username)).toEqual(expected.map(index => keys[index]));
});
