import { bindNamed, buildColumnMap, type SqlPart } from './sql/rule-query';

/** Either columns and the values they must have, or a condition text whose `:names` stand in the parameters. */
export type LocalCondition = Record<string, unknown> | { text: string; parameters?: Record<string, unknown> };

const isText = (condition: LocalCondition): condition is { text: string; parameters?: Record<string, unknown> } =>
  typeof condition['text'] === 'string' &&
  Object.keys(condition).every(name => name === 'text' || name === 'parameters');

export const buildCondition = (condition: LocalCondition, alias: string): SqlPart | null =>
  isText(condition) ? bindNamed(condition.text, condition.parameters) : buildColumnMap(condition, alias);
