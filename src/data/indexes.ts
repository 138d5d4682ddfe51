/** Indexes beyond those that the classes declare, for the lists that filter or sort by these columns. */
export const EXTRA_INDEXES: Record<string, string[][]> = {
  accounts: [['name']],
};
