/*
 * Lists the signed-in user's plans for the chosen period and leads from a row to the plan, or to a
 * popup if it was rejected. The list gets its rows from readPlans, which looks at filterBy when it
 * runs, so the period has to be set before the list is started anew. The popup's answer decides
 * whether the plan is deleted or turned back into a draft and opened. While the page is in use,
 * each 'view:update' event reloads the list.
 */
import { Component, inject, signal } from '@angular/core';
import { Router } from '@angular/router';
import { TranslatePipe } from '@ngx-translate/core';
import { add } from 'ionicons/icons';
import { localToday } from '../../core/dates';
import { type VisitPlan, VisitPlanApprovalStatus } from '../../data/entities/visits';
import { allOf, is, live, where } from '../../data/sql/rules';
import { AuthService } from '../../services/users/auth.service';
import { VisitPlanService } from '../../services/visits/visit-plan.service';
import { JobQueueService } from '../../sync/job-queue/job-queue.service';
import { BasePage } from '../../ui/base/base-page';
import { FooterButtonComponent } from '../../ui/header/footer-button.component';
import type { Tab } from '../../ui/header/tab-bar.component';
import { MemoryList } from '../../ui/list/memory-list';
import { PlanListComponent } from '../../visits/plan-status/plan-list.component';
import { PlanRowComponent } from '../../visits/plan-status/plan-row.component';
import { monthFrom } from './plan-months';
import { QuentaNewVisitPlanPopup } from './quenta-new-visit-plan.popup';
import { RejectionInfoPopup } from './rejection-info.popup';

type Period = 'current' | 'history';
/**
 * The number of visits is not part of the plan; readPlans counts it separately and adds it for the
 * row template.
 */
type ListedPlan = VisitPlan & { number_of_visits: number };

const BY_MONTH = { sort: 'year,month', order: 'ASC' } as const;

/** The representative's own monthly plans. */
@Component({
  selector: 'visit-plan-list',
  imports: [FooterButtonComponent, PlanListComponent, PlanRowComponent, TranslatePipe],
  template: `
    <app-plan-list
      [title]="'visitPlanListQuenta.title' | translate"
      [tabs]="tabs"
      [tab]="filterBy()"
      [list]="list"
      (tabChange)="changeFilter($event)"
      (picked)="toDetail($event)"
    >
      <ng-template let-plan>
        <app-plan-row [plan]="plan" [title]="plan.name">
          {{ 'visitPlanListQuenta.visits' | translate }}: {{ plan.number_of_visits }}
        </app-plan-row>
      </ng-template>
      <app-footer-button
        [text]="'visitPlanListQuenta.newVisitPlan' | translate"
        [icon]="icons.add"
        (press)="createVisitPlan()"
      />
    </app-plan-list>
  `,
})
export class QuentaVisitPlanListPage extends BasePage {
  readonly filterBy = signal<Period>('current');
  readonly list = new MemoryList<ListedPlan>(
    () => this.readPlans(),
    ({ name }) => name ?? '',
  );
  readonly tabs: Tab<Period>[] = [
    { value: 'current', text: 'visitPlanListQuenta.current' },
    { value: 'history', text: 'visitPlanListQuenta.history' },
  ];
  readonly icons = { add };

  private readonly authService = inject(AuthService);
  private readonly jobQueueService = inject(JobQueueService);
  private readonly router = inject(Router);
  private readonly visitPlanService = inject(VisitPlanService);

  /** Every finished upload may have changed a plan's status or the number of its visits. */
  override ionViewWillEnter(): void {
    // The page can be entered many times, so the subscriptions of the last time go first. Without
    // this, one event would reload the list once for every earlier entry.
    this.cleanSubscribers();
    this.subscribers.push(this.events.subscribe('view:update', () => void this.list.reload()));
    void this.list.reload();
  }

  changeFilter(period: Period): void {
    // This has to come before startAnew, because readPlans takes the period from the signal and
    // would otherwise fetch the old tab's plans.
    this.filterBy.set(period);
    void this.list.startAnew();
  }

  toDetail(plan: VisitPlan): Promise<unknown> {
    const isRejected = plan.approval_status_id === VisitPlanApprovalStatus.REJECTED;
    return isRejected ? this.showRejectInfo(plan) : this.open(plan);
  }

  /**
   * Closing the popup without an answer leaves the plan as it is, since neither condition matches.
   * After a deletion the second condition returns, so a deleted plan is never opened.
   */
  async showRejectInfo(plan: VisitPlan): Promise<void> {
    const answer = await this.overlays.openPopover(RejectionInfoPopup, { visitPlanId: plan.id });
    if (answer?.action === 'delete') await this.deleteVisitPlan(plan);
    if (answer?.action !== 'adjust') return;
    // The server keeps it as rejected until it is submitted again.
    await this.visitPlanService.updateLocal(plan.uuid, { approval_status_id: VisitPlanApprovalStatus.DRAFT });
    // Only opened once the draft status is stored, so that the plan page does not find the plan
    // still rejected.
    await this.open(plan);
  }

  async deleteVisitPlan(plan: VisitPlan): Promise<void> {
    await this.attempt(async () => {
      // The list is reloaded only after the removal has gone through; if the removal throws, the
      // reload is skipped and attempt deals with the error.
      await this.jobQueueService.remove(this.visitPlanService, plan);
      await this.list.reload();
    }, 'quenta-deleting-visit-plan');
  }

  /**
   * The manager is checked first, so a user without one hears that even while plans are still to
   * come. A missing user counts as having no manager. The popup opens only when both conditions
   * hold.
   */
  async createVisitPlan(): Promise<void> {
    const user = await this.authService.getAuthenticatedUserP();
    if (!user?.manager_id) {
      this.utility.presentI18nToast('visitPlanDetail.message.dialog.submitForApproval.noManager', 'warning');
    } else if (await this.visitPlanService.haveCome()) {
      await this.overlays.openPopover(QuentaNewVisitPlanPopup);
    } else {
      this.utility.presentI18nToast('dashboard.firstSync.incomplete', 'warning');
    }
  }

  private open({ uuid }: VisitPlan): Promise<boolean> {
    return this.router.navigate(['/sfa-quenta/visit-planning', uuid]);
  }

  private async readPlans(): Promise<ListedPlan[]> {
    const user = await this.authService.getAuthenticatedUserP();
    const today = localToday();
    // A plan is placed by its end date. One that ends on 2999-05-31 is still current on that very
    // day, and current has no upper limit, so future plans belong to it too. History includes its
    // lower bound but not its upper one.
    const period =
      this.filterBy() === 'current'
        ? [where('end_date', '>=', today)]
        : [where('end_date', '>=', monthFrom(today, -3)), where('end_date', '<', monthFrom(today, 0))];
    const query = { ...allOf(live(), is('owner_id', user?.id ?? null), ...period), orderBy: BY_MONTH };
    const plans = await this.visitPlanService.findLocalWhereP(query);
    const visits = await this.visitPlanService.countNumberOfVisitsByPlans(plans);
    // The count is written onto the plan object itself, which therefore stays a VisitPlan. Counts
    // are looked up by uuid, and a plan without an entry gets 0 instead of an empty place in the
    // row.
    return plans.map(plan => Object.assign(plan, { number_of_visits: visits.get(plan.uuid) ?? 0 }));
  }
}
