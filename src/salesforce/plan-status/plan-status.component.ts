/*
 * Draws the approval of a plan as a coloured icon with its translated word, leaving the choice of
 * both to `planState`.
 */
import { Component, computed, input } from '@angular/core';
import { IonIcon } from '@ionic/angular';
import { TranslatePipe } from '@ngx-translate/core';
import type { VisitPlan } from '../../data/entities/visits';
import { planState } from './plan-state';

/** A plan's approval by icon and word: `<app-plan-status [plan]="plan" />`. */
@Component({
  selector: 'app-plan-status',
  imports: [IonIcon, TranslatePipe],
  template: `
    @if (state(); as state) {
      <ion-icon [icon]="state.icon" [style.color]="state.color" aria-hidden="true" /> {{ state.text | translate }}
    }
  `,
  styles: `
    :host {
      display: inline-flex;
      align-items: center;
      gap: var(--app-space-1);
      font-size: var(--app-text-small);
      font-weight: 600;
      white-space: nowrap;
    }

    ion-icon {
      flex: none;
      font-size: 1.25rem;
    }
  `,
})
export class PlanStatusComponent {
  readonly plan = input.required<Pick<VisitPlan, 'approval_status_id' | 'request_approval'>>();
  /**
   * Null for an unknown or absent status, and the template then draws nothing. It is worked out
   * again when the input receives another plan object, not when a field of the same object is
   * changed.
   */
  readonly state = computed(() => planState(this.plan()));
}
