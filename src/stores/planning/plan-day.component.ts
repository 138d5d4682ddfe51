import { Component, effect, inject, input, signal, untracked } from '@angular/core';
import { Router } from '@angular/router';
import { IonButton, IonIcon } from '@ionic/angular';
import { TranslatePipe } from '@ngx-translate/core';
import { cloudDownloadOutline } from 'ionicons/icons';
import type { VisitPlan } from '../../data/entities/visits';
import { CurrentUser } from '../../services/users/current-user';
import type { HeldUploads } from '../../sync/job-queue/held-uploads';
import { BasePage } from '../../ui/base/base-page';
import { LatestLoad } from '../../ui/base/latest-load';
import { permissions } from '../../ui/permissions/permissions';
import { SfaAddStoreComponent } from '../pickers/add-store.modal';
import { OrderedStoresComponent } from '../store-row/ordered-stores.component';
import { type PlannedVisit, StorePlanService } from './store-plan.service';
import { VisitDataService } from './visit-data.service';

const REQUEST = 'visits.message.info.requestVisitSalesRepData';

/** The stores that a plan visits on one day. Managers look into the visits from here. */
@Component({
  selector: 'app-plan-day',
  imports: [IonButton, IonIcon, OrderedStoresComponent, TranslatePipe],
  templateUrl: './plan-day.component.html',
})
export class PlanDayComponent extends BasePage {
  readonly plan = input.required<VisitPlan>();
  /** "YYYY-MM-DD" */
  readonly day = input.required<string>();
  readonly canEdit = input(false);
  /** Takes the changes along. */
  readonly upload = input.required<HeldUploads>();
  readonly visits = signal<PlannedVisit[] | undefined>(undefined);
  readonly may = permissions('visit_plan_approval_brisco_app');
  readonly icon = cloudDownloadOutline;
  readonly canRemove = (visit: PlannedVisit): boolean => visit.canDelete(this.currentUser.user()!.id!);

  private readonly currentUser = inject(CurrentUser);
  private readonly router = inject(Router);
  private readonly storePlan = inject(StorePlanService);
  private readonly visitData = inject(VisitDataService);
  private readonly loads = new LatestLoad();
  private ordering: Promise<unknown> = Promise.resolve();

  constructor() {
    super();
    effect(() => {
      this.day();
      this.visits.set(undefined);
      untracked(() => void this.load());
    });
  }

  async load(): Promise<void> {
    const isLatest = this.loads.begin();
    await this.ordering;
    await this.attempt(async () => {
      const visits = await this.storePlan.findDay(this.plan(), this.day());
      if (isLatest()) this.visits.set(visits);
    }, 'loading-visit-plan-day');
  }

  addStores(): Promise<void> {
    return this.perform(async () => {
      // The day may have been chosen just now.
      if (!this.visits()) await this.load();
      const [plan, date, visits] = [this.plan(), this.day(), this.visits() ?? []];
      const visitPlanStores = visits.map(({ account_id }) => account_id);
      const stores = await this.overlays.open(SfaAddStoreComponent, { visitPlanStores }, 'bigger-modal');
      if (!stores?.length) return;
      const next = Math.max(-1, ...visits.map(({ sort_order }) => sort_order ?? 0)) + 1;
      const planned = stores.map((store, at) => ({ store, date, order: next + at }));
      await this.storePlan.change(plan, this.upload(), service => service.add(plan, planned));
      await this.load();
    }, 'adding-stores');
  }

  deleteStore(visit: PlannedVisit): Promise<void> {
    return this.perform(async () => {
      const texts = 'visitPlanDetail.message.deleteStore';
      if (!(await this.utility.confirmRemoval(texts, 'common.buttons.ok'))) return;
      const isDone = await this.storePlan.change(this.plan(), this.upload(), service => service.remove(visit));
      await this.load();
      if (isDone) this.utility.presentI18nToast(`${texts}.success`, 'success');
    }, 'deleting-store');
  }

  /** Steps may follow each other fast: each is kept. */
  async reorderVisits(visits: PlannedVisit[]): Promise<void> {
    this.loads.cancel();
    this.visits.set(visits);
    const [plan, upload] = [this.plan(), this.upload()];
    const store = () => this.storePlan.change(plan, upload, service => service.order(visits));
    this.ordering = this.ordering.then(() => this.attempt(store, 'ordering-stores'));
    await this.ordering;
  }

  async requestVisitSalesRepData({ id }: PlannedVisit): Promise<void> {
    if (!id) return;
    await this.visitData.request(id);
    this.utility.presentI18nToast(`${REQUEST}.requested`, 'success');
  }

  async openVisitDetail(visit: PlannedVisit): Promise<void> {
    const state = visit.id && (await this.visitData.findState(visit));
    if (state === 'here') await this.router.navigate(['/sfa/visit-execution/visit-detail', visit.uuid]);
    if (state === 'requested') this.utility.presentI18nToast(`${REQUEST}.alreadyRequested`, 'success');
    if (state !== 'missing') return;
    const isWanted = await this.utility.confirm('visits.message.dialog.requestVisitSalesRepData');
    if (isWanted) await this.requestVisitSalesRepData(visit);
  }
}
