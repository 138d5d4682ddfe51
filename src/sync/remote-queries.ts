import { environment } from '../core/environment';
import type { RemoteOperator, RemoteRule, RemoteRuleQuery } from '../data/remote-params';

type Members = (RemoteRule | RemoteRuleQuery)[];

const rule = (field: string, type: RemoteRule['type'], operator: RemoteOperator, value: unknown): RemoteRule => ({
  id: field.split('.').at(-1)!,
  field,
  type,
  input: field.includes('.') ? 'select' : 'text',
  operator,
  value,
});

export const equal = (field: string, type: RemoteRule['type'], value: unknown): RemoteRule =>
  rule(field, type, 'equal', value);
export const notEqual = (field: string, type: RemoteRule['type'], value: unknown): RemoteRule =>
  rule(field, type, 'not_equal', value);
export const isIn = (field: string, type: RemoteRule['type'], values: readonly unknown[]): RemoteRule =>
  rule(field, type, 'in', values);
export const notIn = (field: string, type: RemoteRule['type'], values: readonly unknown[]): RemoteRule =>
  rule(field, type, 'not_in', values);
/** Columns that name another record hold its id when they end so, else its uuid. */
export const linkType = (column: string): 'integer' | 'string' => (column.endsWith('_id') ? 'integer' : 'string');
export const from = (field: string, date: string): RemoteRule => rule(field, 'date', 'greater_or_equal', date);

export const all = (...rules: Members): RemoteRuleQuery => ({ condition: 'AND', rules });
export const any = (...rules: Members): RemoteRuleQuery => ({ condition: 'OR', rules });

/** What the server created or changed since the date; without one, everything. */
export const changedSince = (date: string | null | undefined): RemoteRuleQuery => {
  const since = date || environment.synchronisation.initialDate;
  return any(from('created_at', since), from('updated_at', since));
};
