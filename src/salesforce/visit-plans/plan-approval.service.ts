import { inject, Injectable } from '@angular/core';
import dayjs from 'dayjs';
import { shownTime, utcToLocal } from '../../core/dates';
import { ApprovalStepStatus, type VisitPlan, VisitPlanApprovalStatus } from '../../data/entities/visits';
import { AccountService } from '../../services/accounts/account.service';
import { ApprovalService } from '../../services/approvals/approval.service';
import { allOf, is, live } from '../../data/sql/rules';
import { AuthService } from '../../services/users/auth.service';
import { UserService } from '../../services/users/user.service';
import { StoreCalendarEventService } from '../../services/visits/store-calendar-event.service';
import { VisitPlanService } from '../../services/visits/visit-plan.service';
import { JobQueueService } from '../../sync/job-queue/job-queue.service';
import type { PlanFigures } from '../../visits/plan-status/plan-figures.component';

/** A line about the approval; the label is a translation key. */
export interface ApprovalLine {
  label: string;
  value: string | null | undefined;
}

const INFO = 'visitPlanningQuenta.message.info';
const SENT = 'visitPlanning.message.info';

/** Asks for a plan's approval, or for the request back. The server decides once the upload reaches it. */
@Injectable({ providedIn: 'root' })
export class PlanApprovalService {
  private readonly approvals = inject(ApprovalService);
  private readonly accounts = inject(AccountService);
  private readonly auth = inject(AuthService);
  private readonly events = inject(StoreCalendarEventService);
  private readonly jobQueue = inject(JobQueueService);
  private readonly plans = inject(VisitPlanService);
  private readonly users = inject(UserService);

  /** Who has the plan or has decided on it, and when; nothing for a draft. */
  async findLines(plan: VisitPlan): Promise<ApprovalLine[]> {
    const { id, approval_status_id: status, updated_at } = plan;
    const time = shownTime(updated_at);
    if (status === VisitPlanApprovalStatus.IN_APPROVAL) {
      return [
        {
          label: `${INFO}.submittedOn`,
          value: updated_at ? dayjs(utcToLocal(updated_at)).format('DD-MM-YYYY') : 'N/A',
        },
        { label: `${INFO}.approvedBy`, value: await this.findManager(plan) },
      ];
    }
    if (status === VisitPlanApprovalStatus.APPROVED) {
      const step = await this.approvals.findLastVisitPlanStep(id, ApprovalStepStatus.APPROVED);
      return [
        { label: `${INFO}.approvedOn`, value: time },
        { label: `${INFO}.approvedBy`, value: step?.approver_fullname },
      ];
    }
    if (status !== VisitPlanApprovalStatus.REJECTED) return [];
    const step = await this.approvals.findLastVisitPlanStep(id);
    return [
      { label: `${INFO}.rejectedOn`, value: time },
      { label: `${INFO}.rejectedBy`, value: step?.approver_fullname },
      { label: 'common.reason', value: step?.comment },
    ];
  }

  /** The manager decides by these figures. */
  async readFigures(plan: VisitPlan, number_planned_visits: number): Promise<PlanFigures> {
    const userId = (await this.auth.getAuthenticatedUserP())!.id!;
    const ownerId = plan.owner_id ?? undefined;
    return {
      number_planned_visits,
      number_total_visits: await this.plans.countNumberOfVisitsByPlan(plan),
      number_engagement_strategy_visits: await this.accounts.getEngagementTarget(ownerId),
      number_prospect_visits: await this.plans.countNumberOfProspectVisitsByPlan(plan),
      number_prospect_accounts: await this.accounts.getProspectAmount(ownerId),
      total_days_planned: await this.events.countTotalDaysPlanned(plan.uuid),
      number_accounts: await this.accounts.countWhereP(allOf(live(), is('owner_id', userId))),
      number_planned_accounts: await this.accounts.getPlannedAccounts(plan.uuid, userId),
      number_fully_planned_accounts: await this.accounts.getFullyPlannedAccounts(plan.uuid, userId),
    };
  }

  async submit({ uuid }: VisitPlan, figures: PlanFigures & { notes: string }, needsApproval: boolean): Promise<void> {
    await this.jobQueue.update(
      this.plans,
      uuid,
      { ...figures, request_approval: 1 },
      {
        finishMessage: { success: `${SENT}.${needsApproval ? 'visitPlanSumbitedForAproval' : 'visitPlanSumbited'}` },
        eventParams: { options: { syncVisits: false, syncApproval: true } },
      },
    );
  }

  /** The plan itself does not change, so it keeps its time. */
  async recall({ uuid }: VisitPlan): Promise<void> {
    await this.jobQueue.create(
      this.plans,
      { uuid, recall_approval: 1, noRefreshUpdateAt: true },
      { eventParams: { options: { updateView: true, syncVisits: false, syncApproval: true } } },
    );
  }

  private async findManager({ owner_id }: VisitPlan): Promise<string | null | undefined> {
    const owner = owner_id && (await this.users.findOneLocalP({ id: owner_id }));
    return owner && owner.manager_id ? (await this.users.findOneLocalP({ id: owner.manager_id }))?.fullname : null;
  }
}
