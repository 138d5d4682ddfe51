import { Component, computed, DestroyRef, inject, signal } from '@angular/core';
import { ActivatedRoute } from '@angular/router';
import {
  IonButton,
  IonButtons,
  IonContent,
  IonFooter,
  IonIcon,
  IonReorderGroup,
  IonToolbar,
  NavController,
  type ReorderEndCustomEvent,
} from '@ionic/angular';
import { TranslatePipe } from '@ngx-translate/core';
import { arrowUndoOutline, businessOutline, checkboxOutline, reorderThree, trashOutline } from 'ionicons/icons';
import { localToday } from '../../core/dates';
import { type VisitPlan, VisitPlanApprovalStatus } from '../../data/entities/visits';
import { AccountService } from '../../services/accounts/account.service';
import { StoreCalendarEventService } from '../../services/visits/store-calendar-event.service';
import { StoreVisitService } from '../../services/visits/store-visit.service';
import { VisitPlanService } from '../../services/visits/visit-plan.service';
import { JobQueueService } from '../../sync/job-queue/job-queue.service';
import { BasePage } from '../../ui/base/base-page';
import { LatestLoad } from '../../ui/base/latest-load';
import { PageColumnComponent } from '../../ui/card/page-column.component';
import { FooterActionComponent } from '../../ui/header/footer-action.component';
import { SalesHeaderComponent } from '../../ui/header/sales-header.component';
import { NoticeComponent } from '../../ui/notice/notice.component';
import { ProgressBarComponent } from '../../ui/notice/progress-bar.component';
import { permissions } from '../../ui/permissions/permissions';
import { WeekBarComponent } from '../../ui/week-bar/week-bar.component';
import { AddVisitPlanAccountComponent } from '../../visits/account-picker/add-visit-plan-account.component';
import { PlanStatusComponent } from '../../visits/plan-status/plan-status.component';
import { type ApprovalLine, PlanApprovalService } from './plan-approval.service';
import { firstShownDay, selectableDays } from './plan-days';
import { PlanVisitCardComponent } from './plan-visit-card.component';
import { type PlanVisit, PlanVisitsService } from './plan-visits.service';
import { SubmitVisitPlanPopup } from './submit-visit-plan.popup';

const LIST = '/sfa-quenta/visit-plan-list';
const ASKED = 'visitPlanDetail.message.dialog.submitForApproval';
const LOADING = 'quenta-loading-visit-plan';
const RECALL = 'visitPlanDetail.message.dialog.recallApproval';
const NOT_CURRENT = 'visitPlanDetail.message.approvalDataNotUpdated';
const { DRAFT, IN_APPROVAL } = VisitPlanApprovalStatus;

/** The days of one monthly plan; a draft is edited here. */
@Component({
  selector: 'visit-planning',
  imports: [
    FooterActionComponent,
    IonButton,
    IonButtons,
    IonContent,
    IonFooter,
    IonIcon,
    IonReorderGroup,
    IonToolbar,
    NoticeComponent,
    PageColumnComponent,
    PlanStatusComponent,
    PlanVisitCardComponent,
    ProgressBarComponent,
    SalesHeaderComponent,
    TranslatePipe,
    WeekBarComponent,
  ],
  templateUrl: './quenta-visit-plan-detail.page.html',
  styleUrl: './quenta-visit-plan-detail.page.css',
})
export class QuentaVisitPlanDetailPage extends BasePage {
  /** Undefined until it is read, null when it is not on the device. */
  readonly visitPlan = signal<VisitPlan | null | undefined>(undefined);
  /** The request for approval may have reached the server, whatever became of its answer. */
  readonly isSubmitted = signal(false);
  readonly editable = computed(() => this.visitPlan()?.approval_status_id === DRAFT && !this.isSubmitted());
  readonly isDraft = computed(() => this.editable() || !this.visitPlan()?.approval_status_id);
  readonly canRecall = computed(() => this.visitPlan()?.approval_status_id === IN_APPROVAL);
  readonly approval = signal<ApprovalLine[]>([]);
  /** "YYYY-MM-DD" */
  readonly selectedDate = signal('');
  readonly days = computed(() => selectableDays(this.visitPlan()!, this.currentDate));
  readonly visits = signal<PlanVisit[] | undefined>(undefined);
  readonly reordering = signal(false);
  readonly engagementVisits = signal(0);
  readonly engagementTarget = signal(0);
  readonly may = permissions('visit_plan_approval_on_submit_tarvik_sfa_app');
  readonly listHref = LIST;
  readonly icons = { reorderThree, arrowUndoOutline, businessOutline, checkboxOutline, trashOutline };

