import { Component, computed, inject, signal } from '@angular/core';
import { Router } from '@angular/router';
import { IonList } from '@ionic/angular';
import { TranslatePipe } from '@ngx-translate/core';
import { localToday } from '../../core/dates';
import { VisitPlanApprovalStatus } from '../../data/entities/visits';
import { CurrentUser } from '../../services/users/current-user';
import { VisitPlanService } from '../../services/visits/visit-plan.service';
import { BasePage } from '../../ui/base/base-page';
import { DateFieldComponent } from '../../ui/form/date-field.component';
import { TextFieldComponent } from '../../ui/form/text-field.component';
import { FooterAnswersComponent } from '../../ui/header/footer-answers.component';
import { PopupHeaderComponent } from '../../ui/header/popup-header.component';
import { reply } from '../../ui/overlay/reply';

/** Begins a plan of store visits: its name and days; the stores follow on its page. */
@Component({
  selector: 'sfa-new-visit-plan',
  imports: [
    DateFieldComponent,
    FooterAnswersComponent,
    IonList,
    PopupHeaderComponent,
    TextFieldComponent,
    TranslatePipe,
  ],
  template: `
    <app-popup-header [title]="'newVisitPlan.label' | translate" (closed)="reply.close()" />
    <ion-list>
      <app-text-field
        [attr.data-missing]="!planName() || null"
        [label]="'visitPlanning.message.dialog.addPlan.planName' | translate"
        [value]="planName()"
        (valueChange)="planName.set($event)"
      />
      <app-date-field
        [attr.data-missing]="!startDate() || null"
        [label]="'visitPlanning.startDate' | translate"
        [min]="today"
        [value]="startDate()"
        (valueChange)="setStart($event)"
      />
      <app-date-field
        [attr.data-missing]="!endDate() || null"
        [label]="'visitPlanning.endDate' | translate"
        [min]="startDate() || today"
        [value]="endDate()"
        (valueChange)="endDate.set($event)"
      />
    </ion-list>
    <app-footer-answers
      [no]="'common.buttons.cancel' | translate"
      [yes]="'common.buttons.ok' | translate"
      [disabled]="isBusy()"
      [lacks]="!canCreate()"
      (refused)="reply.close()"
      (confirmed)="toNewPlan()"
    />
  `,
})
export class SfaNewVisitPlanPopover extends BasePage {
  readonly reply = reply(() => [this.planName(), this.startDate(), this.endDate()]);
  readonly planName = signal('');
  readonly startDate = signal('');
  readonly endDate = signal('');
  readonly canCreate = computed(() => !!this.planName() && !!this.startDate() && !!this.endDate() && !this.isBusy());
  readonly today = localToday();

  private readonly plans = inject(VisitPlanService);
  private readonly router = inject(Router);
  private readonly user = inject(CurrentUser).user;

  /** A plan does not end before it begins. */
  setStart(day: string): void {
    this.startDate.set(day);
    if (this.endDate() && this.endDate() < day) this.endDate.set(day);
  }

  async toNewPlan(): Promise<void> {
    if (!this.canCreate()) return;
    await this.perform(async () => {
      const { uuid } = await this.plans.upsertLocalP({
        name: this.planName(),
        approval_status_id: VisitPlanApprovalStatus.DRAFT,
        start_date: this.startDate(),
        end_date: this.endDate(),
        owner_id: this.user()?.id ?? null,
      });
      this.events.publish('visit-plan:updated');
      await this.reply.answer();
      await this.router.navigate(['/sfa/visit-planning/visit-plan-detail', uuid]);
    }, 'creating-visit-plan');
  }
}
