import { Component, computed, input } from '@angular/core';
import { TranslatePipe } from '@ngx-translate/core';
import { eventTime } from './event-time';

/** "09:30" or "All day": `<app-event-time [start]="visit.calendar_event_start" [end]="visit.calendar_event_end" />`. */
@Component({
  selector: 'app-event-time',
  imports: [TranslatePipe],
  template: `{{ time() || ('agenda.allDay' | translate) }}`,
  styles: ':host { font-variant-numeric: tabular-nums; white-space: nowrap; }',
})
export class EventTimeComponent {
  readonly start = input.required<string | null | undefined>();
  readonly end = input.required<string | null | undefined>();
  readonly time = computed(() => eventTime(this.start(), this.end()));
}
