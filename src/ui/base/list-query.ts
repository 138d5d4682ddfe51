import type { LocalRuleQuery, Rule, RuleGroup } from '../../data/sql/rule-query';
import { allOf, anyOf, where } from '../../data/sql/rules';

/** The query's rows that meet every further condition too, whatever the query's own condition is. */
export const narrowed = (query: LocalRuleQuery, ...further: (Rule | RuleGroup)[]): LocalRuleQuery => ({
  ...query,
  ...allOf({ condition: query.condition, rules: query.rules }, ...further),
});

export function searchGroup(term: string, property: string, hasWildcards = false): RuleGroup {
  const value = `%${hasWildcards ? term.replaceAll('*', '%') : term}%`;
  const rules: Rule[] = [property, 'id'].map(name => where(name, 'like', value));
  return anyOf(...rules);
}
