/*
 * Draws one plan as two lines beside an icon: title and day above, the projected text and the
 * approval status below. The day is the date input if one is given, otherwise the day of
 * updated_at. Only an absent date falls back; an empty text is shown as it is.
 */
import { Component, input } from '@angular/core';
import { IonIcon } from '@ionic/angular';
import { calendarOutline } from 'ionicons/icons';
import type { VisitPlan } from '../../data/entities/visits';
import { DateFormatPipe } from '../../ui/pipes/date-format.pipe';
import { PlanStatusComponent } from './plan-status.component';

/** A plan in a list: `<app-plan-row [plan]="plan" [title]="plan.name">Visits: 12</app-plan-row>`. */
@Component({
  selector: 'app-plan-row',
  imports: [DateFormatPipe, IonIcon, PlanStatusComponent],
  template: `
    <ion-icon [icon]="icon" aria-hidden="true" />
    <div class="line">
      <strong>{{ title() }}</strong>
      <span class="date">{{ date() ?? (plan().updated_at | dateFormat: 'YYYY-MM-DD' : true) }}</span>
    </div>
    <div class="line below">
      <span><ng-content /></span>
      <app-plan-status [plan]="plan()" />
    </div>
  `,
  styles: `
    :host {
      display: grid;
      flex: 1;
      grid-template-columns: auto minmax(0, 1fr);
      gap: var(--app-space-1) var(--app-space-3);
      align-items: center;
      min-width: 0;
      padding: var(--app-space-3) 0;
    }

    :host > ion-icon {
      grid-row: span 2;
      color: var(--ion-color-primary);
      font-size: 1.75rem;
    }

    .line {
      display: flex;
      flex-wrap: wrap;
      justify-content: space-between;
      gap: var(--app-space-1) var(--app-space-3);
    }

    strong {
      overflow: hidden;
      font-size: var(--app-text-heading);
      font-weight: 600;
      text-overflow: ellipsis;
    }

    .date,
    .below {
      color: var(--app-text-muted);
      font-size: var(--app-text-small);
    }

    .date {
      align-self: center;
      font-variant-numeric: tabular-nums;
    }

    app-plan-status {
      color: var(--ion-text-color);
    }
  `,
})
export class PlanRowComponent {
  /**
   * Just the fields the row reads: two for the approval status and updated_at for the day. A
   * caller can therefore pass a partial plan.
   */
  readonly plan = input.required<Pick<VisitPlan, 'approval_status_id' | 'request_approval' | 'updated_at'>>();
  /**
   * Has to be bound, but may be null for a plan without a name; the title is then blank.
   */
  readonly title = input.required<string | null>();
  /** In place of the day of the last change. */
  readonly date = input<string>();
  /**
   * Holds the drawing itself rather than a name, so the icon need not be registered first. It is a
   * field because a template sees members of its class, not imports.
   */
  readonly icon = calendarOutline;
}
