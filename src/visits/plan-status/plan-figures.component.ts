/*
 * Lays out the figures of a visit plan as pairs of label and value in a grid that takes as many
 * columns as fit. The rows are computed from the plan, and the template translates their labels,
 * so a new figure needs an entry in rows and a field in PlanFigures.
 */
import { Component, computed, input } from '@angular/core';
import { TranslatePipe } from '@ngx-translate/core';
import type { VisitPlan } from '../../data/entities/visits';

/**
 * Everything is optional, so a caller can pass a plan that lacks some figures; a missing one
 * leaves its value blank.
 */
export type PlanFigures = Partial<
  Pick<
    VisitPlan,
    | 'total_days_planned'
    | 'number_total_visits'
    | 'number_planned_visits'
    | 'number_engagement_strategy_visits'
    | 'number_accounts'
    | 'number_planned_accounts'
    | 'number_fully_planned_accounts'
    | 'number_prospect_accounts'
    | 'number_prospect_visits'
  >
>;

/** What a plan holds, in numbers: `<app-plan-figures [plan]="plan" />`. Labels without a key are English everywhere. */
@Component({
  selector: 'app-plan-figures',
  imports: [TranslatePipe],
  template: `
    <dl>
      @for (row of rows(); track row.label) {
        <div>
          <dt>{{ row.label | translate }}</dt>
          <dd>{{ row.value }}</dd>
        </div>
      }
    </dl>
  `,
  styles: `
    dl {
      display: grid;
      grid-template-columns: repeat(auto-fit, minmax(min(100%, 280px), 1fr));
      column-gap: var(--app-space-5);
      margin: 0;
    }

    div {
      display: flex;
      align-items: baseline;
      justify-content: space-between;
      gap: var(--app-space-3);
      padding: var(--app-space-3) 0;
      border-bottom: 1px solid var(--app-border);
    }

    div:last-child {
      border-bottom: 0;
    }

    dt {
      color: var(--app-text-muted);
    }

    dd {
      margin: 0;
      font-weight: 600;
      font-variant-numeric: tabular-nums;
      white-space: nowrap;
    }
  `,
})
export class PlanFiguresComponent {
  /**
   * Pass a new object when figures change. The rows are computed from this signal, and a change
   * inside the same object does not recompute them.
   */
  readonly plan = input.required<PlanFigures>();
  readonly rows = computed(() => {
    const plan = this.plan();
    // Both numbers share one row: 12 planned and 20 wanted read '12 / 20'. The fallback to an
    // empty text keeps the word 'undefined' or 'null' out of it, so a plan without a wanted number
    // shows '12 / '.
    const { number_planned_visits: planned, number_engagement_strategy_visits: wanted } = plan;
    // The order here is the order on the page. The template tracks rows by label, so labels have
    // to be unique.
    return [
      { label: 'visitPlanReview.totalDaysPlanned', value: plan.total_days_planned },
      { label: 'visitPlanReview.totalVisits', value: plan.number_total_visits },
      { label: 'visitPlanReview.plannedVsEStrategy', value: `${planned ?? ''} / ${wanted ?? ''}` },
      { label: 'visitPlanReview.totalAccounts', value: plan.number_accounts },
      { label: 'visitPlanReview.plannedAccounts', value: plan.number_planned_accounts },
      { label: 'visitPlanReview.fullyPlannedAccounts', value: plan.number_fully_planned_accounts },
      { label: 'visitPlanReview.prospectAccounts', value: plan.number_prospect_accounts },
      { label: 'visitPlanReview.plannedProspectVisits', value: plan.number_prospect_visits },
    ];
  });
}
