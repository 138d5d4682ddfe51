/*
 * Recomputes the icon and word through planState when the plan input changes, and passes null on
 * to the label for a status that planState does not know.
 */
import { Component, computed, input } from '@angular/core';
import type { VisitPlan } from '../../data/entities/visits';
import { StateLabelComponent } from '../../ui/state/state-label.component';
import { planState } from './plan-state';

/** A plan's approval by icon and word: `<app-plan-status [plan]="plan" />`. */
@Component({
  selector: 'app-plan-status',
  imports: [StateLabelComponent],
  template: '<app-state-label [state]="state()" />',
})
export class PlanStatusComponent {
  readonly plan = input.required<Pick<VisitPlan, 'approval_status_id' | 'request_approval'>>();
  readonly state = computed(() => planState(this.plan()));
}
