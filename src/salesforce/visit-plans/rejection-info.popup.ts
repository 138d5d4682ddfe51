/*
 * Looks up the last approval step of a plan and shows when, by whom and why it was rejected. The
 * two buttons only answer with an action; the plan itself is changed by whoever opened the popup.
 * Until the step has been found, approval is null, so the title falls back to a general text and
 * the lines stay without values.
 */
import { Component, inject, input, type OnInit, signal } from '@angular/core';
import { IonButton, IonItem, IonLabel, IonList } from '@ionic/angular';
import { TranslatePipe } from '@ngx-translate/core';
import { ApprovalService, type VisitPlanStep } from '../../services/approvals/approval.service';
import { PopupHeaderComponent } from '../../ui/header/popup-header.component';
import { reply } from '../../ui/overlay/reply';
import { DateFormatPipe } from '../../ui/pipes/date-format.pipe';

/** Why a plan was rejected, and what to do with it now. */
@Component({
  selector: 'rejection-info-popup',
  imports: [DateFormatPipe, IonButton, IonItem, IonLabel, IonList, PopupHeaderComponent, TranslatePipe],
  template: `
    <app-popup-header [title]="approval()?.visit_plan_name || ('common.na' | translate)" (closed)="reply.close()" />
    <ion-list>
      @for (line of lines; track line.label) {
        <ion-item lines="full">
          <ion-label class="ion-text-wrap">
            <p>{{ line.label | translate }}</p>
            @if (line.value === 'updated_at') {
              {{ approval()?.updated_at | dateFormat: 'YYYY-MM-DD HH:mm' : true }}
            } @else {
              {{ approval()?.[line.value] }}
            }
          </ion-label>
        </ion-item>
      }
    </ion-list>
    <div class="answers">
      <ion-button fill="outline" color="danger" (click)="reply.answer({ action: 'delete' })">
        {{ 'common.delete' | translate }}
      </ion-button>
      <ion-button (click)="reply.answer({ action: 'adjust' })">{{ 'common.adjust' | translate }}</ion-button>
    </div>
  `,
})
export class RejectionInfoPopup implements OnInit {
  /** The plan's server id. */
  readonly visitPlanId = input.required<number | null>();
  /**
   * Closing from the header gives no action, so the opener has to cope with a missing answer.
   */
  readonly reply = reply<{ action: 'delete' | 'adjust' }>();
  readonly approval = signal<VisitPlanStep | null>(null);
  /**
   * Each value names a field of the step, which the template reads by that name. The const
   * assertion keeps the names as literal types; as plain strings they could not index the step in
   * a strictly typed template.
   */
  readonly lines = [
    { label: 'visitPlanningQuenta.message.info.rejectedOn', value: 'updated_at' },
    { label: 'visitPlanningQuenta.message.info.rejectedBy', value: 'approver_fullname' },
    { label: 'common.reason', value: 'comment' },
  ] as const;

  private readonly approvals = inject(ApprovalService);

  /**
   * The required input can be read here but not yet in the constructor, because Angular sets
   * inputs after constructing the component.
   */
  async ngOnInit(): Promise<void> {
    this.approval.set(await this.approvals.findLastVisitPlanStep(this.visitPlanId()));
  }
}
