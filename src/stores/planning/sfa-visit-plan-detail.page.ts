import { Component, computed, inject, signal, viewChild } from '@angular/core';
import { ActivatedRoute } from '@angular/router';
import { IonContent, IonFooter, IonHeader, IonToolbar } from '@ionic/angular';
import { TranslatePipe } from '@ngx-translate/core';
import dayjs from 'dayjs';
import { copyOutline, downloadOutline, paperPlaneOutline } from 'ionicons/icons';
import { DATE_FORMAT, localToday } from '../../core/dates';
import { Translator } from '../../core/translator';
import { VisitPlan, VisitPlanApprovalStatus } from '../../data/entities/visits';
import type { Writable } from '../../data/local-model.service';
import { ApprovalService, type VisitPlanStep } from '../../services/approvals/approval.service';
import { user } from '../../services/common/joins';
import { VisitPlanService } from '../../services/visits/visit-plan.service';
import { JobQueueService } from '../../sync/job-queue/job-queue.service';
import { BasePage } from '../../ui/base/base-page';
import { LatestLoad } from '../../ui/base/latest-load';
import { CardComponent } from '../../ui/card/card.component';
import { PageColumnComponent } from '../../ui/card/page-column.component';
import { DateFieldComponent } from '../../ui/form/date-field.component';
import { FormModeDirective } from '../../ui/form/form-mode.directive';
import { ShownValueComponent } from '../../ui/form/shown-value.component';
import { TextFieldComponent } from '../../ui/form/text-field.component';
import { FooterActionComponent } from '../../ui/header/footer-action.component';
import { NoticeComponent } from '../../ui/notice/notice.component';
import { permissions } from '../../ui/permissions/permissions';
import { AppToolbarComponent } from '../../ui/toolbar/app-toolbar.component';
import { BackButtonComponent } from '../../ui/toolbar/back-button.component';
import { weekDays, weekNumber } from '../../ui/week-bar/week';
import { WeekBarComponent } from '../../ui/week-bar/week-bar.component';
import { PlanStatusComponent } from '../../visits/plan-status/plan-status.component';
import { TemplateSelectComponent } from '../pickers/template-select.modal';
import { PlanApprovalComponent } from './plan-approval.component';
import { PlanDayComponent } from './plan-day.component';
import type { Period } from './planned-stores';
import { isOpen, StorePlanService } from './store-plan.service';

type ShownPlan = VisitPlan & { owner_fullname?: string | null };

const TEXTS = 'visitPlanDetail.message.dialog';
const { IN_APPROVAL, REJECTED } = VisitPlanApprovalStatus;

/** One plan of store visits, day by day: filled by the representative, decided on by his manager. */
@Component({
  selector: 'sfa-visit-plan-detail',
  imports: [
    AppToolbarComponent,
    BackButtonComponent,
    CardComponent,
    DateFieldComponent,
    FooterActionComponent,
    FormModeDirective,
    IonContent,
    IonFooter,
    IonHeader,
    IonToolbar,
    NoticeComponent,
    PageColumnComponent,
    PlanApprovalComponent,
    PlanDayComponent,
    PlanStatusComponent,
    ShownValueComponent,
    TextFieldComponent,
    TranslatePipe,
    WeekBarComponent,
  ],
  templateUrl: './sfa-visit-plan-detail.page.html',
  styleUrl: './sfa-visit-plan-detail.page.css',
})
export class SfaVisitPlanDetailPage extends BasePage {
  /** Undefined until it is read, null when it is not on the device. */
  readonly visitPlan = signal<ShownPlan | null | undefined>(undefined);
  /** "YYYY-MM-DD" */
  readonly selectedDate = signal('');
  readonly rejection = signal<VisitPlanStep | null>(null);
  readonly may = permissions('visit_plan_approval_brisco_app');
  readonly isOpen = computed(() => !!this.visitPlan() && isOpen(this.visitPlan()!));
  readonly isRejected = computed(() => this.visitPlan()?.approval_status_id === REJECTED);
  /** What was asked for already shows, although the server has yet to hear of it. */
  readonly shownState = computed(() => {
    const { request_approval, approval_status_id } = this.visitPlan()!;
    return { request_approval, approval_status_id: request_approval ? IN_APPROVAL : approval_status_id };
  });
  readonly week = computed(() => weekNumber(this.selectedDate()));
  readonly earliest = computed(() => [localToday(), this.visitPlan()!.start_date!].sort()[0]);
  readonly latest = dayjs(Date.now()).add(2, 'year').format(DATE_FORMAT);
  readonly icons = { fill: downloadOutline, submit: paperPlaneOutline, template: copyOutline };
  private readonly approvals = inject(ApprovalService);
  private readonly jobQueue = inject(JobQueueService);
  /** Of the plan with all that is changed here. */
  readonly upload = this.jobQueue.holdUploads();
  private readonly plans = inject(VisitPlanService);
  private readonly storePlan = inject(StorePlanService);
  private readonly translator = inject(Translator);
  private readonly uuid = inject(ActivatedRoute).snapshot.paramMap.get('uuid')!;
  private readonly loads = new LatestLoad();
  private readonly day = viewChild(PlanDayComponent);
  private storing: Promise<unknown> = Promise.resolve();
  /** While a new one is typed. */
  private formerName?: string | null;

