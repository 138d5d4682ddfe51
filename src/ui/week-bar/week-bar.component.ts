import { Component, computed, input, model } from '@angular/core';
import { IonIcon } from '@ionic/angular';
import { TranslatePipe } from '@ngx-translate/core';
import { chevronBack, chevronForward } from 'ionicons/icons';
import { DateFormatPipe } from '../pipes/date-format.pipe';
import { dayInOtherWeek, type FirstDay, weekDays } from './week';

/**
 * The week around the selected day, with arrows to the weeks beside it:
 * `<app-week-bar [day]="day()" (dayChange)="changeDay($event)" [min]="first" [max]="last" />`.
 * Days are local ones, "YYYY-MM-DD".
 */
@Component({
  selector: 'app-week-bar',
  imports: [DateFormatPipe, IonIcon, TranslatePipe],
  templateUrl: './week-bar.component.html',
  styleUrl: './week-bar.component.css',
})
export class WeekBarComponent {
  readonly day = model.required<string>();
  readonly min = input<string>();
  readonly max = input<string>();
  readonly firstDay = input<FirstDay>('sunday');

  readonly weekDays = computed(() => weekDays(this.day(), this.range(), this.firstDay()));
  readonly dayBack = computed(() => dayInOtherWeek(this.day(), -1, this.range(), this.firstDay()));
  readonly dayForward = computed(() => dayInOtherWeek(this.day(), 1, this.range(), this.firstDay()));
  readonly icons = { back: chevronBack, forward: chevronForward };
  private readonly range = computed(() => ({ min: this.min(), max: this.max() }));

  select(day: string | null): void {
    if (day) this.day.set(day);
  }
}
