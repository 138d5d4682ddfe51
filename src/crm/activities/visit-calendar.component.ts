import { Component, computed, effect, input, output, untracked, viewChild, ViewEncapsulation } from '@angular/core';
import { type CalendarOptions, FullCalendarComponent, FullCalendarModule } from '@fullcalendar/angular';
import interactionPlugin from '@fullcalendar/angular/interaction';
import timeGridPlugin from '@fullcalendar/angular/timegrid';
import dayjs from 'dayjs';
import { type CalendarVisit, shownHours } from './calendar-visits';

const TABLET = 768;
const VIEWS = { week: 'timeGridWeek', day: 'timeGridDay' };

/** The visits of a week or day by the hour. */
@Component({
  selector: 'app-visit-calendar',
  imports: [FullCalendarModule],
  template: `<full-calendar [options]="options()" [events]="events()" />`,
  styleUrls: ['../../../node_modules/fullcalendar/skeleton.css', './visit-calendar.component.css'],
  encapsulation: ViewEncapsulation.None,
})
export class VisitCalendarComponent {
  readonly mode = input.required<keyof typeof VIEWS>();
  /** "YYYY-MM-DD" */
  readonly day = input.required<string>();
  readonly visits = input.required<CalendarVisit[]>();
  readonly hourPick = output<string>();
  readonly visitPick = output<CalendarVisit>();
  /** Visits of one time, too many to show. */
  readonly visitsPick = output<CalendarVisit[]>();

  readonly events = computed(() =>
    this.visits()
      .filter(({ allDay }) => !allDay)
      .map(visit => ({ title: visit.title, start: visit.startTime, end: visit.endTime, visit })),
  );

  private readonly hours = computed(() => shownHours(this.mode(), this.day(), this.visits()));

  readonly options = computed<CalendarOptions>(() => ({
    plugins: [timeGridPlugin, interactionPlugin],
    // The calendar itself is told of later changes.
    initialView: VIEWS[untracked(this.mode)],
    initialDate: untracked(this.day),
    headerToolbar: false,
    height: 'auto',
    firstDay: 1,
    locale: 'en-US',
    dayHeaderContent: ({ date }) => dayjs(date).locale('en').format('ddd\nD'),
    dayHeaderAlign: 'center',
    dayHeaderInnerClass: 'day-name',
    allDaySlot: false,
    slotMinTime: untracked(this.hours)[0],
    slotMaxTime: untracked(this.hours)[1],
    slotDuration: '01:00',
    slotMinHeight: 48,
    slotHeaderClass: 'hour',
    slotHeaderInnerClass: 'hour-name',
    slotLaneClass: 'hour',
    dayLaneClass: 'lane',
    nowIndicator: true,
    displayEventTime: false,
    columnEventClass: 'visit',
    columnEventInnerClass: 'visit-title',
    eventMinHeight: 24,
    slotEventOverlap: false,
    // More side by side could neither be read nor tapped: they are asked for by their number.
    views: { timeGridWeek: { eventMaxStack: window.innerWidth < TABLET ? 1 : 2 }, timeGridDay: { eventMaxStack: 3 } },
    moreLinkClass: 'more-visits',
    moreLinkInnerClass: 'more-number',
    moreLinkClick: ({ allSegs, view }) => {
      this.visitsPick.emit(allSegs.map(({ event }) => event.extendedProps['visit'] as CalendarVisit));
      return view.type;
    },
    dateClick: ({ date }) => this.hourPick.emit(dayjs(date).format()),
    eventClick: ({ event }) => this.visitPick.emit(event.extendedProps['visit'] as CalendarVisit),
  }));

  private readonly calendar = viewChild.required(FullCalendarComponent);

  constructor() {
    effect(() => {
      const [view, day] = [VIEWS[this.mode()], this.day()];
      this.calendar().getApi()?.changeView(view, day);
    });
    effect(() => {
      const [slotMinTime, slotMaxTime] = this.hours();
      const api = this.calendar().getApi();
      api?.setOption('slotMinTime', slotMinTime);
      api?.setOption('slotMaxTime', slotMaxTime);
    });
  }
}
