import { Injectable } from '@angular/core';
import { eventDay } from '../../core/event-day';
import { CalendarEvent } from '../../data/entities/visits';
import type { RemoteFindParams } from '../../data/remote-params';
import type { RuleGroup } from '../../data/sql/rule-query';
import { among, anyOf, where } from '../../data/sql/rules';
import { RemoteModelService } from '../../sync/remote-model.service';
import { all, changedSince, equal, isIn } from '../../sync/remote-queries';
import { ModelClassName } from '../common/model-classes';
import { visitKeys } from './visit-keys';

/** The times of visits. Downloads and uploads those of visits outside visit plans. */
@Injectable({ providedIn: 'root' })
export class CalendarEventService extends RemoteModelService<CalendarEvent> {
  readonly modelType = CalendarEvent;
  readonly tableAlias = 'calendar_event';
  readonly modelApiPath = 'calendar-events';
  override readonly modelStorageKey: string = 'calendar-events';
  override readonly copyBackFields = ['id', 'eventable_id', 'original_start', 'original_end'];

  override async getRemoteParams(since: string): Promise<RemoteFindParams> {
    const ids = await visitKeys(this.databaseService, 'id', 'without plan on the server');
    return {
      limit: 1000,
      appends: ['start_date_time', 'end_date_time'],
      query: all(
        isIn('eventable_id', 'integer', ids),
        equal('eventable_type', 'string', ModelClassName.VISIT),
        changedSince(since),
      ),
    };
  }

  /**
   * An event follows its visit: before the visit has a server id, the server could not link it. After a deletion the visit
   * is gone first.
   */
  override async getLocalRules(): Promise<RuleGroup> {
    const keys = (column: 'id' | 'uuid') => visitKeys(this.databaseService, column, 'without plan, on the server');
    return anyOf(
      among('eventable_id', await keys('id')),
      among('eventable_uuid', await keys('uuid')),
      where('deleted_at', '!=', null),
    );
  }

  /** On how many days the plan has visits. */
  async countTotalDaysPlanned(visitPlanUuid: string): Promise<number> {
    const events: { start: string; end: string | null }[] = await this.connection.query(
      `SELECT DISTINCT event."start", event."end" FROM calendar_events event
       INNER JOIN visits visit ON visit.uuid = event.eventable_uuid
       WHERE visit.visit_plan_uuid = ? AND visit.deleted_at IS NULL AND event.deleted_at IS NULL
         AND event."start" IS NOT NULL`,
      [visitPlanUuid],
    );
    return new Set(events.map(({ start, end }) => eventDay(start, end))).size;
  }
}
