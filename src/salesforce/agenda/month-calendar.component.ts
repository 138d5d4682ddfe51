/*
 * Wraps FullCalendar as a month grid that follows `day` and `locale` and reports a tapped day
 * through `dayPick`. The calendar draws its own header nowhere, so moving to another month is up
 * to the parent, which sets `day`. View encapsulation is off because FullCalendar creates the
 * cells itself, and scoped styles would not reach them.
 */
import { Component, computed, effect, inject, input, output, viewChild, ViewEncapsulation } from '@angular/core';
import { type CalendarOptions, FullCalendarComponent, FullCalendarModule } from '@fullcalendar/angular';
import dayGridPlugin from '@fullcalendar/angular/daygrid';
import portuguese from 'fullcalendar/locales/pt-br';
import dayjs from 'dayjs';
import { DATE_FORMAT } from '../../core/dates';
import { DateFormatPipe } from '../../ui/pipes/date-format.pipe';
import type { MonthEvent } from './agenda-visits';

/** The month around `day`. A tap picks a day. */
@Component({
  selector: 'month-calendar',
  imports: [FullCalendarModule],
  template: `<full-calendar [options]="options()" [events]="events()" />`,
  styleUrls: ['../../../node_modules/fullcalendar/skeleton.css', './month-calendar.component.css'],
  encapsulation: ViewEncapsulation.None,
})
export class MonthCalendarComponent {
  readonly day = input.required<string>();
  readonly locale = input.required<string>();
  /**
   * `eventOrder` below names the property `place`, so that value decides the order of events
   * within a day.
   */
  readonly events = input.required<MonthEvent[]>();
  readonly dayPick = output<string>();

  private readonly dates = inject(DateFormatPipe);

  /**
   * Computed anew when `day` or `locale` changes. Weeks begin on Sunday in either language,
   * because `firstDay` is set to 0 explicitly.
   */
  readonly options = computed<CalendarOptions>(() => ({
    plugins: [dayGridPlugin],
    initialView: 'dayGridMonth',
    initialDate: this.day(),
    fixedWeekCount: false,
    headerToolbar: false,
    height: 'auto',
    firstDay: 0,
    locales: [portuguese],
    locale: this.locale(),
    eventOrder: 'place',
    eventInteractive: false,
    navLinks: true,
    navLinkHint: (_text, date) => this.dates.transform(date, 'dddd, D MMMM'),
    // FullCalendar hands over a Date; it leaves here as text in `DATE_FORMAT`, taken from the
    // local day.
    navLinkDayClick: date => this.dayPick.emit(dayjs(date).format(DATE_FORMAT)),
    dayHeaderFormat: { weekday: 'short' },
    dayHeaderAlign: 'center',
    dayNarrowWidth: 0,
    dayCellClass: 'month-day',
    dayHeaderClass: 'month-weekday',
    // The blanks inside the quotes keep the class names apart, as in 'month-number today other'.
    dayCellTopClass: ({ isToday, isOther }) => `month-number${isToday ? ' today' : ''}${isOther ? ' other' : ''}`,
  }));

  private readonly calendar = viewChild.required(FullCalendarComponent);

  constructor() {
    // FullCalendar reads `initialDate` when it is created, so a later change of `day` needs this
    // call to move the grid. While there is no API yet, nothing happens.
    effect(() => this.calendar().getApi()?.gotoDate(this.day()));
  }
}
