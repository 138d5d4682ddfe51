/*
 * Lets the user choose a new day and time range for one calendar event, then stores it on the
 * device through the job queue. On init the event is loaded and its local day and times fill three
 * signals, which the form fields write back to. Saving reads those signals, converts them to UTC,
 * updates the row and only then answers the opener. If no event was found, nothing is written and
 * the answer says that no refresh is needed.
 */
import { Component, inject, input, type OnInit, signal } from '@angular/core';
import { IonList } from '@ionic/angular';
import { TranslatePipe } from '@ngx-translate/core';
import { later, localToUtc, localToday } from '../../core/dates';
import { oneAtATime } from '../../core/one-at-a-time';
import { eventDay } from '../../core/event-day';
import type { CalendarEvent } from '../../data/entities/visits';
import { CalendarEventService } from '../../services/visits/calendar-event.service';
import { JobQueueService } from '../../sync/job-queue/job-queue.service';
import { UtilityService } from '../../ui/feedback/utility.service';
import { DateFieldComponent } from '../../ui/form/date-field.component';
import { endAfter, eventTimes, getDateInTime, halfHours } from '../../ui/form/half-hours';
import { TimeRangeFieldComponent } from '../../ui/form/time-range-field.component';
import { FooterButtonComponent } from '../../ui/header/footer-button.component';
import { PopupHeaderComponent } from '../../ui/header/popup-header.component';
import { reply } from '../../ui/overlay/reply';

/**
 * Start time in the untouched form, and the fallback handed to eventTimes, as for an all-day
 * event.
 */
const USUAL_START = '9:00';

/** Moves a visit to another day and time. */
@Component({
  selector: 'reschedule',
  imports: [
    DateFieldComponent,
    FooterButtonComponent,
    IonList,
    PopupHeaderComponent,
    TimeRangeFieldComponent,
    TranslatePipe,
  ],
  template: `
    <app-popup-header [title]="'visitDetail.reschedule' | translate" (closed)="reply.close()" />
    <ion-list>
      <app-date-field [label]="'addAttendeesQUENTA.startDate' | translate" [min]="currentDate" [(value)]="startDate" />
      <app-time-range-field [times]="timeArray" [(start)]="startTime" [(end)]="endTime" />
    </ion-list>
    <app-footer-button [text]="'buttons.save' | translate" (press)="save()" />
  `,
})
export class RescheduleModal implements OnInit {
  readonly calendarEventUuid = input.required<string>();
  readonly reply = reply<{ refresh: boolean }>(() => [this.startDate(), this.startTime(), this.endTime()]);
  /**
   * Read once when the modal is created, so the date field's minimum, the first start date and the
   * floor for missed visits agree. It must stay above startDate, whose initializer reads it.
   */
  readonly currentDate = localToday();
  readonly timeArray = halfHours('8:30');
  readonly startDate = signal(this.currentDate);
  readonly startTime = signal(USUAL_START);
  readonly endTime = signal('');

  private readonly events = inject(CalendarEventService);
  private readonly jobQueue = inject(JobQueueService);
  private readonly utility = inject(UtilityService);
  /**
   * Stays null until ngOnInit has found the event; save takes null to mean that there is nothing
   * to store.
   */
  private calendarEvent: CalendarEvent | null = null;

  async ngOnInit(): Promise<void> {
    const event = await this.events.findOneLocalP({ uuid: this.calendarEventUuid() });
    this.calendarEvent = event;
    // An event without a start leaves the form at today and 9:00. It has already been kept above,
    // so it can still be saved with a time.
    if (!event?.start) return;
    const { start, end } = eventTimes({ start: event.start, end: event.end }, USUAL_START);
    // A visit that was missed is not made up for in the past.
    this.startDate.set(later(eventDay(event.start, event.end), this.currentDate));
    this.startTime.set(start);
    // An empty end stays empty here; store works out the final one.
    this.endTime.set(end && endAfter(start, end));
  }

  /**
   * The write is awaited before the answer, so an opener that reloads on refresh reads the new
   * times. If the write fails, no answer is given.
   */
  readonly save = oneAtATime(async () => {
    if (this.calendarEvent) await this.store(this.calendarEvent.uuid);
    await this.reply.answer({ refresh: !!this.calendarEvent });
  });

  private async store(uuid: string): Promise<void> {
    // The end goes through endAfter again because the user may have changed either time since
    // init. An all-day event on 2024-05-03 left at 9:00 is stored as 09:00 to 10:00 local time.
    const [day, start, end] = [this.startDate(), this.startTime(), endAfter(this.startTime(), this.endTime())];
    // Only the two times are passed, so other columns such as the subject keep their values.
    await this.jobQueue.update(this.events, uuid, {
      start: localToUtc(getDateInTime(day, start)),
      end: localToUtc(getDateInTime(day, end)),
    });
    // Reached only after the update has succeeded.
    this.utility.presentI18nToast('visitDetail.message.info.successfulReschedule', 'success');
  }
}
