export type LogicalOperation = 'AND' | 'OR';

/** An empty list of keys never passes. */
export function holds(held: readonly string[], keys: readonly string[], operation: LogicalOperation): boolean {
  if (!keys.length) return false;
  return operation === 'AND' ? keys.every(key => held.includes(key)) : keys.some(key => held.includes(key));
}
