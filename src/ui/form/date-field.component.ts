import { Component, input, model } from '@angular/core';
import { WheelFieldComponent } from './wheel-field.component';

/** A local day, "YYYY-MM-DD": `<app-date-field [label]="text" [(value)]="startDate" [min]="today" />`. */
@Component({
  selector: 'app-date-field',
  imports: [WheelFieldComponent],
  template: `
    <app-wheel-field
      presentation="date"
      [label]="label()"
      [text]="value()"
      [min]="min()"
      [max]="max()"
      [value]="value() || undefined"
      (picked)="value.set($event.slice(0, 10))"
    />
  `,
})
export class DateFieldComponent {
  readonly label = input.required<string>();
  readonly value = model.required<string>();
  readonly min = input<string>();
  readonly max = input('2100-01-01');
}
