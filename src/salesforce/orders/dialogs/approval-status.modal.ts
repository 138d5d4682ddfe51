/*
 * Lists the approval steps kept for one direct order, read when the popup opens. The query joins
 * the approver's name and the text of the status, and a list in memory holds the rows. Two helpers
 * read a row's status, one for its style class and one to tell the request from the decisions.
 */
import { Component, inject, input, type OnInit } from '@angular/core';
import { IonContent } from '@ionic/angular';
import { TranslatePipe } from '@ngx-translate/core';
import { type Approval, ApprovalStepStatus } from '../../../data/entities/visits';
import { ApprovalService } from '../../../services/approvals/approval.service';
import { among, allOf, is, live } from '../../../data/sql/rules';
import { stdList, user } from '../../../services/common/joins';
import { ModelClassName } from '../../../services/common/model-classes';
import { CardComponent } from '../../../ui/card/card.component';
import { PageColumnComponent } from '../../../ui/card/page-column.component';
import { PopupHeaderComponent } from '../../../ui/header/popup-header.component';
import { ListEndComponent } from '../../../ui/list/list-end.component';
import { MemoryList } from '../../../ui/list/memory-list';
import { reply } from '../../../ui/overlay/reply';
import { DateFormatPipe } from '../../../ui/pipes/date-format.pipe';

type Step = Approval & { approver_fullname: string | null; approval_status_value: string | null };

/**
 * Partial, so a status may have no entry here; classOf then gives an empty class.
 */
const classes: Partial<Record<ApprovalStepStatus, string>> = {
  [ApprovalStepStatus.NONE]: 'submitted',
  [ApprovalStepStatus.OPEN]: 'pending',
  [ApprovalStepStatus.APPROVED]: 'approved',
  [ApprovalStepStatus.REJECTED]: 'rejected',
};

/** The steps of an order's approval: who decided what, and when. */
@Component({
  selector: 'approval-status',
  imports: [
    CardComponent,
    DateFormatPipe,
    IonContent,
    ListEndComponent,
    PageColumnComponent,
    PopupHeaderComponent,
    TranslatePipe,
  ],
  templateUrl: './approval-status.modal.html',
  styleUrl: './approval-status.modal.css',
})
export class ApprovalStatusModal implements OnInit {
  readonly directOrderId = input.required<number | null>();
  readonly reply = reply();
  /**
   * The reading function is passed uncalled: at this point neither the service below nor the
   * order's id has been set.
   */
  readonly approvalHistory = new MemoryList(
    () => this.readSteps(),
    step => step.comment,
  );

  private readonly approvals = inject(ApprovalService);

  ngOnInit(): void {
    // Not done in the constructor, since a required input throws when it is read before Angular
    // has set it.
    void this.approvalHistory.reload();
  }

  classOf({ status_id }: Step): string {
    return classes[status_id as ApprovalStepStatus] ?? '';
  }

  isRequest({ status_id, order }: Step): boolean {
    // The request is itself a step, with status NONE and an order of 0 or null. A step with order
    // 1 that still has status NONE is not one.
    return status_id === ApprovalStepStatus.NONE && !order;
  }

  private readSteps(): Promise<Step[]> {
    // The id alone would not do: approvals of other kinds of record, such as visit plans, may
    // carry the same number.
    const ofOrder = [
      is('approvable_type', ModelClassName.DIRECT_ORDER),
      among('approvable_id', [this.directOrderId()]),
    ];
    const joins = [
      { ...user('approver', 'approver_id'), columns: ['fullname'] },
      { ...stdList('approval_status', 'status_id'), columns: ['value'] },
    ];
    // The cast adds the joined columns to the type, so Step and the columns named above must be
    // changed together.
    return this.approvals.findLocalWhereP(allOf(live(), ...ofOrder), joins) as Promise<Step[]>;
  }
}
