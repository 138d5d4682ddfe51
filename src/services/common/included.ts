/** The related rows that an answer carries, as a list whether the relation holds one, many or none. */
export function included<R extends object = Record<string, unknown>>(row: object, relation: string): R[] {
  const data = (row as Record<string, { data?: R | R[] | null } | null | undefined>)[relation]?.data;
  if (!data) return [];
  return Array.isArray(data) ? data : [data];
}

/** The first row of each value. */
export function uniqueBy<T extends object>(rows: readonly T[], member: keyof T): T[] {
  const seen = new Set<unknown>();
  return rows.filter(row => !seen.has(row[member]) && seen.add(row[member]));
}
