import { Nen2767Classification } from '../../data/entities/catalog';
import { conditionOf } from '../../services/specifications/defect-classes';
import { extentOf, severityColor, STAGES } from './condition';

const card = (begin: number | null, advanced: number, end: number) => ({
  ...{ begin_score: begin, advanced_score: advanced, end_score: end },
  ...{ begin_score_key: null, advanced_score_key: null, end_score_key: null },
});

test.each([
  [3, 2, 0, 3],
  [1, 4, 0, 4],
  [1, 5, 2, 2],
  [null, 0, 0, 0],
])('a defect that scores %s, %s and %s has condition %s', (begin, advanced, end, condition) => {
  expect(conditionOf(card(begin, advanced, end))).toBe(condition);
});

test('a score names its extent only where no other counts the same', () => {
  const [begin, , end] = STAGES;
  const { MINOR, MAJOR } = Nen2767Classification;
  const name = (extent: string) => `nenItems.form.scoreOption.${extent}`;
  expect(extentOf(card(2, 0, 0), MINOR, begin)).toBe(name('general'));
  expect(extentOf(card(1, 0, 0), MINOR, begin)).toBeNull();
  expect(extentOf(card(0, 0, 4), MAJOR, end)).toBe(name('regular'));
  expect(extentOf({ ...card(1, 0, 0), begin_score_key: name('local') }, MINOR, begin)).toBe(name('local'));
});

test('conditions are low up to 2, critical up to 4 and high above', () => {
  expect([0, 2, 3, 4, 5, 6].map(severityColor)).toEqual([
    ...['success', 'success', 'warning'],
    ...['warning', 'danger', 'danger'],
  ]);
});
