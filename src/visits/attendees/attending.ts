import { ModelClassName } from '../../services/common/model-classes';

export type AttendeeKind = 'user' | 'contact';

/** A user or contact who takes part, under the server id. */
export interface Person {
  id: number;
  name: string | null;
}

export interface RemovedAttendee {
  kind: AttendeeKind;
  id: number;
}

export const ATTENDABLE_TYPE: Record<AttendeeKind, string> = {
  user: ModelClassName.USER,
  contact: ModelClassName.CONTACT,
};

/** Who is chosen again stays an attendee. */
export const withoutChosen = (removed: RemovedAttendee[], kind: AttendeeKind, chosen: Person[]): RemovedAttendee[] =>
  removed.filter(entry => entry.kind !== kind || !chosen.some(({ id }) => id === entry.id));
