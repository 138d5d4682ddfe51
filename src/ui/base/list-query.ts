import type { LocalRuleQuery, Rule, RuleGroup } from '../../data/sql/rule-query';
import { allOf, anyOf, where } from '../../data/sql/rules';

/** The query's rows that meet every further condition too, whatever the query's own condition is. */
export const narrowed = (query: LocalRuleQuery, ...further: (Rule | RuleGroup)[]): LocalRuleQuery => ({
  ...query,
  ...allOf({ condition: query.condition, rules: query.rules }, ...further),
});

/** Keyboards put a space after the words they complete: it is not searched for. */
export function searchGroup(term: string, property: string, hasWildcards = false): RuleGroup {
  const text = term.trim();
  const value = `%${hasWildcards ? text.replaceAll('*', '%') : text}%`;
  const rules: Rule[] = [property, 'id'].map(name => where(name, 'like', value));
  return anyOf(...rules);
}
