import { Injectable, inject } from '@angular/core';
import { isNetworkFailure, isUnprocessable } from '../../core/failure';
import { Feedback } from '../../core/feedback';
import { LoggerService } from '../../core/logger.service';
import { serializeError } from '../../core/serialize-error';
import { type Approval, ApprovalStepStatus } from '../../data/entities/visits';
import { ApprovalService } from '../../services/approvals/approval.service';
import { ModelClassName } from '../../services/common/model-classes';
import { VisitPlanService } from '../../services/visits/visit-plan.service';
import type { JobOutcome } from '../../sync/job-queue/job-request';
import type { SingleEntitySyncOptions } from './single-entity-options';
import { VisitPlanReloadService } from './visit-plan-reload.service';

interface ApprovalOptions extends SingleEntitySyncOptions {
  showUiFeedback?: boolean;
}

const section = 'singleEntitySyncApproval';

const told: Partial<Record<number, string>> = {
  [ApprovalStepStatus.APPROVED]: 'approved',
  [ApprovalStepStatus.REJECTED]: 'rejected',
};

/** Sends what a manager has decided. */
@Injectable({ providedIn: 'root' })
export class ApprovalUploadService {
  private readonly logger = inject(LoggerService);
  private readonly feedback = inject(Feedback);
  private readonly approvalService = inject(ApprovalService);
  private readonly visitPlanService = inject(VisitPlanService);
  private readonly reload = inject(VisitPlanReloadService);

  async singleEntitySyncApproval(approval: Approval, options: ApprovalOptions = {}): Promise<JobOutcome | void> {
    try {
      await this.approvalService.singleEntitySync(approval, options);
    } catch (error) {
      await this.settleRefusal(approval, error);
      return { refused: true };
    }
    const text = told[approval.status_id!];
    if (text && (options.showUiFeedback ?? true)) {
      this.feedback.presentI18nToast(`visitPlanListTeam.message.info.${text}`, 'success');
    }
  }

  /** Throws what a later try may mend. */
  private async settleRefusal(approval: Approval, error: unknown): Promise<void> {
    if (approval.approvable_type !== ModelClassName.VISIT_PLAN || isNetworkFailure(error)) throw error;
    const details = { error: serializeError(error), model_name: 'Approval', section };
    const model = await this.visitPlanService.findOneLocalP({ id: approval.approvable_id, deleted_at: null });
    if (!model) {
      void this.logger.warn({ ...details, approval: JSON.stringify(approval) }, 'Model was probably deleted');
      return;
    }
    if (!isUnprocessable(error)) throw error;
    void this.logger.debug(details, 'Approval probably not update locally.');
    await this.reload.tellAndReload({ model, logSection: section, discardVisitChanges: true });
  }
}
