/** Whether every member is there; an empty text counts as a value. */
export const hasValues = <T extends object>(record: T, ...members: (keyof T)[]): boolean =>
  members.every(member => (record[member] ?? null) !== null);