  override ionViewWillEnter(): void {
    this.cleanSubscribers();
    this.subscribers.push(this.events.subscribe('view:update', () => this.refresh()));
    this.refresh();
  }

  async ionViewWillLeave(): Promise<void> {
    this.cleanSubscribers();
    await this.storing;
    if (this.upload.isEmpty) return;
    await this.upload.send({ name: 'sync_single_visit_plan' });
    this.events.publish('visit-plan:upserted');
  }

  async loadVisitPlan(): Promise<void> {
    const isLatest = this.loads.begin();
    await this.storing;
    const plan: ShownPlan | null = await this.plans.findOneLocalP({ uuid: this.uuid }, [user('owner', 'owner_id')]);
    const isRejected = plan?.approval_status_id === REJECTED;
    const rejection = isRejected ? await this.approvals.findLastVisitPlanStep(plan.id) : null;
    if (!isLatest()) return;
    // The field may be empty just now, for another name.
    if (plan && this.formerName) plan.name = this.visitPlan()!.name;
    // Another device may have moved the plan.
    if (plan) this.stayWithin(plan.start_date!, plan.end_date!);
    this.visitPlan.set(plan);
    this.rejection.set(rejection);
  }

  canStore(): boolean {
    return this.isEditable({ model: this.visitPlan()! });
  }

  canEdit(): boolean {
    return this.isOpen() && this.canStore();
  }

  /** Stored as it is typed, so that nothing is lost when a sync begins or the app ends. */
  async change(changes: Writable<VisitPlan>, stored = changes): Promise<void> {
    const plan = this.visitPlan()!;
    this.loads.cancel();
    this.visitPlan.set(Object.assign(new VisitPlan(), plan, changes));
    // One after the other, so that the last letter typed is the last one stored.
    this.storing = this.storing.then(() =>
      this.attempt(
        () => this.storePlan.change(plan, this.upload, service => service.edit(plan, stored)),
        'changing-visit-plan',
      ),
    );
    await this.storing;
  }

  /** A plan whose field is emptied keeps the name that it had. */
  rename(name: string): Promise<void> {
    this.formerName ??= this.visitPlan()!.name;
    return this.change({ name }, { name: name.trim() ? name : this.formerName });
  }

  /** Only shows the name: it is stored, and the page may have been left by now. */
  endRenaming(): void {
    const { formerName: name } = this;
    this.formerName = undefined;
    const plan = this.visitPlan();
    if (name && !plan?.name?.trim()) this.visitPlan.set(Object.assign(new VisitPlan(), plan, { name }));
  }