  private readonly accountService = inject(AccountService);
  private readonly approvals = inject(PlanApprovalService);
  private readonly jobQueueService = inject(JobQueueService);
  private readonly navigation = inject(NavController);
  private readonly planVisits = inject(PlanVisitsService);
  private readonly storeCalendarEventService = inject(StoreCalendarEventService);
  private readonly storeVisitService = inject(StoreVisitService);
  private readonly visitPlanService = inject(VisitPlanService);
  private readonly uuid = inject(ActivatedRoute).snapshot.paramMap.get('uuid')!;
  private readonly currentDate = localToday();
  private readonly loads = new LatestLoad();
  /** The plan's, with the new order of a day. */
  private readonly upload = this.jobQueueService.holdUploads();

  constructor() {
    super();
    inject(DestroyRef).onDestroy(() => void this.upload.send());
  }

  override ionViewWillEnter(): void {
    this.cleanSubscribers();
    this.subscribers.push(
      this.events.subscribe('view:update', () => void this.attempt(() => this.followUploads(), LOADING)),
    );
    void this.attempt(() => this.load(), LOADING);
  }

  /** The day that is shown stays. */
  async load(): Promise<void> {
    const plan = await this.readPlan();
    if (!plan) return;
    if (!this.selectedDate()) this.selectedDate.set(firstShownDay(plan, this.currentDate));
    // The day's visits are what the user came for; the sums over all accounts take longer.
    await this.loadVisits();
    this.approval.set(await this.approvals.findLines(plan));
    this.engagementTarget.set(await this.accountService.getEngagementTarget());
    await this.calculateVisitPlanEngagement();
  }

  /** The plan may have been submitted, decided or recalled since it was shown: then nothing is written. */
  readonly isStillDraft = (): Promise<boolean> => this.isStill(this.isDraft);

  changeDay(day: string): Promise<void> {
    this.selectedDate.set(day);
    this.visits.set(undefined);
    return this.loadVisits();
  }

  async loadVisits(): Promise<void> {
    const isLatest = this.loads.begin();
    const visits = await this.planVisits.findDay(this.visitPlan()!, this.selectedDate());
    if (isLatest()) this.visits.set(visits);
  }

  async calculateVisitPlanEngagement(): Promise<void> {
    const plan = this.visitPlan();
    if (plan) this.engagementVisits.set(await this.visitPlanService.countNumberOfEngagementVisitsByPlan(plan));
  }

  async openAddStores(): Promise<void> {
    const date = this.selectedDate();
    const visitPlanUuid = this.visitPlan()!.uuid;
    // The day may have been chosen just now.
    if (!this.visits()) await this.loadVisits();
    const alreadyPlanned = this.visits()?.map(({ account_id }) => account_id) ?? [];
    const props = { type: 'visit-planning', visitPlanUuid, alreadyPlanned, selectedDate: date };
    const accounts = await this.overlays.open(AddVisitPlanAccountComponent, props, 'bigger-modal');
    if (!accounts?.length || !(await this.isStillDraft())) return;
    const planned = accounts.map((account, order) => ({
      ...{ account, date, visitPlanUuid, order },
      ...{ syncToO365: true, isAllDayEvent: true },
    }));
    await this.storeCalendarEventService.createVisitPlanEvents(planned, rows =>
      this.jobQueueService.create(this.storeVisitService, rows),
    );
    await Promise.all([this.loadVisits(), this.calculateVisitPlanEngagement()]);
  }

