/*
 * Edits a meeting's subject, text, time and attendees on copies held in signals, and writes them
 * together on save. Opening loads the event and its people into those signals; the pickers and
 * remove buttons change only the copies and a list of removed people. Saving compares the copies
 * with the event as it was loaded, so just what the user changed is handed to the meeting service.
 * The loaded event must therefore stay untouched while the popup is open.
 */
import { Component, computed, inject, input, type OnInit, signal } from '@angular/core';
import { IonContent, IonInput, IonItem, IonList } from '@ionic/angular';
import { TranslatePipe } from '@ngx-translate/core';
import { localToUtc } from '../../core/dates';
import { eventDay } from '../../core/event-day';
import type { Contact, User } from '../../data/entities/accounts';
import type { CalendarEvent } from '../../data/entities/visits';
import { changedByUser } from '../../data/local-edits';
import { BasePage } from '../../ui/base/base-page';
import { endAfter, eventTimes, getDateInTime, halfHours } from '../../ui/form/half-hours';
import { TimeRangeFieldComponent } from '../../ui/form/time-range-field.component';
import { FooterButtonComponent } from '../../ui/header/footer-button.component';
import { PopupHeaderComponent } from '../../ui/header/popup-header.component';
import { reply } from '../../ui/overlay/reply';
import { type AttendeeKind, type Person, type RemovedAttendee, withoutChosen } from './attending';
import { PeopleFieldComponent } from './people-field.component';
import { SelectContactsPopup } from './select-contacts.popup';
import { SelectUsersPopup } from './select-users.popup';
import { type MeetingChanges, VisitMeetingService } from './visit-meeting.service';

const FIRST_START = '7:00';
/**
 * As long as one of these is the start, the offered times begin with it; any other start makes
 * them begin at 8:00.
 */
const EARLY_STARTS = [FIRST_START, '7:30'];
const USUAL_FIRST_START = '8:00';

/** Subject, time and attendees of a visit's meeting. Nothing is written before OK. */
@Component({
  selector: 'add-attendees-popup',
  imports: [
    FooterButtonComponent,
    IonContent,
    IonInput,
    IonItem,
    IonList,
    PeopleFieldComponent,
    PopupHeaderComponent,
    TimeRangeFieldComponent,
    TranslatePipe,
  ],
  templateUrl: './add-attendees.popup.html',
})
export class AddAttendeesPopup extends BasePage implements OnInit {
  readonly reply = reply<{ refresh: boolean }>(() => [
    ...[this.subject(), this.body(), this.startTime(), this.endTime()],
    ...[this.selectedUsers(), this.selectedContacts()],
  ]);
  readonly calendarEventUuid = input.required<string>();
  readonly accountId = input.required<number>();
  /** Asked right before anything is stored. */
  readonly mayWrite = input<() => Promise<boolean>>(async () => true);

  readonly calendarEvent = signal<CalendarEvent | null>(null);
  readonly subject = signal('');
  readonly body = signal('');
  readonly startTime = signal(FIRST_START);
  readonly endTime = signal(endAfter(FIRST_START, ''));
  readonly selectedUsers = signal<Person[]>([]);
  readonly selectedContacts = signal<Person[]>([]);
  /** Early starts are offered only as long as none later was chosen. */
  readonly timeArray = computed(() =>
    halfHours(EARLY_STARTS.includes(this.startTime()) ? this.startTime() : USUAL_FIRST_START),
  );

  private readonly meetings = inject(VisitMeetingService);
  /**
   * People taken out since opening. It may name somebody who was never stored, such as a user
   * added and removed again before saving.
   */
  private removeAttendeesList: RemovedAttendee[] = [];

