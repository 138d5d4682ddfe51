const NOT_LOGGED = ['created_at', 'created_by_id', 'deleted_at', 'updated_at', 'modified_by_id', 'synced_at'];

/** The columns that a change touched, before and after, as JSON texts. */
export function changedColumns(
  columns: string[],
  oldModel: object | null,
  newModel: object,
): { before: string; after: string } {
  const old = (oldModel ?? {}) as Record<string, unknown>;
  const now = newModel as Record<string, unknown>;
  const names = columns.filter(
    name => !NOT_LOGGED.includes(name) && now[name] !== undefined && now[name] !== old[name],
  );
  const text = (row: Record<string, unknown>) =>
    JSON.stringify(Object.fromEntries(names.map(name => [name, row[name]])), null, 4);
  return { before: text(old), after: text(now) };
}
