/*
 * Lists the visit plans of the people who report directly to the signed-in user, split into tabs
 * by approval status, and lets him review a plan from the list. The chosen tab and the member
 * filter are signals that readPlans looks up at each read, so a handler sets its signal first and
 * then has the list read again. A review hands back a decision, which goes to PlanDecisionService
 * before the list is reloaded. Without the permission to decide, the page falls back to the
 * approved plans.
 */
import { Component, computed, inject, signal } from '@angular/core';
import { TranslatePipe } from '@ngx-translate/core';
import dayjs from 'dayjs';
import { DATE_FORMAT } from '../../core/dates';
import { type VisitPlan, VisitPlanApprovalStatus } from '../../data/entities/visits';
import { allOf, is, live, where } from '../../data/sql/rules';
import { user } from '../../services/common/joins';
import { AuthService } from '../../services/users/auth.service';
import { VisitPlanService } from '../../services/visits/visit-plan.service';
import { BasePage } from '../../ui/base/base-page';
import type { Tab } from '../../ui/header/tab-bar.component';
import { MemoryList } from '../../ui/list/memory-list';
import { permissions } from '../../ui/permissions/permissions';
import { PlanListComponent } from '../../visits/plan-status/plan-list.component';
import { PlanRowComponent } from '../../visits/plan-status/plan-row.component';
import { PlanDecisionService } from '../../visits/approval/plan-decision.service';
import { type FilteredUser, VisitPlanListFilterComponent } from './visit-plan-list-filter.popup';
import { VisitPlanReviewComponent } from './visit-plan-review.modal';
import { FilterButtonComponent } from '../../ui/list/filter-button.component';

type TabView = 'pending' | 'approved' | 'rejected';
/**
 * The extra name comes from the join in salesRep and is no column of the plan itself.
 */
type TeamPlan = VisitPlan & { sales_rep_fullname: string | null };

/**
 * Typed as a Record, so a tab added to TabView does not compile until it has a status here.
 */
const STATUS: Record<TabView, VisitPlanApprovalStatus> = {
  pending: VisitPlanApprovalStatus.IN_APPROVAL,
  approved: VisitPlanApprovalStatus.APPROVED,
  rejected: VisitPlanApprovalStatus.REJECTED,
};

const TABS: Tab<TabView>[] = [
  { value: 'pending', text: 'visitPlanListTeam.pending' },
  { value: 'approved', text: 'visitPlanListTeam.approved' },
  { value: 'rejected', text: 'visitPlanListTeam.rejected' },
];

/**
 * The year has to come first, or January 2025 would be listed before December 2024.
 */
const BY_MONTH = { sort: 'year,month', order: 'ASC' } as const;
/**
 * The full name becomes the title of a row, and manager_id is what the query compares to find the
 * user's own reports.
 */
const salesRep = { ...user('sales_rep', 'owner_id'), columns: ['fullname', 'manager_id'] };

/**
 * The clock is read at each call, so the window moves on with the days. When the target month is
 * shorter, dayjs takes its last day: three months before 31 May 2024 is 29 February.
 */
const monthsFromNow = (months: number): string => dayjs(Date.now()).add(months, 'month').format(DATE_FORMAT);

/** The monthly plans of those who report to the user; he decides on them here. */
@Component({
  selector: 'visit-plan-list-team',
  imports: [FilterButtonComponent, PlanListComponent, PlanRowComponent, TranslatePipe],
  template: `
    <app-plan-list
      [title]="'visitPlanListTeam.title' | translate"
      [tabs]="tabs()"
      [tab]="tabview()"
      [list]="visitPlans"
      (tabChange)="changeTab($event)"
      (picked)="startReview($event)"
    >
      <ng-template let-plan>
        <app-plan-row [plan]="plan" [title]="plan.sales_rep_fullname">
          <span class="name">{{ plan.name }}</span>
          {{ 'visitPlanListTeam.plannedVsEStrategy' | translate }}: {{ plan.number_planned_visits }} /
          {{ plan.number_engagement_strategy_visits }}
        </app-plan-row>
      </ng-template>
      <app-filter-button text="visitPlanListTeam.filters" [chosen]="filteredName()" (press)="openFilters()" />
    </app-plan-list>
  `,
  styles: `
    app-filter-button {
      margin: var(--app-space-3) var(--app-space-4) var(--app-space-2);
    }

    .name {
      display: block;
      color: var(--ion-text-color);
      font-size: var(--app-text-body);
    }
  `,
})
export class VisitPlanListTeamPage extends BasePage {
  /**
   * An empty object stands for no filter, as both the button's text and the query go by the id
   * alone.
   */
  readonly filterOnUser = signal<FilteredUser>({});
  readonly filteredName = computed(() => {
    const { id, firstname, lastname } = this.filterOnUser();
    return id ? `${firstname} ${lastname}` : '';
  });
  /**
   * The arrow function puts off the call to readPlans, which needs services that are set up
   * further down in the class.
   */
  readonly visitPlans = new MemoryList<TeamPlan>(
    () => this.readPlans(),
    ({ name }) => name ?? '',
  );

