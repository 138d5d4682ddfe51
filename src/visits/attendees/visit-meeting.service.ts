/*
 * Reads the calendar event of a visit with its attendees and writes changes to them through the
 * job queue. Both loadAttendees and save start from readAttendees, which returns the local rows
 * split by kind. save compares these rows with the people it is given and hands the differences to
 * the queue as one group.
 */
import { inject, Injectable } from '@angular/core';
import type { Attendee, CalendarEvent } from '../../data/entities/visits';
import { ModelClassName } from '../../services/common/model-classes';
import { AttendeeService } from '../../services/visits/attendee.service';
import { CalendarEventService } from '../../services/visits/calendar-event.service';
import { JobQueueService } from '../../sync/job-queue/job-queue.service';
import { ATTENDABLE_TYPE, type AttendeeKind, type Person, type RemovedAttendee } from './attending';

export interface Attending {
  users: Person[];
  contacts: Person[];
}

export type MeetingChanges = Partial<Pick<CalendarEvent, 'subject' | 'body' | 'start' | 'end'>>;

/**
 * The name stands in a different column for users and contacts, so the caller passes the column.
 * The cast is needed because Attendee cannot be indexed by a plain string.
 */
const asPerson = (row: Attendee, name: string): Person => ({
  id: row.attendable_id!,
  name: (row as unknown as Record<string, string | null>)[name],
});

/**
 * The type has to go with the id: user 7 and contact 7 are different people.
 */
const buildAttendee = (visitUuid: string, kind: AttendeeKind, id: number): Partial<Attendee> => ({
  targetable_type: ModelClassName.VISIT,
  targetable_uuid: visitUuid,
  attendable_type: ATTENDABLE_TYPE[kind],
  attendable_id: id,
});

/** The meeting side of a visit: its calendar event and who attends. Every change is stored and queued. */
@Injectable({ providedIn: 'root' })
export class VisitMeetingService {
  private readonly calendarEventService = inject(CalendarEventService);
  private readonly attendeeService = inject(AttendeeService);
  private readonly jobQueueService = inject(JobQueueService);

  findEvent(uuid: string): Promise<CalendarEvent | null> {
    return this.calendarEventService.findOneLocalP({ uuid });
  }

  async loadAttendees(visitUuid: string): Promise<Attending> {
    const { user, contact } = await this.readAttendees(visitUuid);
    return {
      users: user.map(row => asPerson(row, 'user_fullname')),
      contacts: contact.map(row => asPerson(row, 'contact_full_name')),
    };
  }

  /** All of it, or nothing. Who attends already is not added again. */
  async save(
    { uuid, eventable_uuid }: CalendarEvent,
    changes: MeetingChanges,
    { users, contacts }: Attending,
    removed: RemovedAttendee[],
  ): Promise<void> {
    // The rows are read once, before the group starts, and serve both the additions and the
    // removals. The event must carry the uuid of its visit.
    const attending = await this.readAttendees(eventable_uuid!);
    const find = (kind: AttendeeKind, id: number) => attending[kind].find(({ attendable_id }) => attendable_id === id);
    // If user 4 attends already and users holds 4 and 9, a row is built for 9 alone. Leaving
    // somebody out of users removes nobody; that takes an entry in removed.
    const added = [
      ...users.filter(({ id }) => !find('user', id)).map(({ id }) => buildAttendee(eventable_uuid!, 'user', id)),
      ...contacts
        .filter(({ id }) => !find('contact', id))
        .map(({ id }) => buildAttendee(eventable_uuid!, 'contact', id)),
    ];
    await this.jobQueueService.together(async step => {
      await step.update(this.calendarEventService, uuid, changes);
      await step.create(this.attendeeService, added);
      for (const { kind, id } of removed) {
        const attendee = find(kind, id);
        // A person who was picked and taken out again before saving has no stored row, so there is
        // nothing to remove.
        if (attendee) await step.remove(this.attendeeService, attendee);
      }
    });
  }

  removeAttendee(attendee: Attendee): Promise<void> {
    return this.jobQueueService.remove(this.attendeeService, attendee);
  }

  private async readAttendees(visitUuid: string): Promise<Record<AttendeeKind, Attendee[]>> {
    // The two reads do not depend on each other and run side by side; if one fails, the whole read
    // fails.
    const [user, contact] = await Promise.all([
      this.attendeeService.findLocalUserAttendeesByVisit({ visitUuid }),
      this.attendeeService.findLocalVisitContactAttendeesByVisit({ visitUuid }),
    ]);
    return { user, contact };
  }
}