  async confirmDeleteVisit(visit: PlanVisit): Promise<void> {
    if (!(await this.utility.confirm('visits.message.dialog.deleteVisit', visit.account_name, true))) return;
    if (!(await this.isStillDraft())) return;
    await this.jobQueueService.remove(this.storeVisitService, visit);
    this.visits.update(visits => visits?.filter(({ uuid }) => uuid !== visit.uuid));
    await this.calculateVisitPlanEngagement();
  }

  /** The order goes up with the plan when the page is left. */
  async reorderVisits({ detail }: ReorderEndCustomEvent): Promise<void> {
    const visits = [...this.visits()!];
    visits.splice(detail.to, 0, ...visits.splice(detail.from, 1));
    detail.complete(false);
    if (!(await this.isStillDraft())) return;
    this.visits.set(visits);
    await this.upload.together(async step => {
      await step.upload(this.visitPlan()!);
      await step
        .join(this.storeVisitService)
        .upsertLocalP(visits.map(({ uuid }, sort_order) => ({ uuid, sort_order })));
    });
  }

  async confirmDeleteVisitPlan(): Promise<void> {
    const plan = this.visitPlan()!;
    if (!(await this.utility.confirm('visitPlanningQuenta.message.dialog.deleteVisitPlan', plan.name, true))) return;
    if (!(await this.isStillDraft())) return;
    await this.jobQueueService.remove(this.visitPlanService, plan);
    await this.upload.drop();
    await this.goBack();
  }

  async submitVisitPlan(): Promise<void> {
    if (!(await this.visitPlanService.haveCome())) {
      this.utility.presentI18nToast('dashboard.firstSync.incomplete', 'warning');
      return;
    }
    const plan = this.visitPlan()!;
    const figures = await this.approvals.readFigures(plan, this.engagementVisits());
    const answer = await this.overlays.open(SubmitVisitPlanPopup, { figures });
    if (!answer || !(await this.isStillDraft())) return;
    const needsApproval = this.may().visit_plan_approval_on_submit_tarvik_sfa_app;
    await this.approvals.submit(plan, { ...figures, ...answer }, needsApproval);
    await this.upload.drop();
    this.utility.presentI18nToast(`${ASKED}.${needsApproval ? 'success' : 'successWithoutApproval'}`, 'success');
    await this.goBack();
  }

  async recall(): Promise<void> {
    if (!(await this.utility.confirm(RECALL)) || !(await this.isStill(this.canRecall))) return;
    await this.approvals.recall(this.visitPlan()!);
    this.utility.presentI18nToast(`${RECALL}.success`, 'success');
    await this.goBack();
  }

  private async readPlan(): Promise<VisitPlan | null> {
    const plan = await this.visitPlanService.findOneLocalP({ uuid: this.uuid, deleted_at: null });
    this.isSubmitted.set(!!plan?.request_approval && !this.jobQueueService.isUploadUntried(plan.uuid));
    this.visitPlan.set(plan);
    return plan;
  }

  private async isStill(isFitting: () => boolean): Promise<boolean> {
    const name = this.visitPlan()?.name;
    if ((await this.readPlan()) && isFitting()) return true;
    this.utility.presentI18nToast(NOT_CURRENT, 'warning', true, 'OK', { visitPlan: name });
    await this.load();
    return false;
  }

  /** Visits count towards the target once the server knows them. */
  private async followUploads(): Promise<void> {
    const status = this.visitPlan()?.approval_status_id;
    const isSame = (await this.readPlan())?.approval_status_id === status;
    await (isSame ? this.calculateVisitPlanEngagement() : this.load());
  }

  private async goBack(): Promise<void> {
    if (!(await this.navigation.pop())) await this.navigation.navigateBack(LIST);
  }
}
