import { Component, input, output } from '@angular/core';
import { EventTimeComponent } from './event-time.component';
import { SubTypeIconComponent } from './sub-type-icon.component';
import { VisitStatusComponent } from './visit-status.component';

interface ShownVisit {
  status_id: number | null;
  calendar_event_start?: string | null;
  calendar_event_end?: string | null;
}

/** A visit in a list: what is marked `name`, its status and time, then further lines. Without a store it cannot be opened. */
@Component({
  selector: 'app-visit-card',
  imports: [EventTimeComponent, SubTypeIconComponent, VisitStatusComponent],
  template: `
    <button type="button" [class.next]="isNext()" [disabled]="!hasStore()" (click)="press.emit()">
      <app-sub-type-icon [icon]="icon()" />
      <span class="text">
        <span class="title"><ng-content select=".name" /></span>
        <span class="state">
          @if (hasStore()) {
            <app-visit-status [status]="visit().status_id" />
          }
          <app-event-time [start]="visit().calendar_event_start" [end]="visit().calendar_event_end" />
        </span>
        <ng-content />
      </span>
    </button>
  `,
  styleUrl: './visit-card.component.css',
})
export class VisitCardComponent {
  readonly visit = input.required<ShownVisit>();
  readonly icon = input.required<string>();
  readonly hasStore = input.required<boolean>();
  /** Stands out as what to do next. */
  readonly isNext = input(false);
  readonly press = output();
}
