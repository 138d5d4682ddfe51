const replaced = new Map<string, string>();

/** The server has named a record anew. A page that is open on it goes on with the uuid by which it opened it. */
export function noteReplacedUuid(old: string, current: string): void {
  replaced.set(old, current);
}

/** The values of a statement as the database knows them now; lists travel as JSON texts. */
export function withCurrentUuids(values: unknown[] | undefined): unknown[] | undefined {
  if (!replaced.size) return values;
  return values?.map(value => {
    if (typeof value !== 'string') return value;
    return [...replaced].reduce((text, [old, current]) => text.replaceAll(old, current), value);
  });
}
