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

export type MeetingChanges = Pick<CalendarEvent, 'subject' | 'body' | 'start' | 'end'>;

const asPerson = (row: Attendee, name: string): Person => ({
  id: row.attendable_id!,
  name: (row as unknown as Record<string, string | null>)[name],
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
    const [users, contacts] = await Promise.all([
      this.attendeeService.findLocalUserAttendeesByVisit({ visitUuid }),
      this.attendeeService.findLocalVisitContactAttendeesByVisit({ visitUuid }),
    ]);
    return {
      users: users.map(row => asPerson(row, 'user_fullname')),
      contacts: contacts.map(row => asPerson(row, 'contact_full_name')),
    };
  }

  async save(
    { uuid, eventable_uuid }: CalendarEvent,
    changes: MeetingChanges,
    { users, contacts }: Attending,
    removed: RemovedAttendee[],
  ): Promise<void> {
    await this.jobQueueService.update(this.calendarEventService, uuid, changes);
    await this.createAttendees(eventable_uuid!, users, 'user');
    await this.createAttendees(eventable_uuid!, contacts, 'contact');
    await this.deleteAttendees(eventable_uuid!, removed);
  }

  removeAttendee(attendee: Attendee): Promise<void> {
    return this.jobQueueService.remove(this.attendeeService, attendee);
  }

  private async createAttendees(visitUuid: string, people: Person[], kind: AttendeeKind): Promise<void> {
    const created: Partial<Attendee>[] = [];
    for (const { id } of people) {
      if (!(await this.findAttendee(visitUuid, kind, id))) created.push(this.buildAttendeeOject(visitUuid, kind, id));
    }
    await this.jobQueueService.create(this.attendeeService, created);
  }

  private async deleteAttendees(visitUuid: string, removed: RemovedAttendee[]): Promise<void> {
    for (const { kind, id } of removed) {
      const attendee = await this.findAttendee(visitUuid, kind, id);
      if (attendee) await this.removeAttendee(attendee);
    }
  }

  private findAttendee(visitUuid: string, kind: AttendeeKind, id: number): Promise<Attendee | null> {
    return this.attendeeService.findOneLocalP({
      ...this.buildAttendeeOject(visitUuid, kind, id),
      deleted_at: null,
    });
  }

  private buildAttendeeOject(visitUuid: string, kind: AttendeeKind, id: number) {
    return {
      targetable_type: ModelClassName.VISIT,
      targetable_uuid: visitUuid,
      attendable_type: ATTENDABLE_TYPE[kind],
      attendable_id: id,
    };
  }
}
