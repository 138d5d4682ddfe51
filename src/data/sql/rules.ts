import type { Rule, RuleGroup, RuleOperator, RuleValue } from './rule-query';

export const is = (property: string, value: RuleValue): Rule => ({ property, operator: '=', value });
export const where = (property: string, operator: RuleOperator, value: RuleValue): Rule => ({
  property,
  operator,
  value,
});
export const among = (property: string, value: readonly (number | string | null | undefined)[]): Rule => ({
  property,
  operator: 'in',
  value,
});

/** Not deleted: the row itself, or the one joined under the alias. */
export const live = (alias?: string): Rule => is(alias ? `${alias}.deleted_at` : 'deleted_at', null);

/** Leaves out rows for which the join found nothing. */
export const joined = (alias: string): Rule => ({ property: `${alias}.uuid`, operator: '!=', value: null });

export const allOf = (...rules: RuleGroup['rules']): RuleGroup => ({ condition: 'AND', rules });
export const anyOf = (...rules: RuleGroup['rules']): RuleGroup => ({ condition: 'OR', rules });
