import { Component, inject, signal } from '@angular/core';
import { Router } from '@angular/router';
import { IonButton, IonIcon } from '@ionic/angular';
import { TranslatePipe } from '@ngx-translate/core';
import { add, swapVertical, trashOutline } from 'ionicons/icons';
import { SyncService } from '../../background/sync.service';
import { Translator } from '../../core/translator';
import type { VisitPlan } from '../../data/entities/visits';
import { among } from '../../data/sql/rules';
import { VisitPlanService } from '../../services/visits/visit-plan.service';
import { BasePage } from '../../ui/base/base-page';
import { FooterButtonComponent } from '../../ui/header/footer-button.component';
import { ListFilters } from '../../ui/list/list-filters';
import { ListPageComponent } from '../../ui/list/list-page.component';
import { MemoryList } from '../../ui/list/memory-list';
import { permissions } from '../../ui/permissions/permissions';
import { PlanRowComponent } from '../../visits/plan-status/plan-row.component';
import { currentPlans, ORDERS } from './plan-filters';
import { SfaNewVisitPlanPopover } from './sfa-new-visit-plan.popover';
import { SfaVisitPlanningFilterComponent } from './sfa-visit-planning-filter.modal';
import { isOpen, StorePlanService } from './store-plan.service';

type ListedPlan = Awaited<ReturnType<VisitPlanService['findVisitPlans']>>[number];

/** The plans of store visits: the representative's own, and for who approves them those of his people. */
@Component({
  selector: 'sfa-visit-planning',
  imports: [FooterButtonComponent, IonButton, IonIcon, ListPageComponent, PlanRowComponent, TranslatePipe],
  template: `
    <app-list-page
      [list]="list"
      title="visitPlanning.label"
      emptyText="visitPlanning.message.info.noVisitPlans"
      [filters]="filters"
      (picked)="open($event)"
    >
      <ion-button besideSearch fill="outline" (click)="openSortBy()">
        <ion-icon slot="start" [icon]="icons.sort" aria-hidden="true" />
        {{ 'common.sortBy' | translate }}
      </ion-button>
      <ng-template let-plan>
        <app-plan-row date="" [plan]="plan" [title]="plan.name">
          @if (may().visit_plan_approval_brisco_app) {
            <span class="name">{{ plan.owner_fullname }}</span>
          }
          {{ plan.start_date }} – {{ plan.end_date }}
        </app-plan-row>
      </ng-template>
      <ng-template #actions let-plan>
        @if (canDelete(plan)) {
          <ion-button
            fill="clear"
            color="danger"
            [attr.aria-label]="('buttons.delete' | translate) + ': ' + plan.name"
            (click)="deleteVisitPlan(plan)"
          >
            <ion-icon slot="icon-only" [icon]="icons.delete" aria-hidden="true" />
          </ion-button>
        }
      </ng-template>
      @if (may().visit_planning_brisco_app) {
        <app-footer-button
          [text]="'newVisitPlan.label' | translate"
          [icon]="icons.add"
          [disabled]="isBlocked()"
          (press)="createVisitPlan()"
        />
      }
    </app-list-page>
  `,
  styles: `
    ion-button {
      margin: 0;
    }

    .name {
      display: block;
      color: var(--ion-text-color);
      font-size: var(--app-text-body);
    }
  `,
})
export class SfaVisitPlanningPage extends BasePage {
  readonly may = permissions('visit_planning_brisco_app', 'visit_plan_approval_brisco_app');
  readonly orderBy = signal(ORDERS[0].value);
  readonly filters = new ListFilters(currentPlans(), values =>
    this.overlays.open(SfaVisitPlanningFilterComponent, values),
  );
  readonly list = new MemoryList<ListedPlan>(
    () => this.readPlans(),
    ({ name }) => name ?? '',
  );
  readonly icons = { add, delete: trashOutline, sort: swapVertical };

  private readonly plans = inject(VisitPlanService);
  private readonly router = inject(Router);
  private readonly storePlan = inject(StorePlanService);
  private readonly syncService = inject(SyncService);
  private readonly translator = inject(Translator);

  override ionViewWillEnter(): void {
    this.cleanSubscribers();
    this.subscribers = (['view:update', 'visit-plan:upserted'] as const).map(name =>
      this.events.subscribe(name, () => void this.list.reload()),
    );
    void this.list.reload();
  }

  /** While a long sync runs, plans are neither made nor deleted. */
  isBlocked(): boolean {
    return this.syncService.isDbWritingEventsBlocked();
  }

  canDelete(plan: VisitPlan): boolean {
    return isOpen(plan) && !this.isBlocked();
  }

  async openSortBy(): Promise<void> {
    const choices = ORDERS.map(async ({ text, value }) => ({ value, text: await this.translator.translate(text) }));
    const order = await this.overlays.choose('common.sortBy', await Promise.all(choices), this.orderBy());
    if (!order) return;
    this.orderBy.set(order);
    await this.list.reload();
  }

  open({ uuid }: VisitPlan): Promise<boolean> {
    return this.router.navigate(['/sfa/visit-planning/visit-plan-detail', uuid]);
  }

  async createVisitPlan(): Promise<void> {
    await this.overlays.open(SfaNewVisitPlanPopover, {}, 'bottom-popup');
  }

  async deleteVisitPlan(plan: VisitPlan): Promise<void> {
    const texts = 'visitPlanning.message.dialog.deletePlan';
    if (!(await this.utility.confirmRemoval(texts, 'common.buttons.ok'))) return;
    if (!(await this.storePlan.isStillOpen(plan))) return;
    await this.attempt(async () => {
      await this.plans.deleteP(plan);
      this.events.publish('visit-plan:updated');
      this.utility.presentI18nToast(`${texts}.success`, 'success');
    }, 'deleting-visit-plan');
    await this.list.reload();
  }

  private async readPlans(): Promise<ListedPlan[]> {
    if (!Object.values(this.may()).some(Boolean)) return [];
    const { status, ...days } = this.filters.values();
    const filterBy = status.length ? among('approval_status_id', status) : undefined;
    return this.plans.findVisitPlans(days, { orderBy: { query: this.orderBy() }, filterBy });
  }
}
