import { Component, effect, inject, input, output, signal } from '@angular/core';
import { IonButton } from '@ionic/angular';
import { TranslatePipe } from '@ngx-translate/core';
import type { User } from '../../data/entities/accounts';
import { type Approval, type VisitPlan, VisitPlanApprovalStatus } from '../../data/entities/visits';
import { CurrentUser } from '../../services/users/current-user';
import { UserService } from '../../services/users/user.service';
import { BasePage } from '../../ui/base/base-page';
import { CardComponent } from '../../ui/card/card.component';
import { ShownValueComponent } from '../../ui/form/shown-value.component';
import { TextFieldComponent } from '../../ui/form/text-field.component';
import { DateFormatPipe } from '../../ui/pipes/date-format.pipe';
import { askBeforeLosing } from '../../ui/unsaved/unsaved-input';
import { SelectUserPopup } from '../../visits/account-picker/select-user.popup';
import { PlanDecisionService } from '../../visits/approval/plan-decision.service';

const UNEXPLAINED = 'visitPlanDetail.message.dialog.rejectWithoutRemark';

/** Shows only when the plan waits for the signed-in user: he approves it, rejects it or hands it on. */
@Component({
  selector: 'app-plan-approval',
  imports: [CardComponent, DateFormatPipe, IonButton, ShownValueComponent, TextFieldComponent, TranslatePipe],
  template: `
    @if (approval(); as step) {
      <app-card fields>
        <app-shown-value [label]="'visitPlanDetail.salesRep' | translate" [value]="plan().owner_fullname" />
        <app-shown-value
          [label]="'visitPlanDetail.timeSubmitted' | translate"
          [value]="step.created_at | dateFormat: 'LL' : true"
        />
        <app-text-field
          [label]="'visitPlanDetail.approvalRemarks' | translate"
          [rows]="2"
          [value]="remarks()"
          (valueChange)="remarks.set($event)"
        />
        <div class="answers">
          <ion-button color="success" [disabled]="!canDecide() || isBusy()" (click)="decide('approve')">
            {{ 'visitPlanDetail.approve' | translate }}
          </ion-button>
          <ion-button fill="outline" [disabled]="!canDecide() || isBusy()" (click)="forwardApproval()">
            {{ 'visitPlanDetail.forward' | translate }}
          </ion-button>
          <ion-button color="danger" fill="outline" [disabled]="!canDecide() || isBusy()" (click)="decide('reject')">
            {{ 'visitPlanDetail.reject' | translate }}
          </ion-button>
        </div>
      </app-card>
    }
  `,
  styles: `
    :host:empty {
      display: none;
    }

    .answers {
      grid-column: 1 / -1;
    }
  `,
})
export class PlanApprovalComponent extends BasePage {
  readonly plan = input.required<VisitPlan & { owner_fullname?: string | null }>();
  readonly canDecide = input(true);
  readonly decided = output();
  readonly approval = signal<Approval | null>(null);
  readonly remarks = signal('');

  private readonly currentUser = inject(CurrentUser);
  private readonly decisions = inject(PlanDecisionService);
  private readonly users = inject(UserService);

  constructor() {
    super();
    effect(() => void this.load(this.plan()));
    askBeforeLosing(() => this.remarks());
  }

  decide(action: 'approve' | 'reject'): Promise<void> {
    const { uuid: stepUuid } = this.approval()!;
    return this.act(async () => {
      const isUnexplained = action === 'reject' && !this.remarks().trim();
      if (isUnexplained && !(await this.utility.confirmRemoval(UNEXPLAINED, 'visitPlanDetail.reject'))) return;
      const comment = isUnexplained ? 'Visit Plan rejected without comment.' : this.remarks();
      await this.decisions.decide(this.plan(), { action, comment, stepUuid }, true);
      this.remarks.set('');
    });
  }

  forwardApproval(): Promise<void> {
    const step = this.approval()!;
    return this.act(async () => {
      const own = this.currentUser.user()!.id;
      // An empty list would offer everybody.
      const userIds = [0, ...(await this.users.getApproverIds()).filter(id => id !== own)];
      const user = (await this.overlays.open(SelectUserPopup, { userIds }))?.selectedUser;
      if (!user?.uuid) return;
      await this.decisions.forward(this.plan(), step, user as User, this.remarks());
      this.remarks.set('');
    });
  }

  private async load(plan: VisitPlan): Promise<void> {
    // A step can be left over from an approval that has ended.
    const isWaiting = plan.approval_status_id === VisitPlanApprovalStatus.IN_APPROVAL;
    const own = { approver_id: this.currentUser.user()!.id! };
    const step = isWaiting ? await this.decisions.findWaitingStep(plan, own) : null;
    if (plan === this.plan()) this.approval.set(step);
  }

  /** Also after a failure the page shows how the plan stands. */
  private act(work: () => Promise<void>): Promise<void> {
    return this.perform(async () => {
      await this.attempt(work, 'deciding-on-visit-plan');
      this.decided.emit();
    });
  }
}