  private readonly may = permissions('visit_plan_approval_tarvik_sfa_app');
  /**
   * Holds the tab the user picked, even while the permission is missing; tabview decides which one
   * counts.
   */
  private readonly chosenTab = signal<TabView>('pending');
  /** Who may not decide sees what others have approved. */
  readonly tabview = computed(() => (this.may().visit_plan_approval_tarvik_sfa_app ? this.chosenTab() : 'approved'));
  /**
   * Filters by the same permission as tabview, so the tab in force is among those offered.
   */
  readonly tabs = computed(() =>
    TABS.filter(({ value }) => this.may().visit_plan_approval_tarvik_sfa_app || value === 'approved'),
  );

  private readonly authService = inject(AuthService);
  private readonly decisions = inject(PlanDecisionService);
  private readonly visitPlanService = inject(VisitPlanService);

  /** Every finished upload may have changed a plan. */
  override ionViewWillEnter(): void {
    // Ionic runs this hook each time the page is shown. Without the clean-up every return would
    // add one more subscription, and each update would reload the list several times.
    this.cleanSubscribers();
    this.subscribers.push(this.events.subscribe('view:update', () => void this.visitPlans.reload()));
    void this.visitPlans.reload();
  }

  changeTab(tab: TabView): void {
    // Must come before the new read, which takes the status from this signal.
    this.chosenTab.set(tab);
    void this.visitPlans.startAnew();
  }

  async openFilters(): Promise<void> {
    const answer = await this.overlays.openPopover(VisitPlanListFilterComponent, { filterOnUser: this.filterOnUser() });
    // Closing the popover without an answer keeps the filter, whereas an answer with an empty user
    // clears it.
    if (!answer) return;
    this.filterOnUser.set(answer.filterOnUser);
    void this.visitPlans.startAnew();
  }

  async startReview(plan: TeamPlan): Promise<void> {
    // Passes only the uuid, since the dialog reads the plan itself.
    const decision = await this.overlays.open(VisitPlanReviewComponent, { visitPlanUuid: plan.uuid });
    if (!decision) return;
    await this.attempt(() => this.decisions.decide(plan, decision), 'team-visit-plan-decision');
    // Has to wait for the decision, so that a plan whose status changed leaves the tab it stood
    // in.
    await this.visitPlans.reload();
  }

  /**
   * On 15 May 2024 this finds plans that end from 15 February up to and including 14 August. The
   * status follows the tab in force, and a chosen member narrows the result further without
   * lifting the rule that he reports to the user.
   */
  private async readPlans(): Promise<TeamPlan[]> {
    const manager = await this.authService.getAuthenticatedUserP();
    const { id } = this.filterOnUser();
    const query = allOf(
      live(),
      where('owner_id', '!=', manager?.id),
      is('sales_rep.manager_id', manager?.id),
      where('end_date', '>=', monthsFromNow(-3)),
      where('end_date', '<', monthsFromNow(3)),
      is('approval_status_id', STATUS[this.tabview()]),
      ...(id ? [is('owner_id', id)] : []),
    );
    // The join has to go along because the rule on sales_rep.manager_id refers to it; the cast
    // adds the joined name to the type.
    return this.visitPlanService.findLocalWhereP({ ...query, orderBy: BY_MONTH }, [salesRep]) as Promise<TeamPlan[]>;
  }
}
