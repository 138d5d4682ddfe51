import { eventDay } from '../../core/event-day';
import { VisitStatus } from '../../data/entities/visits';

export type VisitStep = 'checkIn' | 'checkOut' | 'reopen';

export interface VisitControls {
  /** What the user does next in this visit. */
  step: VisitStep | null;
  isStepEnabled: boolean;
  /** Time and attendees; during the visit they make room for the work. */
  showsPlanning: boolean;
  canReschedule: boolean;
  canChangeAttendees: boolean;
  canCancel: boolean;
}

interface VisitState {
  status_id: number | null;
  calendar_event_start: string | null;
  calendar_event_end: string | null;
}

const { PLANNED, IN_PROGRESS, COMPLETED } = VisitStatus;

const STEPS: Partial<Record<number, VisitStep>> = {
  [PLANNED]: 'checkIn',
  [IN_PROGRESS]: 'checkOut',
  [COMPLETED]: 'reopen',
};

/** `today` is the device's date. A visit without a time can be made on any day. */
export function visitControls(
  { status_id: status, calendar_event_start: start, calendar_event_end: end }: VisitState,
  today: string,
): VisitControls {
  const day = start ? eventDay(start, end) : today;
  const isOpen = status !== IN_PROGRESS && status !== COMPLETED;
  return {
    step: STEPS[status ?? 0] ?? null,
    isStepEnabled: status === IN_PROGRESS || day === today,
    showsPlanning: status !== IN_PROGRESS,
    canReschedule: isOpen,
    canChangeAttendees: status !== COMPLETED && today <= day,
    canCancel: isOpen,
  };
}
