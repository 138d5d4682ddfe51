const replaced = new Map<string, string>();

/** The server has named a record anew. A page that is open on it goes on with the uuid by which it opened it. */
export function noteReplacedUuid(old: string, current: string): void {
  replaced.set(old, current);
}

/** A uuid, or a text that holds some, as the database knows them now. */
export const currentUuid = (text: string): string =>
  [...replaced].reduce((current, [old, given]) => current.replaceAll(old, given), text);

/** The values of a statement; lists travel as JSON texts. */
export function withCurrentUuids(values: unknown[] | undefined): unknown[] | undefined {
  if (!replaced.size) return values;
  return values?.map(value => (typeof value === 'string' ? currentUuid(value) : value));
}
