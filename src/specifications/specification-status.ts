/** Translation key of an open or a completed specification. */
export const statusKey = (isOpen: number | null): string =>
  `specifications.form.status.${isOpen ? 'open' : 'completed'}`;
