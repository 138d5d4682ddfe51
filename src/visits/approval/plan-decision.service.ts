import { inject, Injectable } from '@angular/core';
import { LoggerService } from '../../core/logger.service';
import { ApprovalStepStatus, type VisitPlan, VisitPlanApprovalStatus } from '../../data/entities/visits';
import { ApprovalService } from '../../services/approvals/approval.service';
import { ModelClassName } from '../../services/common/model-classes';
import { VisitPlanService } from '../../services/visits/visit-plan.service';
import { VisitService } from '../../services/visits/visit.service';
import { JobQueueService } from '../../sync/job-queue/job-queue.service';

export interface PlanDecision {
  action: 'approve' | 'reject';
  /** Why the plan was rejected. */
  comment: string;
}

const DECISIONS = {
  approve: { step: ApprovalStepStatus.APPROVED, plan: VisitPlanApprovalStatus.APPROVED, told: 'Visit plan approved.' },
  reject: { step: ApprovalStepStatus.REJECTED, plan: VisitPlanApprovalStatus.REJECTED, told: 'Visit plan rejected.' },
};

/** A manager's decision on a plan holds on his device at once; its upload tells the server. */
@Injectable({ providedIn: 'root' })
export class PlanDecisionService {
  private readonly approvalService = inject(ApprovalService);
  private readonly jobQueueService = inject(JobQueueService);
  private readonly logger = inject(LoggerService);
  private readonly visitPlanService = inject(VisitPlanService);
  private readonly visitService = inject(VisitService);

  async decide({ id, uuid }: Pick<VisitPlan, 'id' | 'uuid'>, { action, comment }: PlanDecision): Promise<void> {
    const decision = DECISIONS[action];
    const step = await this.approvalService.findOneLocalP({
      approvable_type: ModelClassName.VISIT_PLAN,
      approvable_id: id,
      status_id: ApprovalStepStatus.PENDING,
      deleted_at: null,
    });
    if (!step) throw new Error(`The visit plan ${uuid} has no step that waits for a decision.`);
    await this.jobQueueService.together(async together => {
      await together.update(this.approvalService, step.uuid, { comment, status_id: decision.step });
      await together.update(this.visitPlanService, uuid, { approval_status_id: decision.plan });
      await this.visitService.updateIncorrectDraftVisitsStatus(visits => together.create(this.visitService, visits));
    });
    void this.logger.debug({ section: 'model', action: 'update', model_name: 'VisitPlan', uuid }, decision.told);
  }
}
