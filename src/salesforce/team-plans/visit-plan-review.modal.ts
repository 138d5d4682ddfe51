/*
 * Shows one visit plan in a dialog and answers its opener with an approval or a rejection; it
 * stores nothing itself. On opening it reads the plan with its owner's name and looks up the
 * approval step that waits. That step's uuid travels with the answer, so that the decision can be
 * tied to the state the manager saw. The buttons to decide depend on the loaded plan's status, and
 * closing the dialog or backing out of a confirmation decides nothing.
 */
import { Component, computed, inject, input, type OnInit, signal } from '@angular/core';
import { IonButton, IonContent, IonFooter, IonToolbar } from '@ionic/angular';
import { TranslatePipe } from '@ngx-translate/core';
import { calendarOutline } from 'ionicons/icons';
import { Translator } from '../../core/translator';
import { type VisitPlan, VisitPlanApprovalStatus } from '../../data/entities/visits';
import { user } from '../../services/common/joins';
import { CurrentUser } from '../../services/users/current-user';
import { VisitPlanService } from '../../services/visits/visit-plan.service';
import { CardComponent } from '../../ui/card/card.component';
import { PageColumnComponent } from '../../ui/card/page-column.component';
import { UtilityService } from '../../ui/feedback/utility.service';
import { ShownValueComponent } from '../../ui/form/shown-value.component';
import { PopupHeaderComponent } from '../../ui/header/popup-header.component';
import { Overlays } from '../../ui/overlay/overlays.service';
import { reply } from '../../ui/overlay/reply';
import { PlanFiguresComponent } from '../../visits/plan-status/plan-figures.component';
import { type PlanDecision, PlanDecisionService } from '../../visits/approval/plan-decision.service';
import { RejectVisitPlanComponent } from './reject-visit-plan.popup';

type ReviewedPlan = VisitPlan & { created_by_fullname: string | null };

/** Shows a manager what a plan holds, and takes his decision while the plan waits for one. */
@Component({
  selector: 'visit-plan-review',
  imports: [
    CardComponent,
    IonButton,
    IonContent,
    IonFooter,
    IonToolbar,
    PageColumnComponent,
    PlanFiguresComponent,
    PopupHeaderComponent,
    ShownValueComponent,
    TranslatePipe,
  ],
  template: `
    <app-popup-header [title]="title()" [icon]="icon" (closed)="reply.close()" />
    <ion-content>
      <app-page-column>
        <app-card class="figures"><app-plan-figures [plan]="visitPlan()" /></app-card>
        <app-card>
          <app-shown-value
            [label]="'visitPlanReview.notes' | translate"
            [value]="visitPlan().notes || ('common.na' | translate)"
          />
        </app-card>
      </app-page-column>
    </ion-content>
    <ion-footer>
      <ion-toolbar>
        <div class="answers">
          <ion-button fill="outline" color="medium" (click)="reply.close()">
            {{ 'common.cancel' | translate }}
          </ion-button>
          @if (isWaiting()) {
            <ion-button color="danger" (click)="reject()">
              {{ 'visitPlanReview.options.reject' | translate }}
            </ion-button>
            <ion-button color="success" (click)="approve()">
              {{ 'visitPlanReview.options.approve' | translate }}
            </ion-button>
          }
        </div>
      </ion-toolbar>
    </ion-footer>
  `,
  styles: `
    .figures {
      padding: var(--app-space-1) var(--app-space-4);
    }
  `,
})
export class VisitPlanReviewComponent implements OnInit {
  /**
   * Angular sets a required input after construction, so it can be read from ngOnInit on but not
   * in a field initialiser.
   */
  readonly visitPlanUuid = input.required<string>();
  readonly reply = reply<PlanDecision>();
  /**
   * Starts out empty, which keeps isWaiting false and the two decision buttons hidden until the
   * plan is there.
   */
  readonly visitPlan = signal<Partial<ReviewedPlan>>({});
  /**
   * A plan "May" owned by Linh gives "May - Linh". The confirmation shows the same text.
   */
  readonly title = computed(() => `${this.visitPlan().name ?? ''} - ${this.visitPlan().created_by_fullname ?? ''}`);
  readonly isWaiting = computed(() => this.visitPlan().approval_status_id === VisitPlanApprovalStatus.IN_APPROVAL);
  readonly icon = calendarOutline;

  private readonly currentUser = inject(CurrentUser);
  private readonly decisions = inject(PlanDecisionService);
  private readonly overlays = inject(Overlays);
  private readonly translator = inject(Translator);
  private readonly utility = inject(UtilityService);
  private readonly visitPlanService = inject(VisitPlanService);
  /**
   * The step that was waiting when the plan was read, not when the button is pressed. It stays
   * undefined if none was found.
   */
  private stepUuid?: string;

  async ngOnInit(): Promise<void> {
    // The alias says created_by, but the join runs over owner_id, so the name shown is the
    // owner's.
    const owner = { ...user('created_by', 'owner_id'), columns: ['fullname'] };
    const plan = await this.visitPlanService.findOneLocalP({ uuid: this.visitPlanUuid() }, [owner]);
    // A plan that is not stored locally leaves the signal empty, and the dialog can then only be
    // closed.
    if (!plan) return;
    // A step meant for this very user comes first, and needs a signed-in user with an id. Only if
    // there is none does the next line take any waiting step of the plan.
    const own = await this.decisions.findWaitingStep(plan, { approver_id: this.currentUser.user()!.id! });
    this.stepUuid = (own ?? (await this.decisions.findWaitingStep(plan)))?.uuid;
    // Set last on purpose: this makes the decision buttons appear, and by then stepUuid has its
    // value.
    this.visitPlan.set(plan);
  }

  async approve(): Promise<void> {
    // Promise.all keeps the order of the keys, which the names on the left rely on.
    const [title, no, yes] = await Promise.all(
      ['visitPlanReview.message.approveAlert.title', 'common.buttons.cancel', 'common.buttons.confirm'].map(key =>
        this.translator.translate(key),
      ),
    );
    const isConfirmed = await this.utility.ask({ title, message: this.title(), buttons: { no, yes } });
    // An approval carries an empty comment; without a confirmation no answer is given and the
    // dialog stays open.
    if (isConfirmed) await this.reply.answer({ action: 'approve', comment: '', stepUuid: this.stepUuid });
  }

  /**
   * Asks for a reason instead of a confirmation. The reason goes out as the comment of the
   * decision, and a popover closed without one leaves the dialog as it was.
   */
  async reject(): Promise<void> {
    const answer = await this.overlays.openPopover(RejectVisitPlanComponent);
    if (answer) await this.reply.answer({ action: 'reject', comment: answer.reason, stepUuid: this.stepUuid });
  }
}
