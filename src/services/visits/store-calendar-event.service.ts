import { Injectable, inject } from '@angular/core';
import { DATETIME_FORMAT, parseUtc } from '../../core/dates';
import { Translator } from '../../core/translator';
import type { Account } from '../../data/entities/accounts';
import { type CalendarEvent, Visit, VisitStatus } from '../../data/entities/visits';
import { toEntity } from '../../data/entity-copy';
import type { RemoteFindParams } from '../../data/remote-params';
import type { RuleGroup } from '../../data/sql/rule-query';
import { among, anyOf, where } from '../../data/sql/rules';
import { changedSince } from '../../sync/remote-queries';
import { ModelClassName } from '../common/model-classes';
import { CalendarEventService } from './calendar-event.service';
import { visitKeys } from './visit-keys';
import { VisitService } from './visit.service';

export interface PlannedVisit {
  account: Pick<Account, 'id' | 'name' | 'primary_address'>;
  /** "YYYY-MM-DD" */
  date: string;
  visitPlanUuid: string | null;
  syncToO365?: boolean;
  isAllDayEvent?: boolean;
  /** The place of the visit in its day. */
  order?: number;
  isAdHoc?: boolean;
  /** In place of the account's address, or of the words that it has none. */
  location?: string | null;
}

export interface VisitWithItsEvent {
  visit: Visit;
  calendarEvent: CalendarEvent;
}

export type StoreVisits = (visits: Visit[]) => Promise<Visit[]>;

/** These times are the plan's day as it is written, not moments that depend on the time zone. */
function plannedTimes(date: string, isAllDayEvent: boolean): { start: string; end: string } {
  if (!isAllDayEvent) return { start: `${date} 12:00:00`, end: `${date} 13:00:00` };
  return { start: `${date} 00:00:00`, end: parseUtc(date).add(1, 'day').format(DATETIME_FORMAT) };
}

/** The days of the visits in visit plans. */
@Injectable({ providedIn: 'root' })
export class StoreCalendarEventService extends CalendarEventService {
  override readonly modelStorageKey = 'store-calendar-events';
  private readonly visits = inject(VisitService);
  private readonly translator = inject(Translator);

  override getMobileApiPath(): string {
    return 'mobile-app/store-calendar-events';
  }

  override async getRemoteParams(since: string): Promise<RemoteFindParams> {
    return { query: changedSince(since) };
  }

  override async getLocalRules(): Promise<RuleGroup> {
    const uuids = await visitKeys(this.databaseService, 'uuid', 'in a plan');
    return anyOf(among('eventable_uuid', uuids), where('deleted_at', '!=', null));
  }

  async createVisitPlanEvent(planned: PlannedVisit, store?: StoreVisits): Promise<VisitWithItsEvent> {
    return (await this.createVisitPlanEvents([planned], store))[0];
  }

  /** `store` keeps the visits, which come last: an event without a visit harms nobody. */
  async createVisitPlanEvents(
    planned: PlannedVisit[],
    store: StoreVisits = rows => this.visits.upsertLocalP(rows),
  ): Promise<VisitWithItsEvent[]> {
    const owner_id = (await this.getAuthenticatedUserP())?.id ?? null;
    const noAddress = await this.translator.translate('addStoresQUENTA.noMainAddress');
    const visits = planned.map(each =>
      toEntity(Visit, {
        uuid: crypto.randomUUID(),
        owner_id,
        account_id: each.account.id,
        visit_plan_uuid: each.visitPlanUuid,
        status_id: each.isAdHoc ? VisitStatus.PLANNED : VisitStatus.DRAFT,
        sync_to_o365: Number(each.syncToO365 ?? false),
        sort_order: each.order ?? 0,
        location: each.location === undefined ? each.account.primary_address || noAddress : each.location,
      }),
    );
    const events = await this.upsertLocalP(
      planned.map(({ account, date, isAllDayEvent = false }, at) => ({
        uuid: crypto.randomUUID(),
        owner_id,
        eventable_type: ModelClassName.VISIT,
        eventable_uuid: visits[at].uuid,
        ...plannedTimes(date, isAllDayEvent),
        location: visits[at].location,
        subject: account.name,
        is_all_day_event: Number(isAllDayEvent),
      })),
    );
    const stored = await store(visits);
    return stored.map((visit, at) => ({ visit, calendarEvent: events[at] }));
  }
}
