import { inject, Injectable } from '@angular/core';
import { Events } from '../../core/events';
import { Feedback } from '../../core/feedback';
import type { Account } from '../../data/entities/accounts';
import { type TemplateWeekday, type VisitPlan, VisitPlanApprovalStatus } from '../../data/entities/visits';
import type { Writable } from '../../data/local-model.service';
import { AccountService } from '../../services/accounts/account.service';
import { AuthService } from '../../services/users/auth.service';
import type { VisitWithEvent } from '../../services/visits/event-window';
import { StoreCalendarEventService } from '../../services/visits/store-calendar-event.service';
import { StoreVisitService } from '../../services/visits/store-visit.service';
import { VisitPlanTemplateService } from '../../services/visits/visit-plan-template.service';
import { VisitPlanService } from '../../services/visits/visit-plan.service';
import type { HeldUploads } from '../../sync/job-queue/held-uploads';
import { weekDays } from '../../ui/week-bar/week';
import { type ShownStore, storeAddress } from '../store-row/store-row.component';
import { type Period, storesOf, weekOf } from './planned-stores';

export type PlannedVisit = VisitWithEvent & ShownStore;

type Plan = Pick<VisitPlan, 'uuid' | 'start_date' | 'end_date'>;
type Store = Pick<Account, 'id' | 'name' | 'primary_address'> & ShownStore;

/** Its owner can change it: it is a draft, and nobody was asked to approve it. */
export const isOpen = ({ approval_status_id, request_approval }: VisitPlan): boolean =>
  approval_status_id === VisitPlanApprovalStatus.DRAFT && !request_approval;

/** The visits that a plan of store visits holds. They go up with their plan. */
@Injectable({ providedIn: 'root' })
export class StorePlanService {
  private readonly accounts = inject(AccountService);
  private readonly auth = inject(AuthService);
  private readonly bus = inject(Events);
  private readonly events = inject(StoreCalendarEventService);
  private readonly feedback = inject(Feedback);
  private readonly plans = inject(VisitPlanService);
  private readonly templates = inject(VisitPlanTemplateService);
  private readonly visits = inject(StoreVisitService);

  /** It may have been submitted or decided on since it was shown: then nothing is written, and the user hears of it. */
  async isStillOpen({ uuid, name }: VisitPlan): Promise<boolean> {
    const stored = await this.plans.findOneLocalP({ uuid, deleted_at: null });
    if (stored && isOpen(stored)) return true;
    const key = 'visitPlanDetail.message.approvalDataNotUpdated';
    this.feedback.presentI18nToast(key, 'warning', true, 'OK', { visitPlan: name });
    this.bus.publish('view:update');
    return false;
  }

  /** Stores changes to an open plan or its visits, all or none, with the upload of the plan. No answer: it was not open. */
  async change<R>(plan: VisitPlan, upload: HeldUploads, work: (service: this) => Promise<R>): Promise<R | undefined> {
    if (!(await this.isStillOpen(plan))) return undefined;
    return upload.together(async step => {
      await step.upload(plan);
      return work(step.join(this));
    });
  }

  async edit({ uuid }: VisitPlan, changes: Writable<VisitPlan>): Promise<void> {
    await this.plans.updateLocal(uuid, changes);
  }

  async findDay(plan: Plan, day: string): Promise<PlannedVisit[]> {
    return this.visits.addLastVisits(await this.visits.findLocalByVisitPlan(plan, day), 'account_id');
  }

  async add(plan: Plan, stores: { store: Store; date: string; order: number }[]): Promise<void> {
    const planned = stores.map(({ store, date, order }) => ({
      ...{ account: store, location: storeAddress(store), visitPlanUuid: plan.uuid },
      ...{ date, order },
    }));
    if (planned.length) await this.events.createVisitPlanEvents(planned);
  }

  async remove(visit: PlannedVisit): Promise<true> {
    await this.visits.deleteP(visit);
    return true;
  }

  /** Visits from before the plan's days were changed: nobody sees them in it, yet its approval would plan them. */
  async removeOutside(plan: Plan): Promise<true> {
    const [first, last] = [plan.start_date!, plan.end_date!];
    const visits = await this.visits.findLocalByVisitPlan(plan, '0000-01-01', '9999-12-31');
    const days = visits.map(({ calendar_event_start }) => calendar_event_start.slice(0, 10));
    await this.visits.deleteP(visits.filter((_, at) => days[at] < first || days[at] > last));
    return true;
  }

  async order(visits: PlannedVisit[]): Promise<void> {
    await this.visits.upsertLocalP(visits.map(({ uuid }, sort_order) => ({ uuid, sort_order })));
  }

  /** The week around the day, as a template holds it. */
  async findWeek(plan: Plan, day: string): Promise<TemplateWeekday[]> {
    const days = weekDays(day, {}, 'monday');
    return weekOf(await this.visits.findLocalByVisitPlan(plan, days[0].date, days[6].date), day);
  }

  async saveTemplate(name: string, weekdays: TemplateWeekday[]): Promise<void> {
    const owner_id = (await this.auth.getAuthenticatedUserP())?.id ?? null;
    await this.templates.upsertLocalP({ name, owner_id, details: JSON.stringify(weekdays) });
  }

  async countVisits(plan: Plan, { first, last }: Period): Promise<number> {
    return (await this.visits.findLocalByVisitPlan(plan, first, last)).length;
  }

  /** Puts the template's stores in place of all visits of the period. False, and nothing done, when one is gone. */
  async fill(plan: Plan, weekdays: TemplateWeekday[], period: Period): Promise<boolean> {
    const ids = [...new Set(weekdays.flatMap(({ account_ids }) => account_ids))];
    const stores = new Map((await this.accounts.getAccontByIds(ids)).map(store => [store.id, store]));
    if (stores.size < ids.length) return false;
    const former = await this.visits.findLocalByVisitPlan(plan, period.first, period.last);
    if (former.length) await this.visits.deleteP(former);
    const planned = storesOf(weekdays, period);
    await this.add(
      plan,
      planned.map(({ accountId, ...place }) => ({ store: stores.get(accountId)!, ...place })),
    );
    return true;
  }
}
