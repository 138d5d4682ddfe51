import { Injectable, inject } from '@angular/core';
import { isRefusal } from '../../core/failure';
import { Feedback } from '../../core/feedback';
import { LoggerService } from '../../core/logger.service';
import { DatabaseService } from '../../data/database.service';
import { Attendee, CalendarEvent, Visit, type VisitPlan, VisitPlanApprovalStatus } from '../../data/entities/visits';
import { readEdits } from '../../data/local-edits';
import { isHidden } from '../../data/row-stamps';
import { allOf, among, is, where } from '../../data/sql/rules';
import { ApprovalService } from '../../services/approvals/approval.service';
import { findDependants, removeRows } from '../../services/common/cascade';
import { ModelClassName } from '../../services/common/model-classes';
import { CalendarEventService } from '../../services/visits/calendar-event.service';
import { VisitAttendeeService } from '../../services/visits/visit-attendee.service';
import { VisitPlanService } from '../../services/visits/visit-plan.service';
import { VisitService } from '../../services/visits/visit.service';
import { findOnServer } from '../../sync/find-on-server';
import { all, equal, isIn } from '../../sync/remote-queries';
import type { Row } from '../../sync/remote-resource';
import { uploadAll } from '../../sync/upload-all';

export interface ReloadRequest {
  model: Pick<VisitPlan, 'uuid' | 'name'>;
  logSection: string;
  /** A decision or deletion that was refused has changed visits here which must not go up. */
  discardVisitChanges: boolean;
  /** But for what was noted for visits that the plan still has. */
  keepEdits?: boolean;
}

const { APPROVED, DRAFT, IN_APPROVAL } = VisitPlanApprovalStatus;

/** Brings a visit plan up to date after the server has refused what was asked for it, or would have to. */
@Injectable({ providedIn: 'root' })
export class VisitPlanReloadService {
  private readonly logger = inject(LoggerService);
  private readonly feedback = inject(Feedback);
  private readonly databaseService = inject(DatabaseService);
  private readonly visitPlanService = inject(VisitPlanService);
  private readonly visitService = inject(VisitService);
  private readonly approvalService = inject(ApprovalService);
  private readonly calendarEventService = inject(CalendarEventService);
  private readonly attendeeService = inject(VisitAttendeeService);

  /**
   * The manager judges the plan as it was submitted. When another device has done that, visits that were added, moved or
   * taken out here since are given up and the user told; nothing of it may go up. What he has noted for the others stays.
   */
  async isSubmittedElsewhere(plan: VisitPlan, logSection: string): Promise<boolean> {
    const isOpenHere = plan.approval_status_id === DRAFT || plan.deleted_at || plan.request_approval;
    if (!plan.id || !isOpenHere || !(await this.isSubmitted(plan))) return false;
    // The answer to this device's own request was lost.
    if (plan.request_approval && !plan.deleted_at && !(await this.hasUnsentChanges(plan))) {
      await this.updateLocalVisitPlanWithRemote({ model: plan, logSection, discardVisitChanges: false });
      return false;
    }
    await this.tellAndReload({ model: plan, logSection, discardVisitChanges: true, keepEdits: true });
    return true;
  }

  /**
   * Another device may have deleted the plan while the user went on with it here. What he has entered would show nowhere
   * without it, so it goes up again with the visits that it still has here. Answers the server's plan.
   */
  async bringBackDeleted(plan: VisitPlan): Promise<Row | null> {
    const server = await findOnServer(this.visitPlanService, { uuid: plan.uuid }).catch((error: unknown) => {
      if (isRefusal(error)) return undefined;
      throw error;
    });
    if (server !== null || (plan.deleted_at && !isHidden(plan))) return server ?? null;
    const visits = await this.visitService.findLocalP({ visit_plan_uuid: plan.uuid, deleted_at: null });
    if (![plan, ...visits].some(record => record.needsSync())) return null;
    await this.visitPlanService.updateLocal(plan.uuid, { deleted_at: null });
    for (const { uuid } of visits) await this.visitService.updateLocal(uuid, {});
    return null;
  }

  /** Before a full sync sends plans and their visits: it would take over the plan's state and the changes would go on. */
  async giveUpChangesOfSubmitted(): Promise<void> {
    const drafts = await this.visitPlanService.findLocalWhereP(
      allOf(where('id', '!=', null), is('approval_status_id', DRAFT), is('request_approval', 0)),
    );
    const visits = await this.visitService.findLocalWhereP(
      allOf(
        among(
          'visit_plan_uuid',
          drafts.map(({ uuid }) => uuid),
        ),
      ),
    );
    const changed = new Set(visits.filter(visit => visit.needsSync()).map(({ visit_plan_uuid }) => visit_plan_uuid));
    const edited = drafts.filter(plan => changed.has(plan.uuid) || plan.needsSync());
    await uploadAll(edited, async plan => void (await this.isSubmittedElsewhere(plan, 'full-sync')));
  }

