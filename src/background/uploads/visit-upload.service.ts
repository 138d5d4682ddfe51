import { Injectable, inject } from '@angular/core';
import { LoggerService } from '../../core/logger.service';
import { type CalendarEvent, type Visit, type VisitPlan, VisitStatus } from '../../data/entities/visits';
import { allOf, among, anyOf, live, where } from '../../data/sql/rules';
import { ApprovalService } from '../../services/approvals/approval.service';
import { AuthService } from '../../services/users/auth.service';
import { CalendarEventService } from '../../services/visits/calendar-event.service';
import { StoreVisitService } from '../../services/visits/store-visit.service';
import { VisitAttendeeService } from '../../services/visits/visit-attendee.service';
import { VisitPlanService } from '../../services/visits/visit-plan.service';
import { VisitService } from '../../services/visits/visit.service';
import { JobQueueService } from '../../sync/job-queue/job-queue.service';
import type { JobOutcome } from '../../sync/job-queue/job-request';
import { all, isIn, notEqual } from '../../sync/remote-queries';
import { uploadAll } from '../../sync/upload-all';
import { SyncType } from '../sync-info';
import type { SingleEntitySyncOptions } from './single-entity-options';
import { VisitPlanReloadService } from './visit-plan-reload.service';

/** Differences in these members do not count when a plan is compared with the server. */
const NOT_COMPARED = [
  'request_approval',
  'recall_approval',
  'request_cancellation',
  'modified_by_id',
  'synced_at',
  'updated_at',
  'created_by_id',
  'deleted_at',
  'created_at',
  'owner_id',
  'approval_status_id',
];

interface VisitPlanOptions extends SingleEntitySyncOptions {
  syncVisits?: boolean;
  syncApproval?: boolean;
}

interface VisitOptions extends SingleEntitySyncOptions {
  syncCalendarEvent?: boolean;
  syncAttendees?: boolean;
}

/** Plan, visit, event and attendees go up in this order: each names the server's id of the one before. */
@Injectable({ providedIn: 'root' })
export class VisitUploadService {
  private readonly logger = inject(LoggerService);
  private readonly authService = inject(AuthService);
  private readonly approvalService = inject(ApprovalService);
  private readonly visitPlanService = inject(VisitPlanService);
  private readonly visitService = inject(VisitService);
  private readonly storeVisitService = inject(StoreVisitService);
  private readonly calendarEventService = inject(CalendarEventService);
  private readonly attendeeService = inject(VisitAttendeeService);
  private readonly jobQueue = inject(JobQueueService);
  private readonly reload = inject(VisitPlanReloadService);

  async singleEntitySyncVisitPlan(visitPlan: VisitPlan, options: VisitPlanOptions = {}): Promise<JobOutcome | void> {
    const { syncVisits = true, syncApproval = false } = options;
    const { uuid } = visitPlan;
    if (await this.reload.isSubmittedElsewhere(visitPlan, SyncType.SINGLE_ENTITY)) return { refused: true };
    if (visitPlan.request_approval && !visitPlan.deleted_at) await this.compareWithServer(uuid);
    const current = (await this.visitPlanService.findOneLocalP({ uuid })) ?? visitPlan;
    // Without the deleted plan a later try would not find its visits any more.
    if (current.deleted_at && syncVisits) await this.sendVisits(current, options);
    await this.visitPlanService.singleEntitySync(current, options);
    if (syncApproval && !(await this.sendApproval(current))) return { refused: true };
    if (!current.deleted_at && syncVisits) await this.sendVisits(current, options);
  }

  private async sendVisits({ uuid }: VisitPlan, options: VisitPlanOptions): Promise<void> {
    const visits = await this.storeVisitService.findLocalP({ visit_plan_uuid: uuid });
    const details = { section: SyncType.SINGLE_ENTITY, sync_id: options.syncId, number: visits.length };
    void this.logger.info(details, 'Found visits of Visit Plan');
    await uploadAll(visits, visit => this.sendVisit(visit, options));
  }

  async singleEntitySyncVisit(visit: Visit, options: VisitOptions = {}): Promise<JobOutcome | void> {
    if (await this.isPlanClosed(visit)) return { refused: true };
    const isDraft = visit.status_id === VisitStatus.DRAFT && visit.visit_plan_uuid;
    const plan = isDraft ? await this.visitPlanService.findOneLocalP({ uuid: visit.visit_plan_uuid! }) : null;
    // Gone on the server, it comes back with all of its visits.
    if (plan?.id && plan.needsSync() && !plan.deleted_at) {
      // Should this try end between two of them, the plan's own job sends the rest.
      if (!this.jobQueue.isUploadQueued(plan.uuid)) await this.jobQueue.dispatchSingleEntitySync(plan);
      return this.singleEntitySyncVisitPlan(plan);
    }
    await this.sendVisit(visit, options);
  }

  /** Its visit goes along when it is due, too: one that another device has deleted comes back with its new time. */
  async singleEntitySyncCalendarEvent(event: CalendarEvent, options: SingleEntitySyncOptions = {}): Promise<void> {
    await this.calendarEventService.singleEntitySync(event, options);
    const visit = await this.visitService.findOneLocalP({ uuid: event.eventable_uuid ?? '', deleted_at: null });
    if (visit && (await this.isWaiting(visit))) await this.singleEntitySyncVisit(visit, options);
  }

