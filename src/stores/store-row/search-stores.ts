import type { RuleGroup } from '../../data/sql/rule-query';
import { anyOf, where } from '../../data/sql/rules';

/** Stores of which one of the columns holds the term. Keyboards put a space after the words they complete. */
export const searchStores = (term: string, columns: string[]): RuleGroup =>
  anyOf(...columns.map(column => where(column, 'LIKE', `%${term.trim()}%`)));
