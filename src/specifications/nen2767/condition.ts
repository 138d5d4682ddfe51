import { Nen2767Classification } from '../../data/entities/catalog';
import type { SpecificationNenScoreCard } from '../../data/entities/projects';

/** With the columns of a card that hold the score of the stage, and the extent that gave it. */
export const STAGES = [
  { name: 'begin', score: 'begin_score', key: 'begin_score_key', text: 'nenItems.form.begin' },
  { name: 'advanced', score: 'advanced_score', key: 'advanced_score_key', text: 'nenItems.form.advanced' },
  { name: 'end', score: 'end_score', key: 'end_score_key', text: 'nenItems.form.end' },
] as const;
export type Stage = (typeof STAGES)[number];
type Graded = Pick<SpecificationNenScoreCard, Stage['score' | 'key']>;

/** How far a defect extends: translation keys, which are stored with the card. */
export const EXTENTS = ['accidental', 'local', 'regular', 'considerably', 'general'].map(
  extent => `nenItems.form.scoreOption.${extent}`,
);

/** What each extent counts for, from the smallest to the largest. */
const AMOUNTS: Record<Nen2767Classification, Record<Stage['name'], number[]>> = {
  [Nen2767Classification.MINOR]: { begin: [1, 1, 1, 1, 2], advanced: [1, 1, 1, 2, 3], end: [1, 1, 2, 3, 4] },
  [Nen2767Classification.MAJOR]: { begin: [1, 1, 2, 3, 4], advanced: [1, 2, 3, 4, 5], end: [2, 3, 4, 5, 6] },
  [Nen2767Classification.SERIOUS]: { begin: [1, 1, 1, 2, 3], advanced: [1, 1, 2, 3, 4], end: [1, 2, 3, 4, 5] },
};

export const amountOf = (extent: string, classification: Nen2767Classification, stage: Stage): number =>
  AMOUNTS[classification][stage.name][EXTENTS.indexOf(extent)];

/** Several extents may count the same: the score alone names one only where it is the only one. */
export function extentOf(card: Graded, classification: Nen2767Classification, stage: Stage): string | null {
  const key = card[stage.key];
  if (key) return key;
  const fitting = EXTENTS.filter(extent => amountOf(extent, classification, stage) === card[stage.score]);
  return fitting.length === 1 ? fitting[0] : null;
}

/** Colours of the theme: low, critical and high. */
export const severityColor = (value: number): string => (value > 4 ? 'danger' : value > 2 ? 'warning' : 'success');
