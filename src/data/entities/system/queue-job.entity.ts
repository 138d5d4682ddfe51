import { BeforeInsert, BeforeUpdate, Column, Entity, PrimaryColumn, type ValueTransformer } from 'typeorm';
import { formatUtc, parseUtc, utcNow } from '../../../core/dates';
import { parseJson } from '../../../core/json';
import { QueueJobPriority, QueueJobStatus } from './queue-job.enums';

export interface JobPayload {
  event: string;
  eventParams?: Record<string, unknown>;
}

/** Translation keys of the toasts at the end of a job. */
export interface JobFinishMessage {
  success?: string;
  error?: string;
}

/** TypeORM turns date-times into `Date` objects; jobs hold UTC text like every other record. */
const utcText: ValueTransformer = {
  to: (text?: string | null) => text && parseUtc(text).toDate(),
  from: (time?: Date | null) => time && formatUtc(time),
};

@Entity({ name: 'queued_jobs' })
export class QueueJob {
  @PrimaryColumn({ type: 'text' })
  uuid: string;

  @Column({ type: 'text', nullable: true })
  queue_key: string | null;

  @Column({ type: 'text' })
  name: string;

  @Column({ type: 'int', default: QueueJobPriority.LOW })
  priority: number;

  @Column({ type: 'text', nullable: true })
  payload: string | null;

  @Column({ type: 'int', default: 0 })
  attempts: number;

  @Column({ type: 'int', default: 2 })
  max_retries: number;

  @Column({ type: 'text', default: QueueJobStatus.NEW })
  status: QueueJobStatus;

  @Column({ type: 'text', nullable: true })
  finish_message: string | null;

  @Column({ type: 'text', nullable: true })
  sync_id: string | null;

  @Column({ type: 'datetime', transformer: utcText })
  created_at: string;

  @Column({ type: 'datetime', transformer: utcText })
  updated_at: string;

  @Column({ type: 'date', nullable: true })
  accepeted_at: string | null;

  @Column({ type: 'date', nullable: true })
  started_at: string | null;

  @Column({ type: 'date', nullable: true })
  processed_at: string | null;

  @Column({ type: 'date', nullable: true })
  failed_at: string | null;

  @BeforeInsert()
  onInsert(): void {
    this.updated_at = utcNow();
    this.created_at ||= this.updated_at;
  }

  @BeforeUpdate()
  onUpdate(): void {
    this.updated_at = utcNow();
  }

  /** The name without the UUID that makes it unique. */
  get label(): string {
    const parts = this.name.split('_');
    return parts.length === 1 ? this.name : parts.filter(part => part !== parts.at(-1)).join('_');
  }

  get payload_value(): Partial<JobPayload> {
    return parseJson<Partial<JobPayload>>(this.payload, {});
  }

  get finish_message_value(): JobFinishMessage | undefined {
    return parseJson<JobFinishMessage | undefined>(this.finish_message, undefined);
  }
}
