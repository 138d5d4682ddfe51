import { Column, Entity } from 'typeorm';
import { parseUtc } from '../../../core/dates';
import { BaseModel } from '../../base.model';

@Entity({ name: 'tasks' })
export class Task extends BaseModel {
  table = 'tasks';

  @Column({ type: 'int', nullable: true })
  parent_id: number | null;

  @Column({ type: 'int' })
  taskable_id: number;

  @Column({ type: 'text' })
  taskable_type: string;

  @Column({ type: 'text' })
  subject: string;

  @Column({ type: 'text', default: '' })
  description: string;

  @Column({ type: 'text', default: '' })
  notes: string;

  @Column({ type: 'date', nullable: true })
  start_datetime: string | null;

  @Column({ type: 'date', nullable: true })
  due_datetime: string | null;

  @Column({ type: 'date', nullable: true })
  completion_datetime: string | null;

  @Column({ type: 'int' })
  completion_percentage: number;

  @Column({ type: 'int' })
  status_id: number;

  @Column({ type: 'int' })
  category_id: number;

  @Column({ type: 'int' })
  priority_id: number;

  @Column({ type: 'int' })
  project_id: number;

  @Column({ type: 'int' })
  account_id: number;

  @Column({ type: 'int', nullable: true })
  activity_type_id: number | null;

  @Column({ type: 'int', nullable: true })
  activity_reason_id: number | null;

  @Column({ type: 'int', nullable: true })
  duration_id: number | null;

  /** Local time with its offset, the form that date pickers exchange. */
  get due_datetime_iso(): string | null {
    return this.due_datetime ? parseUtc(this.due_datetime).local().format() : null;
  }

  set due_datetime_iso(iso: string | null) {
    this.due_datetime = iso ? parseUtc(iso).format('YYYY-MM-DD HH:mm') : null;
  }
}
