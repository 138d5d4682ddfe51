import { inject, Injectable } from '@angular/core';
import { Feedback } from '../../core/feedback';
import { LoggerService } from '../../core/logger.service';
import type { User } from '../../data/entities/accounts';
import { type Approval, ApprovalStepStatus, type VisitPlan, VisitPlanApprovalStatus } from '../../data/entities/visits';
import { ApprovalService } from '../../services/approvals/approval.service';
import { ModelClassName } from '../../services/common/model-classes';
import { VisitPlanService } from '../../services/visits/visit-plan.service';
import { VisitService } from '../../services/visits/visit.service';
import { JobQueueService } from '../../sync/job-queue/job-queue.service';

export interface PlanDecision {
  action: 'approve' | 'reject';
  /** Why the plan was rejected. */
  comment: string;
  /** The step that the manager has seen. Another one is not decided by him. */
  stepUuid?: string;
}

const DECISIONS = {
  approve: { step: ApprovalStepStatus.APPROVED, plan: VisitPlanApprovalStatus.APPROVED, told: 'Visit plan approved.' },
  reject: { step: ApprovalStepStatus.REJECTED, plan: VisitPlanApprovalStatus.REJECTED, told: 'Visit plan rejected.' },
};

type PlanKey = Pick<VisitPlan, 'id' | 'uuid' | 'name'>;

/** A manager's decision on a plan holds on his device at once; its upload tells the server. */
@Injectable({ providedIn: 'root' })
export class PlanDecisionService {
  private readonly approvalService = inject(ApprovalService);
  private readonly feedback = inject(Feedback);
  private readonly jobQueueService = inject(JobQueueService);
  private readonly logger = inject(LoggerService);
  private readonly visitPlanService = inject(VisitPlanService);
  private readonly visitService = inject(VisitService);

  /** Several managers may be asked about one plan: `which` names the approver or the step. */
  async findWaitingStep(
    { id }: Pick<VisitPlan, 'id'>,
    which: Partial<Pick<Approval, 'approver_id' | 'uuid'>> = {},
  ): Promise<Approval | null> {
    if (!id) return null;
    return this.approvalService.findOneLocalP({
      approvable_type: ModelClassName.VISIT_PLAN,
      approvable_id: id,
      status_id: ApprovalStepStatus.PENDING,
      deleted_at: null,
      ...which,
    });
  }

  /** The step tells the user when it has arrived, unless he is not to be disturbed. */
  async decide(plan: PlanKey, { action, comment, stepUuid }: PlanDecision, isQuiet = false): Promise<void> {
    const { uuid } = plan;
    const decision = DECISIONS[action];
    const step = await (stepUuid ? this.findUndecided(plan, stepUuid) : this.findWaitingStep(plan));
    if (!step && stepUuid) return;
    if (!step) throw new Error(`The visit plan ${uuid} has no step that waits for a decision.`);
    const options = { eventParams: { options: { showUiFeedback: !isQuiet } } };
    await this.jobQueueService.together(async together => {
      await together.update(this.approvalService, step.uuid, { comment, status_id: decision.step }, options);
      await together.update(this.visitPlanService, uuid, { approval_status_id: decision.plan });
      await this.visitService.updateIncorrectDraftVisitsStatus(visits => together.create(this.visitService, visits));
    });
    void this.logger.debug({ section: 'model', action: 'update', model_name: 'VisitPlan', uuid }, decision.told);
  }

  /** Somebody else is to decide; the plan goes on waiting. */
  async forward(
    plan: PlanKey,
    { uuid }: Approval,
    to: Pick<User, 'uuid' | 'fullname'>,
    comment: string,
  ): Promise<void> {
    if (!(await this.findUndecided(plan, uuid))) return;
    await this.jobQueueService.update(this.approvalService, uuid, {
      status_id: ApprovalStepStatus.REASSIGNED,
      reassign_user_uuid: to.uuid,
      comment: comment || `Approval reassigned to ${to.fullname}.`,
    });
  }

  /** A sync may have brought a colleague's decision while the user made his: then nothing is written, and he hears of it. */
  private async findUndecided(plan: PlanKey, uuid: string): Promise<Approval | null> {
    const { IN_APPROVAL: approval_status_id } = VisitPlanApprovalStatus;
    const isOpen = await this.visitPlanService.findOneLocalP({ uuid: plan.uuid, approval_status_id, deleted_at: null });
    const step = isOpen && (await this.findWaitingStep(plan, { uuid }));
    if (step) return step;
    const key = 'visitPlanDetail.message.approvalDataNotUpdated';
    this.feedback.presentI18nToast(key, 'warning', true, 'OK', { visitPlan: plan.name });
    return null;
  }
}
