import { Injectable, inject } from '@angular/core';
import { firstValueFrom } from 'rxjs';
import { DATETIME_FORMAT, parseUtc } from '../../core/dates';
import { Translator } from '../../core/translator';
import type { Account } from '../../data/entities/accounts';
import { CalendarEvent, Visit, VisitStatus } from '../../data/entities/visits';
import { toEntity } from '../../data/entity-copy';
import type { RemoteFindParams } from '../../data/remote-params';
import type { RuleGroup } from '../../data/sql/rule-query';
import { changedSince } from '../../sync/remote-queries';
import { allOf, among } from '../common/local-rules';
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
}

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
    return allOf(among('eventable_uuid', uuids));
  }

  /** `store` keeps the visit, which comes last: an event without a visit harms nobody. */
  async createVisitPlanEvent(
    {
      account,
      date,
      visitPlanUuid,
      syncToO365 = false,
      isAllDayEvent = false,
      order = 0,
      isAdHoc = false,
    }: PlannedVisit,
    store = (visit: Visit): Promise<Visit> => this.visits.upsertLocalP(visit),
  ): Promise<{ visit: Visit; calendarEvent: CalendarEvent }> {
    const owner_id = (await this.getAuthenticatedUserP())?.id ?? null;
    const location = account.primary_address || (await this.translator.translate('addStoresQUENTA.noMainAddress'));
    const visit = toEntity(Visit, {
      uuid: crypto.randomUUID(),
      owner_id,
      account_id: account.id,
      visit_plan_uuid: visitPlanUuid,
      status_id: isAdHoc ? VisitStatus.PLANNED : VisitStatus.DRAFT,
      sync_to_o365: Number(syncToO365),
      sort_order: order,
      location,
    });
    const event = toEntity(CalendarEvent, {
      uuid: crypto.randomUUID(),
      owner_id,
      eventable_type: ModelClassName.VISIT,
      eventable_uuid: visit.uuid,
      ...plannedTimes(date, isAllDayEvent),
      location,
      subject: account.name,
      is_all_day_event: Number(isAllDayEvent),
    });
    const calendarEvent = (await firstValueFrom(this.upsertLocal(event))) as CalendarEvent;
    return { visit: await store(visit), calendarEvent };
  }
}
