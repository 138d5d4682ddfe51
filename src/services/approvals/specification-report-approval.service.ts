/*
 * Defines which approval steps the inherited sync fetches for attachments: those changed since the
 * given date whose status is neither IGNORED nor NONE, with a limit of 1000.
 */
import { Injectable } from '@angular/core';
import { ApprovalStepStatus } from '../../data/entities/visits';
import type { RemoteFindParams } from '../../data/remote-params';
import { all, changedSince, equal, notIn } from '../../sync/remote-queries';
import { ModelClassName } from '../common/model-classes';
import { ApprovalService } from './approval.service';

/** Approval steps of specification reports. */
@Injectable({ providedIn: 'root' })
export class SpecificationReportApprovalService extends ApprovalService {
  override readonly modelStorageKey = 'report-approvals';

  /**
   * Needs nothing from the device, unlike the direct orders, whose query is built from the ids
   * stored there.
   */
  override async getRemoteParams(since: string): Promise<RemoteFindParams> {
    return {
      query: all(
        equal('approvable_type', 'string', ModelClassName.ATTACHMENT),
        notIn('status_id', 'integer', [ApprovalStepStatus.IGNORED, ApprovalStepStatus.NONE]),
        changedSince(since),
      ),
      limit: 1000,
    };
  }
}
