import { Component, computed, input, output } from '@angular/core';
import { localToday } from '../../core/dates';
import { DateFormatPipe } from '../pipes/date-format.pipe';
import { monthDays, weekdayNames } from './month';

export interface DayMark {
  /** Classes of the day's number. */
  style?: string;
  /** Lines below it. */
  entries?: { title: string; style: string }[];
}

/** The month around `day`. A tap picks a day. */
@Component({
  selector: 'app-month-grid',
  imports: [DateFormatPipe],
  templateUrl: './month-grid.component.html',
  styleUrl: './month-grid.component.css',
})
export class MonthGridComponent {
  /** "YYYY-MM-DD", as are the keys of `marks`. */
  readonly day = input.required<string>();
  readonly marks = input.required<ReadonlyMap<string, DayMark>>();
  readonly locale = input('en-US');
  /** 0 for Sunday. */
  readonly firstDay = input(0);
  readonly dayPick = output<string>();

  readonly weekdays = computed(() => weekdayNames(this.locale(), this.firstDay()));
  readonly days = computed(() => {
    const today = localToday();
    return monthDays(this.day(), this.firstDay()).map(day => {
      const { style = '', entries = [] } = this.marks().get(day.date) ?? {};
      const states = `${day.isOther ? ' other' : ''}${day.date === today ? ' today' : ''}`;
      return { ...day, entries, style: `number ${style}${states}` };
    });
  });
}