  async tellAndReload(request: ReloadRequest): Promise<void> {
    const key = 'visitPlanDetail.message.approvalDataNotUpdated';
    this.feedback.presentI18nToast(key, 'warning', true, 'OK', { visitPlan: request.model.name });
    await this.updateLocalVisitPlanWithRemote(request);
  }

  async updateLocalVisitPlanWithRemote(request: ReloadRequest): Promise<void> {
    const { model, logSection, discardVisitChanges, keepEdits } = request;
    const { uuid } = model;
    const { visits = [], ...plan } = await this.visitPlanService.findOneRemoteP({
      uuid,
      options: { findVisits: true },
    });
    const approvals = await this.approvalService.findRemoteP({
      query: all(
        equal('approvable_type', 'string', ModelClassName.VISIT_PLAN),
        equal('approvable_id', 'integer', plan['id']),
      ),
    });
    const numbers = { visits_number: visits.length, approvals_number: approvals.length };
    const details = { visit_plan_uuid: uuid, section: logSection, ...numbers };
    void this.logger.debug(details, 'Updating model with latest remote info.');
    const settled = { ...plan, request_approval: 0, recall_approval: 0 };
    await this.visitPlanService.storeFromServer([settled], { guarded: false });
    const noted = keepEdits ? await this.findNoted(visits) : new Set<string>();
    const others = visits.filter(visit => !noted.has(visit.uuid));
    await this.visitService.storeFromServer(others, { guarded: !discardVisitChanges });
    await this.approvalService.storeFromServer(approvals, { guarded: false });
    if (!discardVisitChanges) return;
    await this.reloadMeetings(visits);
    await this.removeOthers(uuid, visits);
  }

  /** Those with changes of their own; their order is a matter of the plan. The next upload merges them. */
  private async findNoted(visits: Row[]): Promise<Set<string>> {
    const stored = await this.visitService.readStored(visits);
    const live = [...stored].filter(([, { deleted_at }]) => !deleted_at).map(([uuid]) => uuid);
    const edits = await readEdits(this.visitService.getEntityManager(), live);
    const isNoted = (uuid: string) => Object.keys(edits.get(uuid) ?? {}).some(name => name !== 'sort_order');
    return new Set(live.filter(isNoted));
  }

  private async hasUnsentChanges(plan: VisitPlan): Promise<boolean> {
    const visits = await this.visitService.findLocalP({ visit_plan_uuid: plan.uuid });
    const ofVisits = among(
      'eventable_uuid',
      visits.map(({ uuid }) => uuid),
    );
    const events = await this.calendarEventService.findLocalWhereP(allOf(ofVisits));
    return [plan, ...visits, ...events].some(record => record.needsSync());
  }

  private async isSubmitted(plan: VisitPlan): Promise<boolean> {
    const server = await this.bringBackDeleted(plan);
    const status = server?.['approval_status_id'];
    return status === IN_APPROVAL || status === APPROVED;
  }

  /** Visits that the server's plan does not have, with what belongs to them. */
  private async removeOthers(planUuid: string, visits: Row[]): Promise<void> {
    const known = new Set(visits.map(({ uuid }) => uuid));
    const others = (await this.visitService.findLocalP({ visit_plan_uuid: planUuid })).filter(
      ({ uuid }) => !known.has(uuid),
    );
    if (!others.length) return;
    const values = others.map(({ uuid }) => uuid);
    const links = [
      { type: CalendarEvent, column: 'eventable_uuid' },
      { type: Attendee, column: 'targetable_uuid' },
    ];
    for (const { type, column } of links) {
      await removeRows(
        this.databaseService,
        type,
        await findDependants(this.databaseService, { type, column, values }),
      );
    }
    await removeRows(this.databaseService, Visit, others);
  }

  /** Events and attendees go with deleted visits and come back with them. */
  private async reloadMeetings(visits: Row[]): Promise<void> {
    if (!visits.length) return;
    const ofVisits = isIn(
      'eventable_uuid',
      'string',
      visits.map(({ uuid }) => uuid),
    );
    const events = await this.calendarEventService.findRemoteP({ limit: 1000, query: all(ofVisits) });
    await this.calendarEventService.storeFromServer(events, { guarded: false });
    const kept = await this.attendeeService.attendeesOf(visits.map(({ id }) => id as number));
    await this.attendeeService.storeFromServer(await this.attendeeService.findRemoteP(kept), { guarded: false });
  }
}
