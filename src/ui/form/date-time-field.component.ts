import { Component, input, output } from '@angular/core';
import dayjs from 'dayjs';
import { DateFormatPipe } from '../pipes/date-format.pipe';
import { WheelFieldComponent } from './wheel-field.component';

/** Date and time as ISO text with the device's offset, so that it names one moment wherever it is read. */
@Component({
  selector: 'app-date-time-field',
  imports: [DateFormatPipe, WheelFieldComponent],
  template: `
    <app-wheel-field
      presentation="date-time"
      [label]="label()"
      [text]="value() ? (value() | dateFormat: format()) : ''"
      [max]="max()"
      [value]="value()?.slice(0, 19)"
      (picked)="onPick($event)"
    />
  `,
})
export class DateTimeFieldComponent {
  readonly label = input.required<string>();
  readonly value = input<string | null>();
  /** How the row shows the time; the wheels always set both. */
  readonly format = input('YYYY-MM-DD HH:mm');
  readonly max = input('2100-01-01');
  readonly valueChange = output<string>();

  onPick(value: string): void {
    this.valueChange.emit(dayjs(value).format());
  }
}
