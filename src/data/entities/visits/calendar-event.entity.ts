import { Column, Entity } from 'typeorm';
import { BaseModel } from '../../base.model';

@Entity({ name: 'calendar_events' })
export class CalendarEvent extends BaseModel {
  table = 'calendar_events' as const;

  @Column({ type: 'varchar', nullable: true })
  eventable_type: string | null;

  @Column({ type: 'int', nullable: true })
  eventable_id: number | null;

  @Column({ type: 'varchar', nullable: true })
  eventable_uuid: string | null;

  @Column({ type: 'date', nullable: true })
  start: string | null;

  @Column({ type: 'date', nullable: true })
  end: string | null;

  @Column({ type: 'date', nullable: true })
  original_start: string | null;

  @Column({ type: 'date', nullable: true })
  original_end: string | null;

  @Column({ type: 'varchar', nullable: true })
  type: string | null;

  @Column({ type: 'varchar', nullable: true })
  legacy_free_busy_status: string | null;

  @Column({ type: 'varchar', nullable: true, default: '' })
  subject: string | null;

  @Column({ type: 'varchar', nullable: true })
  body: string | null;

  @Column({ type: 'varchar', nullable: true })
  location: string | null;

  @Column({ type: 'int', nullable: true })
  is_all_day_event: number | null;

  @Column({ type: 'int', nullable: true })
  is_cancelled: number | null;

  @Column({ type: 'int', nullable: true })
  is_meeting_request_sent: number | null;

  @Column({ type: 'varchar', nullable: true })
  organizer: string | null;

  @Column({ type: 'varchar', nullable: true })
  send_invitations_mode: string | null;

  @Column({ type: 'varchar', nullable: true })
  sensitivity: string | null;

  get visit_id(): number | null {
    return this.eventable_id;
  }

  set visit_id(id: number | null) {
    this.eventable_id = id;
  }

  get visit_uuid(): string | null {
    return this.eventable_uuid;
  }

  set visit_uuid(uuid: string | null) {
    this.eventable_uuid = uuid;
  }

  get start_local(): string | null {
    return this.start && this.toLocalDate(this.start);
  }

  set start_local(local: string | null) {
    this.start = local && this.toUTCDate(local);
  }

  get end_local(): string | null {
    return this.end && this.toLocalDate(this.end);
  }

  set end_local(local: string | null) {
    this.end = local && this.toUTCDate(local);
  }
}
