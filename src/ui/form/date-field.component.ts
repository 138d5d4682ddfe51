import { Component, computed, inject, input, output } from '@angular/core';
import { DateFormatPipe } from '../pipes/date-format.pipe';
import { WheelFieldComponent } from './wheel-field.component';

/** A local day, "YYYY-MM-DD": `<app-date-field [label]="text" [(value)]="startDate" [min]="today" />`. */
@Component({
  selector: 'app-date-field',
  imports: [WheelFieldComponent],
  template: `
    <app-wheel-field
      presentation="date"
      [label]="label()"
      [text]="text()"
      [min]="min()"
      [max]="max()"
      [value]="value()?.slice(0, 10) || undefined"
      (picked)="valueChange.emit($event.slice(0, 10))"
    />
  `,
})
export class DateFieldComponent {
  readonly label = input.required<string>();
  readonly value = input<string | null>();
  readonly valueChange = output<string>();
  readonly min = input<string>();
  readonly max = input('2100-01-01');
  /** Such as "LL", as the user's language writes it. */
  readonly format = input<string>();

  private readonly dates = inject(DateFormatPipe);
  protected readonly text = computed(() => {
    const day = this.value()?.slice(0, 10) ?? '';
    const format = this.format();
    return day && format ? this.dates.transform(day, format) : day;
  });
}
