import { stdListItemI18nKey } from './i18n-key';

test.each([
  ['Market & Sales Support', 'marketsalessupport'],
  ['Preview/Sampling', 'previewsampling'],
  ['Österreich Łódź 2', 'osterreichlodz2'],
  ['Straße Œuvre', 'strasseoeuvre'],
  ['Cafe\u0301', 'cafe'],
  ['Việt', 'vit'],
  ['计划', ''],
])('%s', (value, key) => {
  expect(stdListItemI18nKey('SelectionTasksCategory', value)).toBe(`stdlistitems.selectiontaskscategory.${key}`);
});
