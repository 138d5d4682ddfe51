import { Injectable, inject } from '@angular/core';
import { Feedback } from '../../core/feedback';
import { LoggerService } from '../../core/logger.service';
import type { VisitPlan } from '../../data/entities/visits';
import { ApprovalService } from '../../services/approvals/approval.service';
import { ModelClassName } from '../../services/common/model-classes';
import { CalendarEventService } from '../../services/visits/calendar-event.service';
import { VisitAttendeeService } from '../../services/visits/visit-attendee.service';
import { VisitPlanService } from '../../services/visits/visit-plan.service';
import { VisitService } from '../../services/visits/visit.service';
import { all, equal, isIn } from '../../sync/remote-queries';
import type { Row } from '../../sync/remote-resource';

export interface ReloadRequest {
  model: Pick<VisitPlan, 'uuid' | 'name'>;
  logSection: string;
  /** A decision or deletion that was refused has changed visits here which must not go up. */
  discardVisitChanges: boolean;
}

/** Brings a visit plan up to date after the server has refused what was asked for it. */
@Injectable({ providedIn: 'root' })
export class VisitPlanReloadService {
  private readonly logger = inject(LoggerService);
  private readonly feedback = inject(Feedback);
  private readonly visitPlanService = inject(VisitPlanService);
  private readonly visitService = inject(VisitService);
  private readonly approvalService = inject(ApprovalService);
  private readonly calendarEventService = inject(CalendarEventService);
  private readonly attendeeService = inject(VisitAttendeeService);

  async tellAndReload(request: ReloadRequest): Promise<void> {
    const key = 'visitPlanDetail.message.approvalDataNotUpdated';
    this.feedback.presentI18nToast(key, 'warning', true, 'OK', { visitPlan: request.model.name });
    await this.updateLocalVisitPlanWithRemote(request);
  }

  async updateLocalVisitPlanWithRemote({ model, logSection, discardVisitChanges }: ReloadRequest): Promise<void> {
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
    await this.visitService.storeFromServer(visits, { guarded: !discardVisitChanges });
    await this.approvalService.storeFromServer(approvals, { guarded: false });
    if (discardVisitChanges) await this.reloadMeetings(visits);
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
