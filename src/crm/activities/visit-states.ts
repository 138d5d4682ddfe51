/*
 * Gives the theme colour for a visit's status.
 */
import { VisitStatus } from '../../data/entities/visits';

/** Colours of the theme. Drafts have none. */
const COLORS: Record<number, string> = {
  [VisitStatus.PLANNED]: 'warning',
  [VisitStatus.IN_PROGRESS]: 'primary',
  [VisitStatus.COMPLETED]: 'success',
  [VisitStatus.CANCELED]: 'danger',
  [VisitStatus.REJECTED]: 'danger',
};

/**
 * A missing status is looked up as 0; a number without an entry gives undefined.
 */
export const getVisitStatusColor = (status?: number | null): string | undefined => COLORS[status ?? 0];