  /** A plan does not end before it begins, and shows one of its days. */
  async dateRangeChanged(changes: { start_date?: string; end_date?: string }): Promise<void> {
    const { start_date, end_date } = { ...this.visitPlan()!, ...changes };
    const [first, last] = [start_date!, end_date! < start_date! ? start_date! : end_date!];
    this.stayWithin(first, last);
    await this.change({ start_date: first, end_date: last });
  }

  async submitForApproval(): Promise<void> {
    const texts = `${TEXTS}.submitForApproval`;
    const plan = this.visitPlan()!;
    if (!(await this.utility.confirm(texts))) return;
    if (!(await this.storePlan.change(plan, this.upload, service => service.removeOutside(plan)))) return;
    const request = {
      name: 'submit_visit_plan_for_approval',
      finishMessage: { success: 'visitPlanning.message.info.visitPlanSumbitedForAproval' },
      eventParams: { options: { syncApproval: true } },
    };
    await this.jobQueue.update(this.plans, this.uuid, { request_approval: 1 }, request);
    await this.upload.drop();
    this.events.publish('visit-plan:updated');
    this.utility.presentI18nToast(`${texts}.success`, 'success');
    await this.loadVisitPlan();
  }

  async saveAsTemplate(): Promise<void> {
    const texts = `${TEXTS}.saveWeekAsTemplate`;
    const week = await this.storePlan.findWeek(this.visitPlan()!, this.selectedDate());
    if (week.every(({ account_ids }) => !account_ids.length)) {
      return this.utility.presentI18nToast(`${texts}.noStores`, 'warning', false);
    }
    const name = await this.overlays.enterText(`${texts}.title`, `${texts}.templateName`);
    if (name === undefined) return;
    await this.storePlan.saveTemplate(name, week);
    this.utility.presentI18nToast(`${texts}.success`, 'success');
  }

  async onLoadVisitTemplate(): Promise<void> {
    const texts = `${TEXTS}.loadVisitPlanTemplate`;
    const [week, whole] = this.periods();
    const choices = [
      { value: week, text: await this.translator.translate(`${texts}.buttons.no`) },
      { value: whole, text: await this.translator.translate(`${texts}.buttons.yes`) },
    ];
    const period = await this.overlays.choose(`${texts}.message`, choices, week);
    const weekdays = period && (await this.overlays.open(TemplateSelectComponent));
    if (!weekdays || !(await this.mayReplace(period))) return;
    try {
      const plan = this.visitPlan()!;
      const isFilled = await this.storePlan.change(plan, this.upload, service => service.fill(plan, weekdays, period));
      if (isFilled === undefined) return;
      const [key, color] = isFilled ? ['success', 'success'] : ['missingStores', 'danger'];
      this.utility.presentI18nToast(`${texts}.${key}`, color);
    } catch (error) {
      await this.handleError(error, 'loading-visit-plan-template', `${texts}.error`);
    }
    await this.day()?.load();
  }

  refresh(): void {
    void this.attempt(async () => {
      await this.loadVisitPlan();
      await this.day()?.load();
    }, 'loading-visit-plan');
  }

  private async mayReplace(period: Period): Promise<boolean> {
    const number = await this.storePlan.countVisits(this.visitPlan()!, period);
    const question = `${TEXTS}.replaceVisits`;
    return !number || this.utility.confirmRemoval(question, 'visitPlanDetail.loadTemplate', { number });
  }

  private stayWithin(first: string, last: string): void {
    this.selectedDate.update(day => (day < first ? first : day > last ? last : day));
  }

  /** The days of the shown week that belong to the plan, and all of its days. */
  private periods(): [week: Period, plan: Period] {
    const { start_date: first, end_date: last } = this.visitPlan()!;
    const range = { min: first!, max: last! };
    const week = weekDays(this.selectedDate(), range, 'monday').filter(({ disabled }) => !disabled);
    return [
      { first: week[0].date, last: week.at(-1)!.date },
      { first: first!, last: last! },
    ];
  }
}