  async ngOnInit(): Promise<void> {
    const event = await this.meetings.findEvent(this.calendarEventUuid());
    // Without an event or its visit, calendarEvent stays null and save does nothing.
    if (!event?.eventable_uuid) return;
    const { users, contacts } = await this.meetings.loadAttendees(event.eventable_uuid);
    this.selectedUsers.set(users);
    this.selectedContacts.set(contacts);
    this.subject.set(event.subject ?? '');
    this.body.set(event.body ?? '');
    this.fillTimeEntries(event);
    this.calendarEvent.set(event);
  }

  openSelectContacts(): Promise<void> {
    // Those already in the list are passed along so that the picker can leave them out and nobody
    // is added twice.
    const props = { accountId: this.accountId(), alreadySelected: this.selectedContacts().map(({ id }) => id) };
    return this.onListItemSelect<{ users: Contact[] }>(SelectContactsPopup, props, {}, ({ users }) =>
      this.addAttendees(
        'contact',
        users.map(contact => ({ id: contact.id!, name: contact.full_name })),
      ),
    );
  }

  openSelectUsers(): Promise<void> {
    const props = { alreadySelected: this.selectedUsers().map(({ id }) => id) };
    return this.onListItemSelect<{ users: User[] }>(SelectUsersPopup, props, {}, ({ users }) =>
      this.addAttendees(
        'user',
        users.map(user => ({ id: user.id!, name: user.fullname })),
      ),
    );
  }

  addAttendees(kind: AttendeeKind, chosen: Person[]): void {
    this.listOf(kind).update(people => [...people, ...chosen]);
    // Somebody removed and then chosen again must leave the removal list, or saving would delete
    // an attendee who is still shown.
    this.removeAttendeesList = withoutChosen(this.removeAttendeesList, kind, chosen);
  }

  removeAttendee(position: number, kind: AttendeeKind): void {
    // Read the id before the splice; afterwards the position belongs to the next person or to
    // nobody.
    const { id } = this.listOf(kind)()[position];
    this.listOf(kind).update(people => people.toSpliced(position, 1));
    this.removeAttendeesList.push({ kind, id });
  }

  async save(): Promise<void> {
    const event = this.calendarEvent();
    if (!event) return;
    await this.perform(async () => {
      // A refusal closes the popup with refresh false, and nothing has been written by then.
      if (!(await this.mayWrite()())) return await this.reply.answer({ refresh: false });
      // The fields hold times of day only, so the day comes from the event; an event without a
      // start yields null for both times.
      const day = event.start ? eventDay(event.start, event.end) : null;
      const at = (time: string) => day && localToUtc(getDateInTime(day, time));
      // The end is checked against the start once more, since the two fields can be changed
      // independently.
      const times = { start: at(this.startTime()), end: at(endAfter(this.startTime(), this.endTime())) };
      // Compared with the event as loaded: a text the user left alone is not sent and cannot
      // overwrite a newer one.
      const texts = changedByUser<MeetingChanges>({ subject: this.subject(), body: this.body() }, event);
      // A sync may have brought another time meanwhile. Start and end belong together.
      const isMoved = Object.keys(changedByUser<MeetingChanges>(times, event)).length > 0;
      // If only the end moved from 10:15 to 11:00, the unchanged start is written too, so the
      // stored pair always comes from one source.
      const changes = isMoved ? { ...texts, ...times } : texts;
      const attending = { users: this.selectedUsers(), contacts: this.selectedContacts() };
      await this.meetings.save(event, changes, attending, this.removeAttendeesList);
      await this.reply.answer({ refresh: true });
    }, 'visit-attendees');
  }

  private fillTimeEntries({ start, end }: CalendarEvent): void {
    if (!start) return;
    // An all-day event has no usable time of day and falls back to the first start: midnight to
    // midnight is shown as 7:00 to 8:00.
    const times = eventTimes({ start, end }, FIRST_START);
    this.startTime.set(times.start);
    this.endTime.set(endAfter(times.start, times.end));
  }

  private listOf(kind: AttendeeKind) {
    // Returns the signal itself, not its value, so callers can both read and update the right
    // list.
    return kind === 'user' ? this.selectedUsers : this.selectedContacts;
  }
}
