/*
 * Shows the attendees of a visit as one list and lets the user add or remove them. The component
 * keeps no list of its own: the people are derived from the visit input, and after a change it
 * merely emits an event. The parent then has to pass in a fresh visit, or the old list stays on
 * screen. Removal asks the user first and the parent's write check second, while adding leaves
 * that check to the popup.
 */
import { Component, computed, inject, input, output } from '@angular/core';
import { IonButton, IonIcon } from '@ionic/angular';
import { TranslatePipe } from '@ngx-translate/core';
import { addCircleOutline, closeCircleOutline } from 'ionicons/icons';
import { Translator } from '../../core/translator';
import type { Attendee } from '../../data/entities/visits';
import { UtilityService } from '../../ui/feedback/utility.service';
import { Overlays } from '../../ui/overlay/overlays.service';
import { AddAttendeesPopup } from '../../visits/attendees/add-attendees.popup';
import { VisitMeetingService } from '../../visits/attendees/visit-meeting.service';
import type { ContactAttendee, UserAttendee } from './visit-detail.service';

/**
 * The ids may be null in this type, but openAddAttendees counts on both being set.
 */
export interface AttendedVisit {
  calendar_event_uuid: string | null;
  account_id: number | null;
  user_attendees: UserAttendee[];
  contact_attendees: ContactAttendee[];
}

/**
 * Common prefix of the header and message keys that confirm looks up.
 */
const REMOVE = 'visitPlanningQuenta.message.dialog.removeAttendee';

/** Who takes part in the visit, colleagues first. */
@Component({
  selector: 'app-visit-attendees',
  imports: [IonButton, IonIcon, TranslatePipe],
  templateUrl: './visit-attendees.component.html',
  styleUrl: './visit-attendees.component.css',
})
export class VisitAttendeesComponent {
  readonly visit = input.required<AttendedVisit>();
  readonly editable = input(false);
  /** Whether to ask before somebody is taken out. */
  readonly asks = input(true);
  /** Asked right before anything is stored. */
  readonly mayWrite = input<() => Promise<boolean>>(async () => true);
  readonly changed = output();
  /**
   * Colleagues and contacts carry their names in different columns, so both are brought to one
   * shape here. The attendee itself stays attached because removeAttendee needs it.
   */
  readonly people = computed(() => [
    ...this.visit().user_attendees.map(attendee => ({ attendee, name: attendee.user_fullname })),
    ...this.visit().contact_attendees.map(attendee => ({ attendee, name: attendee.contact_full_name })),
  ]);
  readonly icons = { addCircleOutline, closeCircleOutline };

  private readonly meetings = inject(VisitMeetingService);
  private readonly utility = inject(UtilityService);
  private readonly translator = inject(Translator);
  private readonly overlays = inject(Overlays);

  async openAddAttendees(): Promise<void> {
    const { calendar_event_uuid, account_id } = this.visit();
    // mayWrite() only reads the input, so the popup receives the check itself, not its result, and
    // can run it when it is about to store.
    const inputs = { calendarEventUuid: calendar_event_uuid!, accountId: account_id!, mayWrite: this.mayWrite() };
    const answer = await this.overlays.open(AddAttendeesPopup, inputs);
    // The answer may be missing when the popup is closed, and then nothing is emitted.
    if (answer?.refresh) this.changed.emit();
  }

  async removeAttendee(attendee: Attendee): Promise<void> {
    if (this.asks() && !(await this.confirm())) return;
    // The first call reads the input, the second runs the check. It comes after the question, so a
    // user who declines never triggers it.
    if (!(await this.mayWrite()())) return;
    await this.meetings.removeAttendee(attendee);
    this.changed.emit();
  }

  private async confirm(): Promise<boolean> {
    const keys = [`${REMOVE}.header`, `${REMOVE}.message`, 'buttons.cancel', 'buttons.ok'];
    // Promise.all keeps the order of the keys, so the names on the left must follow it: cancel is
    // third and becomes `no`, ok is fourth and becomes `yes`.
    const [title, message, no, yes] = await Promise.all(keys.map(key => this.translator.translate(key)));
    return this.utility.ask({ title, message, buttons: { no, yes }, isDangerous: true });
  }
}