  /** An earlier try may have sent the visit and failed before its people. */
  private async isWaiting(visit: Visit): Promise<boolean> {
    const attendees = await this.attendeeService.getVisitAttendeesP({ visit, ingnoreDeleted: false });
    return [visit, ...attendees].some(record => record.needsSync());
  }

  /** A visit comes to a plan or leaves it only as long as nobody judges the plan. */
  private async isPlanClosed(visit: Visit): Promise<boolean> {
    if (visit.status_id !== VisitStatus.DRAFT || !visit.needsSync() || !visit.visit_plan_uuid) return false;
    const plan = await this.visitPlanService.findOneLocalP({ uuid: visit.visit_plan_uuid });
    if (!plan) return false;
    const isMove = !visit.id || visit.deleted_at;
    if (isMove) return this.reload.isSubmittedElsewhere(plan, SyncType.SINGLE_ENTITY);
    await this.reload.bringBackDeleted(plan);
    return false;
  }

  private async sendVisit(visit: Visit, options: VisitOptions): Promise<void> {
    const { syncCalendarEvent = true, syncAttendees = true } = options;
    await this.checkIfVisitPlanWasRemoteCreated(visit);
    await this.visitService.singleEntitySync(visit, options);
    if (syncCalendarEvent) {
      const event = await this.calendarEventService.findOneLocalP({ eventable_uuid: visit.uuid });
      if (event) await this.calendarEventService.singleEntitySync(event, options);
    }
    if (!syncAttendees) return;
    const attendees = await this.attendeeService.getVisitAttendeesP({ visit, ingnoreDeleted: false });
    for (const attendee of attendees) await this.attendeeService.singleEntitySync(attendee, options);
  }

  async checkIfVisitPlanWasRemoteCreated({ uuid, visit_plan_uuid }: Visit): Promise<void> {
    const plan = visit_plan_uuid ? await this.visitPlanService.findOneLocalP({ uuid: visit_plan_uuid }) : null;
    if (!plan || plan.id) return;
    const details = { section: 'singleEntitySyncVisit', visit_uuid: uuid, visit_plan_uuid };
    void this.logger.debug(details, 'Visit Plan was not remote created yet.');
    await this.singleEntitySyncVisitPlan(plan, { syncVisits: false });
  }

  async compareCalendarEventObjects(visitUuids: string[], leftOut: string[] = []): Promise<void> {
    if (!visitUuids.length) return;
    await this.calendarEventService.compareLocalAndRemoteModels(
      leftOut,
      [],
      { limit: 1000, query: all(isIn('eventable_uuid', 'string', visitUuids)) },
      allOf(among('eventable_uuid', visitUuids), live()),
    );
  }

  /**
   * Attendees that this device never keeps are no matter of its user and stay on the server. The server itself makes
   * the user take part in his visits, so he is left out on both sides.
   */
  async compareAttendeeObjects(visitIds: number[], leftOut: string[] = []): Promise<void> {
    if (!visitIds.length) return;
    const user = await this.authService.getAuthenticatedUserP();
    const visits = await this.visitService.findLocalWhereP(allOf(among('id', visitIds)));
    const uuids = visits.map(({ uuid }) => uuid);
    const kept = await this.attendeeService.attendeesOf(visitIds);
    await this.attendeeService.compareLocalAndRemoteModels(
      leftOut,
      [],
      { ...kept, query: all(kept.query!, notEqual('attendable_id', 'integer', user?.id)) },
      allOf(
        anyOf(among('targetable_id', visitIds), among('targetable_uuid', uuids)),
        where('attendable_id', '!=', user?.id),
        live(),
      ),
    );
  }

  /** The manager must see exactly the plan that the user submits. */
  private async compareWithServer(planUuid: string): Promise<void> {
    await this.visitPlanService.compareLocalAndRemoteModel(planUuid, NOT_COMPARED);
    const { allUuids, allIds } = await this.visitService.updateVisistsAndRelated(planUuid, NOT_COMPARED);
    await this.compareCalendarEventObjects(allUuids, NOT_COMPARED);
    await this.compareAttendeeObjects(allIds, NOT_COMPARED);
    await this.countAgain(planUuid);
  }

  /** Visits count once the server knows their events: those planned offline were missing when the plan was submitted. */
  private async countAgain(uuid: string): Promise<void> {
    const plan = await this.visitPlanService.findOneLocalP({ uuid });
    if (!plan || plan.number_total_visits === null) return;
    const number_total_visits = await this.visitPlanService.countNumberOfVisitsByPlan(plan);
    const number_planned_visits = await this.visitPlanService.countNumberOfEngagementVisitsByPlan(plan);
    const isSame =
      plan.number_total_visits === number_total_visits && plan.number_planned_visits === number_planned_visits;
    if (!isSame) await this.visitPlanService.updateLocal(uuid, { number_total_visits, number_planned_visits });
  }

  /** False when the server refused; the plan then shows what the server knows. */
  private async sendApproval(model: VisitPlan): Promise<boolean> {
    const logSection = SyncType.SINGLE_ENTITY;
    const options = { showUiFeedback: true };
    const visitPlanUuid = model.uuid;
    const refused = await this.approvalService.synchroniseVisitPlanApprovals({ visitPlanUuid, logSection, options });
    if (!refused.length) return true;
    await this.reload.tellAndReload({ model, logSection, discardVisitChanges: false });
    return false;
  }
}
