import { Column, Entity } from 'typeorm';
import { BaseModel } from '../../base.model';

@Entity({ name: 'attendees' })
export class Attendee extends BaseModel {
  table = 'attendees' as const;

  @Column({ type: 'int', nullable: true })
  targetable_id: number | null;

  @Column({ type: 'varchar', nullable: true })
  targetable_uuid: string | null;

  @Column({ type: 'int', nullable: true })
  attendable_id: number | null;

  @Column({ type: 'varchar', nullable: true })
  attendable_type: string | null;

  @Column({ type: 'varchar', nullable: true })
  targetable_type: string | null;

  @Column({ type: 'int', nullable: true })
  attendee_type_id: number | null;

  get visit_id(): number | null {
    return this.targetable_id;
  }

  set visit_id(id: number | null) {
    this.targetable_id = id;
  }

  get user_id(): number | null {
    return this.attendable_id;
  }

  set user_id(id: number | null) {
    this.attendable_id = id;
  }
}
