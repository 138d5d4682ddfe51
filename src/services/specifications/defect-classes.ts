import { Nen2767Classification } from '../../data/entities/catalog';
import type { SpecificationNen2767Score, SpecificationNenScoreCard } from '../../data/entities/projects';

export const SCORES = ['begin_score', 'advanced_score', 'end_score'] as const;
type Graded = Pick<SpecificationNenScoreCard, (typeof SCORES)[number]>;

/** The defects by weight, with the column of the score that holds their condition. */
export const CLASSES = [
  { value: Nen2767Classification.MINOR, column: 'minor', text: 'nenItems.minorDefects' },
  { value: Nen2767Classification.MAJOR, column: 'major', text: 'nenItems.majorDefects' },
  { value: Nen2767Classification.SERIOUS, column: 'serious', text: 'nenItems.seriousDefects' },
] as const satisfies { value: Nen2767Classification; column: keyof SpecificationNen2767Score; text: string }[];

/** A late stage that is worse than the first counts, whatever lies between. */
export function conditionOf({ begin_score, advanced_score, end_score }: Graded): number {
  const [begin, advanced, end] = [begin_score ?? 0, advanced_score ?? 0, end_score ?? 0];
  return end > begin ? end : Math.max(begin, advanced);
}
