import { VisitStatus } from '../../data/entities/visits';
import type { VisitWithEvent } from '../../services/visits/event-window';

export interface VisitFigures {
  totalAmount: number;
  complete: number;
}

type Counted = Pick<VisitWithEvent, 'status_id' | 'calendar_event_start'>;

const TARGETED: (number | null)[] = [VisitStatus.PLANNED, VisitStatus.IN_PROGRESS, VisitStatus.COMPLETED];

const figuresOf = (visits: Counted[]): VisitFigures => ({
  totalAmount: visits.filter(({ status_id }) => TARGETED.includes(status_id)).length,
  complete: visits.filter(({ status_id }) => status_id === VisitStatus.COMPLETED).length,
});

/** Visits of a plan have no hour: they stand at noon of their day, and only they are a day's target. */
export const visitFigures = (week: Counted[], month: Counted[], today: string) => ({
  day: figuresOf(week.filter(({ calendar_event_start }) => calendar_event_start === `${today} 12:00:00`)),
  week: figuresOf(week),
  month: figuresOf(month),
});
