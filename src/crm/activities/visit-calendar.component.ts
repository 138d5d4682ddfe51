import {
  Component,
  computed,
  effect,
  inject,
  input,
  output,
  untracked,
  viewChild,
  ViewEncapsulation,
} from '@angular/core';
import { type CalendarOptions, FullCalendarComponent, FullCalendarModule } from '@fullcalendar/angular';
import dayGridPlugin from '@fullcalendar/angular/daygrid';
import interactionPlugin from '@fullcalendar/angular/interaction';
import timeGridPlugin from '@fullcalendar/angular/timegrid';
import dayjs from 'dayjs';
import { DATE_FORMAT } from '../../core/dates';
import { DateFormatPipe } from '../../ui/pipes/date-format.pipe';
import { type CalendarMode, type CalendarVisit, dayOf } from './calendar-visits';

const VIEWS: Record<CalendarMode, string> = { month: 'dayGridMonth', week: 'timeGridWeek', day: 'timeGridDay' };

const textOf = (day: Date): string => dayjs(day).format(DATE_FORMAT);

/** The month marks the days that have visits; the week and the day show them by the hour. */
@Component({
  selector: 'app-visit-calendar',
  imports: [FullCalendarModule],
  template: `<full-calendar [options]="options()" [events]="events()" />`,
  styleUrls: ['../../../node_modules/fullcalendar/skeleton.css', './visit-calendar.component.css'],
  encapsulation: ViewEncapsulation.None,
})
export class VisitCalendarComponent {
  readonly mode = input.required<CalendarMode>();
  /** "YYYY-MM-DD", as is `selected`. */
  readonly day = input.required<string>();
  readonly selected = input.required<string>();
  readonly visits = input.required<CalendarVisit[]>();
  readonly dayPick = output<string>();
  readonly hourPick = output<string>();
  readonly visitPick = output<CalendarVisit>();

  private readonly dates = inject(DateFormatPipe);
  private readonly busyDays = computed(() => new Set(this.visits().map(dayOf)));

  readonly events = computed(() =>
    this.mode() === 'month'
      ? []
      : this.visits()
          .filter(({ allDay }) => !allDay)
          .map(visit => ({ title: visit.title, start: visit.startTime, end: visit.endTime, visit })),
  );

  readonly options = computed<CalendarOptions>(() => {
    const [selected, busy] = [this.selected(), this.busyDays()];
    return {
      plugins: [dayGridPlugin, timeGridPlugin, interactionPlugin],
      initialView: VIEWS.month,
      initialDate: untracked(this.day),
      headerToolbar: false,
      height: 'auto',
      firstDay: 1,
      locale: 'en-US',
      // A month heads its columns with weekdays of no zone, the other views with days of the device's.
      dayHeaderContent: ({ date }) =>
        this.mode() === 'month' ? dayjs.utc(date).locale('en').format('ddd') : dayjs(date).locale('en').format('ddd D'),
      dayHeaderAlign: 'center',
      dayHeaderInnerClass: 'day-name',
      // Months
      fixedWeekCount: false,
      navLinks: this.mode() === 'month',
      navLinkHint: (_text, date) => this.dates.transform(date, 'dddd, D MMMM'),
      navLinkDayClick: date => this.dayPick.emit(textOf(date)),
      dayCellClass: 'day',
      dayCellTopClass: ({ date, isToday, isOther }) => {
        const day = textOf(date);
        const states = { today: isToday, other: isOther, busy: busy.has(day), selected: day === selected };
        return ['number', ...Object.entries(states).flatMap(([name, is]) => (is ? name : []))].join(' ');
      },
      // Weeks and days
      allDaySlot: false,
      slotMinTime: '08:00',
      slotMaxTime: '18:00',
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
      dateClick: ({ date, view }) => view.type !== VIEWS.month && this.hourPick.emit(dayjs(date).format()),
      eventClick: ({ event }) => this.visitPick.emit(event.extendedProps['visit'] as CalendarVisit),
    };
  });

  private readonly calendar = viewChild.required(FullCalendarComponent);

  constructor() {
    effect(() => {
      const [view, day] = [VIEWS[this.mode()], this.day()];
      this.calendar().getApi()?.changeView(view, day);
    });
  }
}
