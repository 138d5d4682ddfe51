import type { Case } from '../../data/entities/tasks';

const LEVELS = ['symptom_level_1_sid', 'symptom_level_2_sid', 'symptom_level_3_sid'] as const;

/** A symptom of the chosen level; what was chosen below an earlier one no longer fits. */
export function chooseSymptom(level: 1 | 2 | 3, sid: string | null): Partial<Pick<Case, (typeof LEVELS)[number]>> {
  const [chosen, ...lower] = LEVELS.slice(level - 1);
  return { [chosen]: sid, ...Object.fromEntries(lower.map(name => [name, null])) };
}
