import { Component, computed, inject, type OnInit, signal } from '@angular/core';
import { Router } from '@angular/router';
import { IonButton, IonCheckbox, IonIcon, IonItem } from '@ionic/angular';
import { TranslatePipe } from '@ngx-translate/core';
import { chevronBack, chevronForward } from 'ionicons/icons';
import { localToday } from '../../core/dates';
import { Translator } from '../../core/translator';
import { type Visit, type VisitPlan, VisitPlanApprovalStatus } from '../../data/entities/visits';
import { allOf, is, live, where } from '../../data/sql/rules';
import { AuthService } from '../../services/users/auth.service';
import { SfaVisitplanTemplateService } from '../../services/visits/sfa-visitplan-template.service';
import { VisitPlanService } from '../../services/visits/visit-plan.service';
import { VisitService } from '../../services/visits/visit.service';
import { JobQueueService } from '../../sync/job-queue/job-queue.service';
import { BasePage } from '../../ui/base/base-page';
import { SelectFieldComponent } from '../../ui/form/select-field.component';
import { FooterButtonComponent } from '../../ui/header/footer-button.component';
import { PopupHeaderComponent } from '../../ui/header/popup-header.component';
import { NoticeComponent } from '../../ui/notice/notice.component';
import { reply } from '../../ui/overlay/reply';
import { DateFormatPipe } from '../../ui/pipes/date-format.pipe';
import { freeMonths, lastOfMonth, monthFrom } from './plan-months';

// prettier-ignore
const MONTHS = [
  'january', 'february', 'march', 'april', 'may', 'june',
  'july', 'august', 'september', 'october', 'november', 'december',
];

/** Creates the plan of a month that has none, with the visits of an earlier one if wanted. */
@Component({
  selector: 'new-visit-plan-popup',
  imports: [
    DateFormatPipe,
    FooterButtonComponent,
    IonButton,
    IonCheckbox,
    IonIcon,
    IonItem,
    NoticeComponent,
    PopupHeaderComponent,
    SelectFieldComponent,
    TranslatePipe,
  ],
  templateUrl: './quenta-new-visit-plan.popup.html',
  styleUrl: './quenta-new-visit-plan.popup.css',
})
export class QuentaNewVisitPlanPopup extends BasePage implements OnInit {
  readonly reply = reply();
  readonly freeMonths = signal<string[] | undefined>(undefined);
  readonly selectedMonthIndex = signal(0);
  readonly selectedMonth = computed(() => this.freeMonths()?.[this.selectedMonthIndex()]);
  readonly visitPlanList = signal<VisitPlan[]>([]);
  readonly previousVPasTemplate = signal(false);
  readonly selectedVP = signal<VisitPlan | null>(null);
  readonly choices = computed(() => this.visitPlanList().map(plan => ({ value: plan, text: plan.name ?? '' })));
  readonly canCreate = computed(
    () => !!this.selectedMonth() && (!this.previousVPasTemplate() || !!this.selectedVP()) && !this.isBusy(),
  );
  readonly icons = { chevronBack, chevronForward };

  private readonly authService = inject(AuthService);
  private readonly jobQueueService = inject(JobQueueService);
  private readonly router = inject(Router);
  private readonly templates = inject(SfaVisitplanTemplateService);
  private readonly translator = inject(Translator);
  private readonly visitPlanService = inject(VisitPlanService);
  private readonly visitService = inject(VisitService);

  async ngOnInit(): Promise<void> {
    const today = localToday();
    const rules = [live(), where('end_date', '>=', monthFrom(today, -3)), is('owner_id', await this.readUserId())];
    const orderBy = { sort: 'year,month', order: 'ASC' } as const;
    const plans = await this.visitPlanService.findLocalWhereP({ ...allOf(...rules), orderBy });
    this.visitPlanList.set(plans);
    this.freeMonths.set(freeMonths(today, plans));
  }

  changeMonth(isForward: boolean): void {
    this.selectedMonthIndex.update(index => index + (isForward ? 1 : -1));
  }

  async toNewPlan(): Promise<void> {
    const first = this.selectedMonth();
    if (!first || !this.canCreate()) return;
    await this.perform(async () => {
      const owner_id = await this.readUserId();
      const [year, month] = first.split('-').map(Number);
      const name = await this.getI18nVisitPlanName(month, year);
      if (await this.visitPlanService.findOneLocalP({ month, year, deleted_at: null, owner_id })) {
        const key = 'newVisitPlan.message.warning.duplicatedVisitPlan';
        this.utility.presentI18nToast(key, 'warning', true, 'OK', { date: name });
        return;
      }
      const plan = {
        uuid: crypto.randomUUID(),
        ...{ name, month, year, owner_id, created_by_id: owner_id },
        approval_status_id: VisitPlanApprovalStatus.DRAFT,
        start_date: first,
        end_date: lastOfMonth(first),
      };
      await this.reply.answer();
      const visits = await this.copyTemplate(plan);
      // Visits without their plan would be neither seen nor sent.
      await this.jobQueueService.together(async together => {
        await together.create(this.visitPlanService, plan);
        await together.join(this.visitService).upsertLocalP(visits);
      });
      await this.router.navigate(['/sfa-quenta/visit-planning', plan.uuid]);
    }, 'quenta-creating-visit-plan');
  }

  async getI18nVisitPlanName(month: number, year: number): Promise<string> {
    return `${await this.translator.translate(`common.month.abbreviation.${MONTHS[month - 1]}`)} ${year}`;
  }

  /** Makes the plan's visits. One that could not be filled is still there to be planned by hand. */
  private async copyTemplate(visitPlan: Pick<VisitPlan, 'uuid' | 'start_date'>): Promise<Visit[]> {
    const visits: Visit[] = [];
    const template = this.previousVPasTemplate() && this.selectedVP();
    if (!template) return visits;
    const loading = await this.utility.presentI18nLoadingP('visitPlanningQuenta.message.info.creatingVisitPlan');
    try {
      await this.templates.createVisitsFromTemplate({ visitPlan, template }, async copied => {
        visits.push(...copied);
        return copied;
      });
    } catch (error) {
      await this.utility.handleError(error, 'quenta-copying-visit-plan');
    } finally {
      await loading.dismiss();
    }
    return visits;
  }

  private async readUserId(): Promise<number | null> {
    return (await this.authService.getAuthenticatedUserP())?.id ?? null;
  }
}
