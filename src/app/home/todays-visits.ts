import { VisitStatus } from '../../data/entities/visits';
import type { VisitWithEvent } from '../../services/visits/event-window';

export type AgendaVisit = VisitWithEvent & {
  calendar_event_subject?: string | null;
  account_name?: string | null;
  account_ocf_account_type_3_id?: number | null;
  contact_full_name?: string | null;
  contact_phone?: string | null;
};

export type AgendaRow = AgendaVisit & { subTypeIcon: string };

export interface Day<V> {
  /** What the user is in the middle of, else what comes next. */
  next?: V;
  others: V[];
  done: number;
  total: number;
}

const { PLANNED, IN_PROGRESS, COMPLETED } = VisitStatus;
const OPEN: (number | null)[] = [PLANNED, IN_PROGRESS];

export function arrangeDay<V extends Pick<AgendaVisit, 'status_id' | 'account_name'>>(visits: V[]): Day<V> {
  const first = (status: VisitStatus) => visits.find(visit => visit.status_id === status && visit.account_name);
  const next = first(IN_PROGRESS) ?? first(PLANNED);
  const done = visits.filter(visit => visit.status_id === COMPLETED).length;
  const open = visits.filter(({ status_id, account_name }) => account_name && OPEN.includes(status_id)).length;
  return {
    next,
    others: visits.filter(visit => visit !== next),
    done,
    total: done + open,
  };
}
