import { Injectable } from '@angular/core';
import { Attendee } from '../../data/entities/visits';
import { LocalModelService } from '../../data/local-model.service';
import { related } from '../common/joins';
import { ModelClassName } from '../common/model-classes';
import { hasTimeOfDay, type VisitWithEvent } from './event-window';

/** Who takes part in a visit, with the persons' data. */
@Injectable({ providedIn: 'root' })
export class AttendeeService extends LocalModelService<Attendee> {
  readonly modelType = Attendee;
  readonly tableAlias = 'attendee';

  findLocalUserAttendeesByVisit({
    visitUuid,
    attendableTableAlias = 'user',
  }: {
    /** One visit or several. */
    visitUuid: string | string[];
    attendableTableAlias?: string;
  }): Promise<Attendee[]> {
    return this.findByVisit(visitUuid, ModelClassName.USER, 'users', attendableTableAlias);
  }

  findLocalVisitContactAttendeesByVisit({
    visitUuid,
    attendableTableAlias = 'contact',
  }: {
    /** One visit or several. */
    visitUuid: string | string[];
    attendableTableAlias?: string;
  }): Promise<Attendee[]> {
    return this.findByVisit(visitUuid, ModelClassName.CONTACT, 'contacts', attendableTableAlias);
  }

  /** Attendees are shown once the meeting has been given a time of day. */
  checkAttendeeAdded(row: Pick<VisitWithEvent, 'calendar_event_start' | 'calendar_event_end'>): boolean {
    return hasTimeOfDay(row);
  }

  /** Some attendees know only the server id of their visit. */
  private findByVisit(visitUuid: string | string[], type: string, table: string, alias: string): Promise<Attendee[]> {
    const text = `attendee.deleted_at IS NULL AND attendee.attendable_type = :type AND attendee.targetable_type = :visit
      AND (attendee.targetable_uuid IN (SELECT value FROM json_each(:uuids)) OR attendee.targetable_id IN
        (SELECT id FROM visits WHERE uuid IN (SELECT value FROM json_each(:uuids))))`;
    const parameters = { type, visit: ModelClassName.VISIT, uuids: JSON.stringify([visitUuid].flat()) };
    return this.findLocalP({ text, parameters }, [related(table, alias, 'attendable_id')]);
  }
}
